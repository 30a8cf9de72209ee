import { routes } from '@/runtime/routing/routes'
import {
  flag,
  graphicsGuard,
  isExperimentalBuild,
  isG08OrNewer,
  isLocalGraphicEdit,
  isOnAccessPoint,
  leavesGraphics,
  mayEditGraphics,
  mayViewGraphics,
} from './guards'
import {
  alarmTabs,
  backToEquipmentList,
  dashboardTabs,
  editorTabs,
  equipmentTabs,
  findEditedGraph,
  historyTabs,
  homeTabs,
  linkTabs,
  localEditorTabs,
  titleTab,
} from './headerTabs'
import type { PrivateRouteEntry, Situation } from './routeEntry'

const { pages } = routes

/** The screens behind the login. The first entry that matches and whose guards pass is drawn. */
export const PRIVATE_ROUTES: PrivateRouteEntry[] = [
  { path: pages.home, exact: true, screen: 'HomePage', warnsOfSuspension: true, tabs: homeTabs },
  {
    path: pages.alarms.listPath,
    screen: 'AlarmsPage',
    guards: [flag('AlarmManagement')],
    warnsOfSuspension: true,
    tabs: alarmTabs,
  },
  {
    path: pages.equipment.showPath,
    screen: 'EquipmentItemPage',
    warnsOfSuspension: true,
    tabs: equipmentTabs,
    backTarget: backToEquipmentList,
  },
  {
    path: pages.equipment.listPath,
    screen: 'EquipmentPage',
    guards: [flag('Equipment')],
    warnsOfSuspension: true,
    tabs: linkTabs({ title: 't895', to: pages.equipment.listPath, linkId: 'equipmentNav' }),
  },
  {
    path: pages.info.site,
    screen: 'SiteInformation',
    guards: [flag('UnitInfos')],
    warnsOfSuspension: true,
    tabs: titleTab('t3125'),
  },
  {
    path: pages.info.unit,
    screen: 'InfoPage',
    guards: [flag('UnitInfos')],
    tabs: titleTab('t3113'),
  },
  {
    path: pages.information.home,
    screen: 'InformationPage',
    guards: [flag('UnitInfos')],
    warnsOfSuspension: true,
    tabs: titleTab('t3082'),
  },
  {
    path: pages.configuration,
    screen: 'ConfigurationPage',
    guards: [flag('SystemConfiguration')],
    tabs: linkTabs({ title: 't156', to: pages.configuration, linkId: 'configurationNav' }),
  },
  {
    path: pages.schedules.listPath,
    screen: 'SchedulesPage',
    guards: [flag('ScheduleView')],
    tabs: linkTabs({ title: 't37', to: pages.schedules.listPath, linkId: 'schedulesNav' }),
  },
  {
    path: pages.history.listPath,
    screen: 'HistoryPage',
    guards: [flag('History')],
    tabs: historyTabs,
  },
  {
    path: pages.reports,
    screen: 'ReportsPage',
    guards: [isG08OrNewer, flag('Reports')],
    warnsOfSuspension: true,
    tabs: titleTab('t3036'),
  },
  {
    path: pages.clearedAlarms,
    screen: 'ClearedAlarmsPage',
    guards: [isG08OrNewer, flag('AlarmManagement')],
    warnsOfSuspension: true,
    tabs: titleTab('t1'),
  },
  {
    path: pages.deviceIntegration,
    screen: 'DeviceIntegrationPage',
    guards: [isG08OrNewer, flag('DeviceIntegration')],
    warnsOfSuspension: true,
    tabs: titleTab('t3299'),
  },
  {
    path: pages.diagnostics,
    screen: 'DiagnosticsPage',
    guards: [isG08OrNewer, flag('UnitInfos')],
    warnsOfSuspension: true,
    tabs: titleTab('t899'),
    backTarget: fromReportsTo(pages.system.softwareManagement),
  },
  {
    path: pages.haccp,
    screen: 'HaccpRoutePage',
    guards: [isG08OrNewer, flag('Reports')],
    warnsOfSuspension: true,
    tabs: titleTab('t3110'),
    backTarget: fromReportsTo(pages.reports),
  },
  {
    path: pages.system.home,
    screen: 'SystemPage',
    guards: [isG08OrNewer],
    tabs: titleTab('t2261'),
  },
  {
    path: pages.softwareRollback,
    screen: 'SoftwareRollbackPage',
    guards: [isG08OrNewer],
    warnsOfSuspension: true,
    tabs: titleTab('t898'),
  },
  {
    path: pages.files.listPath,
    screen: 'FilesPage',
    guards: [isG08OrNewer, isExperimentalBuild],
    warnsOfSuspension: true,
    tabs: titleTab('t653'),
  },
  {
    path: pages.graphicEditor.listPath,
    screen: 'GraphicEditorRoutes',
    guards: [graphicsGuard, mayEditGraphics],
    isRedirect: leavesGraphics,
    warnsOfSuspension: true,
    tabs: editorTabs,
    backTarget: (situation) => findEditedGraph(situation) && pages.graphicEditor.listPath,
  },
  {
    path: pages.graphicViewer.home,
    screen: 'GraphicViewerRoutes',
    guards: [graphicsGuard, mayViewGraphics],
    isRedirect: leavesGraphics,
    warnsOfSuspension: true,
    tabs: dashboardTabs,
  },
  {
    path: pages.graphicLocalEditor.listPath,
    screen: 'GraphicEditorRoutes',
    guards: [isLocalGraphicEdit, flag('LocalGraphicView')],
    isRedirect: isOnAccessPoint,
    warnsOfSuspension: true,
    tabs: localEditorTabs,
    backTarget: () => pages.graphicLocalEditor.listPath,
  },
  { path: pages.notFound, screen: 'FeatureFallback' },
]

function fromReportsTo(target: string) {
  return ({ pathname }: Situation) => (pathname.includes('reports') ? target : undefined)
}
