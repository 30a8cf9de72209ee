import { PreferredUrl } from '@/unit/session/appState'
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
