import { PreferredUrl } from '@/unit/session/appState'
import { isOlderGeneration } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { routes } from './routes'

const { pages } = routes

const PATHS: Record<string, string> = {
  [PreferredUrl.Equipment]: pages.equipment.showDevice('refrig'),
  [PreferredUrl.GraphicViewer]: pages.graphicViewer.home,
  [PreferredUrl.Alarms]: pages.alarms.listPath,
}

/** Where the home screen chosen on the unit lies. */
export function getPreferredPath(preferredUrl: string): string {
  return PATHS[preferredUrl] ?? pages.home
}

/** Older units offer no choice of a home screen. */
export function getHomeTarget(units: readonly UnitRecord[], preferredUrl: string): string {
  return isOlderGeneration(units) ? pages.home : getPreferredPath(preferredUrl)
}
