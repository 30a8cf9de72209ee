import { sessionStore } from '@/lib/stores'
import { SessionKey } from '../wire/sessionEntries'
import { getSessionToken } from '../wire/tokens'
import { originOf, stripXmlCgi } from '../wire/urls'
import type { UnitRecord } from './unitRecord'

/** The login unit, as it answered when the site was last loaded. */
export function getInitialUnit(): UnitRecord | null {
  return sessionStore.getJson<UnitRecord>(SessionKey.INITIAL_UNIT) ?? null
}

/** One that does not tell its `macAddr` this time, as while it starts, stays known by the former. */
export function setInitialUnit(unit: UnitRecord) {
  const { macAddr } = (!macDigitsOf(unit) && getInitialUnit()) || unit
  sessionStore.setJson(SessionKey.INITIAL_UNIT, { ...unit, macAddr })
}

export function removeInitialUnit() {
  sessionStore.remove(SessionKey.INITIAL_UNIT)
}

/**
 * Whether the unit of another store answers at the login unit's address: the stores of a chain often
 * have the same ones, and the VPN can be changed under an open login.
 */
export function isOfOtherStore(unit: UnitRecord): boolean {
  const loginUnit = getInitialUnit()
  if (!loginUnit?.url || !unit.url || originOf(loginUnit.url) !== originOf(unit.url)) return false
  const [known, present] = [loginUnit, unit].map(macDigitsOf)
  return Boolean(known && present && known !== present)
}

/** Empty when it is missing, all zeros or no whole address, which proves nothing. */
function macDigitsOf({ macAddr = '' }: UnitRecord): string {
  const digits = macAddr.toLowerCase().replace(/[^\da-f]/g, '')
  return /^(?!0*$|f*$).{12}$/.test(digits) ? digits : ''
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
