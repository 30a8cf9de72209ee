import { sessionStore } from '@/lib/stores'
import { SessionKey } from '../wire/sessionEntries'
import { getSessionToken } from '../wire/tokens'
import { stripXmlCgi } from '../wire/urls'
import type { UnitRecord } from './unitRecord'

/** The login unit, as it answered when the site was loaded. */
export function getInitialUnit(): UnitRecord | null {
  return sessionStore.getJson<UnitRecord>(SessionKey.INITIAL_UNIT) ?? null
}

export function setInitialUnit(unit: UnitRecord) {
  sessionStore.setJson(SessionKey.INITIAL_UNIT, unit)
}

export function removeInitialUnit() {
  sessionStore.remove(SessionKey.INITIAL_UNIT)
}

export function isLoginUnit(unit: Pick<UnitRecord, 'unit_addr'>): boolean {
  return getInitialUnit()?.unit_addr === unit.unit_addr
}

/** The unit chosen in the unit selector of the open screen. */
export function getSelectedUnit(): UnitRecord | null {
  return sessionStore.getJson<UnitRecord>(SessionKey.SELECTED_UNIT) ?? null
}

export function setSelectedUnit(unit?: UnitRecord | null) {
  sessionStore.setJson(SessionKey.SELECTED_UNIT, unit)
}

export function removeSelectedUnit() {
  sessionStore.remove(SessionKey.SELECTED_UNIT)
}

/**
 * Whether the unit's polls are marked as background, so that its session ends the login of a page that
 * nobody touches: the selected unit's, or the login unit's while none with a session is selected.
 */
export function endsIdleLogin(unit: Pick<UnitRecord, 'unit_addr'>): boolean {
  const selected = getSelectedUnit()
  if (selected?.unit_addr === unit.unit_addr) return true
  return isLoginUnit(unit) && !(selected?.url && getSessionToken(stripXmlCgi(selected.url)))
}
