/*
 * Maps each screen name to a component whose module is fetched by a dynamic import inside
 * `lazyComponent`. The names come from the keys of one object, and `SCREENS` gives its values a
 * single prop type. A route can therefore look up a screen by name and hand it the same props,
 * whichever one it draws.
 */
import type { ComponentType } from 'react'
import { lazyComponent } from '@/runtime/routing/lazyComponent'

/**
 * Only `EquipmentItemPage` is declared with these props; the other screens take `object`. The list
 * is optional and its items are `unknown`, so a callback passed here has to cope with a call
 * without alarms.
 */
export interface ScreenProps {
  /** How the device page reports its alarms, whose number the header's tab shows. */
  getAlarmData: (alarms?: unknown[]) => void
}

/**
 * Left without a type annotation, because one with `string` keys would lose the literal names that
 * `keyof typeof` reads below. Each loader resolves to the component itself, not to its module. Key
 * and export may differ: `ConfigurationPage` draws `ConfigurationScreen`, and
 * `DeviceIntegrationPage` draws `DeviceIntegrationEditor`.
 */
const screens = {
  HomePage: lazyComponent<object>(async () => (await import('../home/HomePage')).HomePage),
  AlarmsPage: lazyComponent<object>(
    async () => (await import('@/equipment/alarms/AlarmsPage')).AlarmsPage,
  ),
  EquipmentItemPage: lazyComponent<ScreenProps>(
    async () => (await import('@/equipment/device/EquipmentItemPage')).EquipmentItemPage,
  ),
  EquipmentPage: lazyComponent<object>(
    async () => (await import('@/equipment/list/EquipmentPage')).EquipmentPage,
  ),
  SiteInformation: lazyComponent<object>(
    async () =>
      (await import('@/maintenance/information/site/UnitInformationPanel')).SiteInformation,
  ),
  InfoPage: lazyComponent<object>(
    async () => (await import('@/maintenance/information/InfoPage')).InfoPage,
  ),
  InformationPage: lazyComponent<object>(
    async () => (await import('@/maintenance/information/about/InformationPage')).InformationPage,
  ),
  ConfigurationPage: lazyComponent<object>(
    async () => (await import('./ConfigurationScreen')).ConfigurationScreen,
  ),
  SchedulesPage: lazyComponent<object>(
    async () => (await import('@/history/schedules/SchedulesPage')).SchedulesPage,
  ),
  HistoryPage: lazyComponent<object>(
    async () => (await import('@/history/page/HistoryPage')).HistoryPage,
  ),
  ReportsPage: lazyComponent<object>(
    async () => (await import('@/history/reports/ReportsPage')).ReportsPage,
  ),
  ClearedAlarmsPage: lazyComponent<object>(
    async () => (await import('@/equipment/alarms/ClearedAlarmsPage')).ClearedAlarmsPage,
  ),
  DeviceIntegrationPage: lazyComponent<object>(
    async () =>
      (await import('@/integration/editor/DeviceIntegrationEditor')).DeviceIntegrationEditor,
  ),
  DiagnosticsPage: lazyComponent<object>(
    async () => (await import('@/maintenance/diagnostics/DiagnosticsPage')).DiagnosticsPage,
  ),
  HaccpRoutePage: lazyComponent<object>(
    async () => (await import('@/history/reports/haccp/HaccpRoutePage')).HaccpRoutePage,
  ),
  SystemPage: lazyComponent<object>(
    async () => (await import('@/maintenance/system/SystemPage')).SystemPage,
  ),
  SoftwareRollbackPage: lazyComponent<object>(
    async () => (await import('@/maintenance/rollback/SoftwareRollbackPage')).SoftwareRollbackPage,
  ),
  FilesPage: lazyComponent<object>(
    async () => (await import('@/integration/files/FilesPage')).FilesPage,
  ),
  GraphicEditorRoutes: lazyComponent<object>(
    async () => (await import('@/graphics/screens/frame/GraphicEditorRoutes')).GraphicEditorRoutes,
  ),
  GraphicViewerRoutes: lazyComponent<object>(
    async () => (await import('@/graphics/screens/viewer/GraphicViewerRoutes')).GraphicViewerRoutes,
  ),
  FeatureFallback: lazyComponent<object>(
    async () =>
      (await import('@/design/components/feature-fallback/FeatureFallback')).FeatureFallback,
  ),
}

/**
 * Grows and shrinks with the object above, so renaming a key shows up as a type error wherever the
 * old name is used.
 */
export type ScreenName = keyof typeof screens

/** What each route draws. A screen comes in through `lazyComponent`, and so is loaded on first use. */
export const SCREENS: Record<ScreenName, ComponentType<ScreenProps>> = screens
