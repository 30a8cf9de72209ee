import { Link, matchPath, type Params } from 'react-router'
import type { FlagName } from '@/runtime/flags/flagClient'
import { routes } from '@/runtime/routing/routes'
import { parseEquipmentId } from '@/unit/devices/deviceIds'
import { FILTER_KEY_DEVICE_TYPE } from '@/unit/devices/enumerations'
import type { NavMenuItem } from '../layout/navMenuItem'
import { graphicsGuard } from './guards'
import type { PageSituation, Situation } from './routeEntry'

const { home, alarms, equipment, history, graphicEditor, graphicLocalEditor, graphicViewer } =
  routes.pages

interface Tab {
  /** A message key. */
  title: string
  to: string
  /** Active on its own path only, not on those below it. */
  exact?: boolean
  flag?: FlagName
  linkId?: string
}

/** A label that names the page and links nowhere. */
export function titleTab(title: string) {
  return ({ t }: PageSituation): NavMenuItem[] => [{ key: title, title: t(title), active: true }]
}

export function linkTabs(...tabs: Tab[]) {
  return (page: PageSituation) => tabs.map((tab) => toMenuItem(tab, page))
}

export const dashboardTabs = linkTabs(
  { title: 't346', to: home, exact: true, linkId: 'dashboardNav' },
  { title: 't2237', to: graphicViewer.home, flag: 'SCADAView', linkId: 'siteviewNav' },
)

export const alarmTabs = linkTabs(
  { title: 't0', to: alarms.listActivePath },
  { title: 't191', to: alarms.listAckedPath },
  { title: 't1', to: alarms.listClearedPath },
  {
    title: 't231',
    to: alarms.listStatusPath,
    flag: 'AlarmManagementWrite',
    linkId: 'statusAlarmsNav',
  },
)

export const historyTabs = linkTabs(
  { title: 't153', to: history.listPath, exact: true },
  { title: 't3847', to: history.historyImport, exact: true },
)

/** Without graphic views the dashboard stands alone: their tab would lead to a route that is not there. */
export function homeTabs(page: PageSituation) {
  const hasGraphics = !page.isOnAccessPoint && graphicsGuard(page)
  return hasGraphics ? dashboardTabs(page) : titleTab('t346')(page)
}

export function equipmentTabs(page: PageSituation): NavMenuItem[] {
  const { equipmentId: id = '' } = page.params
  return [
    toMenuItem({ title: 't42', to: equipment.showStatus(id) }, page),
    {
      ...toMenuItem({ title: 't152', to: equipment.showAlarms(id), flag: 'AlarmManagement' }, page),
      showBadge: page.alarmCount > 0,
      badgeText: page.alarmCount,
      props: {
        root: { testId: 'equipment-alarmCount-headerNavItem' },
        a: { testId: 'equipment-alarm-title' },
      },
    },
    toMenuItem(
      { title: 't902', to: equipment.showSettings(id), flag: 'DeviceConfiguration' },
      page,
    ),
    toMenuItem({ title: 't3392', to: equipment.showGraph(id) }, page),
  ]
}

export function backToEquipmentList({
  params,
  search,
  screenFlags,
}: Situation & { params: Params }) {
  if (!screenFlags.Equipment) return home
  const query = new URLSearchParams(search)
  query.set(FILTER_KEY_DEVICE_TYPE, parseEquipmentId(params.equipmentId).deviceType)
  return `${equipment.listPath}?${query}`
}

export function editorTabs(page: PageSituation) {
  const graphId = findEditedGraph(page)
  return graphId ? editTab(graphicEditor.showEdit(graphId), page) : titleTab('t2203')(page)
}

export function localEditorTabs(page: PageSituation) {
  const graphId = findGraphId(graphicLocalEditor.showLocalGraphicEditPath, page) ?? ''
  return editTab(graphicLocalEditor.showLocalGraphicEdit(graphId), page)
}

export function findEditedGraph(situation: Situation) {
  return (
    findGraphId(graphicEditor.showEditPath, situation) ??
    findGraphId(graphicEditor.showDrawPath, situation)
  )
}

function findGraphId(pattern: string, { pathname }: Situation) {
  return matchPath({ path: pattern, end: false }, pathname)?.params.graphId
}

function editTab(to: string, page: PageSituation) {
  return [toMenuItem({ title: 't2204', to, flag: 'SCADAEdit' }, page)]
}

function toMenuItem(
  { title, to, exact = false, flag, linkId }: Tab,
  { pathname, t }: PageSituation,
): NavMenuItem {
  const active = exact ? pathname === to : pathname.includes(to)
  return { key: title, title: t(title), as: Link, to, active, flag, props: { a: { id: linkId } } }
}
