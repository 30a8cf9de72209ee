import type { ComponentType } from 'react'
import { NotAvailablePage } from '@/runtime/page/NotAvailablePage'
import { lazyComponent } from '@/runtime/routing/lazyComponent'

export interface ScreenProps {
  /** How the device page reports its alarms, whose number the header's tab shows. */
  getAlarmData: (alarms?: unknown[]) => void
}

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
  SiteInformation: NotAvailablePage,
  InfoPage: NotAvailablePage,
  InformationPage: NotAvailablePage,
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
  DeviceIntegrationPage: NotAvailablePage,
  DiagnosticsPage: NotAvailablePage,
  HaccpRoutePage: lazyComponent<object>(
    async () => (await import('@/history/reports/haccp/HaccpRoutePage')).HaccpRoutePage,
  ),
  SystemPage: NotAvailablePage,
  SoftwareRollbackPage: NotAvailablePage,
  FilesPage: NotAvailablePage,
  GraphicEditorRoutes: NotAvailablePage,
  GraphicViewerRoutes: NotAvailablePage,
  FeatureFallback: lazyComponent<object>(
    async () =>
      (await import('@/design/components/feature-fallback/FeatureFallback')).FeatureFallback,
  ),
}

export type ScreenName = keyof typeof screens

/** What each route draws. A screen comes in through `lazyComponent`, and so is loaded on first use. */
export const SCREENS: Record<ScreenName, ComponentType<ScreenProps>> = screens
