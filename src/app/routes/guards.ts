import { matchPath } from 'react-router'
import type { FlagName } from '@/runtime/flags/flagClient'
import { routes } from '@/runtime/routing/routes'
import { isUnitGeneration } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import type { Guard } from './routeEntry'

export function flag(name: FlagName): Guard {
  return ({ client }) => client.isEnabled(name)
}

/** The side menu asks it too, so that no tile leads to a route that is not there. */
export function isG08OrNewer({ units }: { units: readonly Pick<UnitRecord, 'software'>[] }) {
  return isUnitGeneration(units, ['G08', 'G09', 'G10'])
}

export const isExperimentalBuild: Guard = ({ isExperimental }) => isExperimental

export const isOnAccessPoint: Guard = ({ isOnAccessPoint }) => isOnAccessPoint

export const isLocalGraphicEdit: Guard = ({ pathname }) =>
  matchPath(`${routes.pages.graphicLocalEditor.showLocalGraphicEditPath}/*`, pathname) !== null

export const mayEditGraphics: Guard = ({ screenFlags }) =>
  screenFlags.SCADAViewWright || screenFlags.RemoteSMView

export const mayViewGraphics: Guard = ({ screenFlags }) =>
  screenFlags.SCADAView || screenFlags.RemoteSMView

/** Passes before the units are loaded, and without a storage kind: `leavesGraphics` takes over. */
export const graphicsGuard: Guard = (situation) => {
  const { units, scadaStorageKind } = situation
  const cannotHoldViews = Boolean(units[0]?.software) && !isUnitGeneration(units, ['G09'])
  return !isLocalGraphicEdit(situation) && !(scadaStorageKind === 'xml' && cannotHoldViews)
}

export const leavesGraphics: Guard = ({ isOnAccessPoint, scadaStorageKind }) =>
  isOnAccessPoint || (scadaStorageKind !== 'azure' && scadaStorageKind !== 'xml')
