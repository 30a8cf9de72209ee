import type { Params } from 'react-router'
import type { FlagClient } from '@/runtime/flags/flagClient'
import type { UnitRecord } from '@/unit/site/unitRecord'
import type { NavMenuItem } from '../layout/navMenuItem'
import type { ScreenName } from './screens'

export interface PrivateRouteEntry {
  /** Unless `exact`, also the paths below it: such a screen routes inside itself. */
  path: string
  exact?: boolean
  screen: ScreenName
  /** When one fails, the later entries are tried. */
  guards?: Guard[]
  /** Sends the user to the dashboard instead. */
  isRedirect?: Guard
  warnsOfSuspension?: boolean
  tabs?: (page: PageSituation) => NavMenuItem[]
  /** Where the back button leads. Without a target there is no button. */
  backTarget?: (situation: Situation & { params: Params }) => string | undefined
}

export type Guard = (situation: Situation) => boolean

/** All that decides which route is drawn. */
export interface Situation {
  pathname: string
  search: string
  units: UnitRecord[]
  client: FlagClient
  /** Read as screens read them: with the overrides of an experimental build. */
  screenFlags: Record<'Equipment' | 'SCADAView' | 'SCADAViewWright' | 'RemoteSMView', boolean>
  isExperimental: boolean
  scadaStorageKind: string | undefined
  /** The page came from a unit's own Wi-Fi. */
  isOnAccessPoint: boolean
}

export interface PageSituation extends Situation {
  params: Params
  /** Of the device whose page is open. */
  alarmCount: number
  t: (key: string) => string
}

export function isAllowed({ guards = [] }: PrivateRouteEntry, situation: Situation) {
  return guards.every((guard) => guard(situation))
}
