import type { ComponentType } from 'react'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { NotAvailablePage } from './NotAvailablePage'

export interface ScreenProps {
  /** How the device page reports its alarms, whose number the header's tab shows. */
  getAlarmData: (alarms?: unknown[]) => void
}

const screens = {
  HomePage: lazyComponent<object>(async () => (await import('../home/HomePage')).HomePage),
  AlarmsPage: NotAvailablePage,
  EquipmentItemPage: NotAvailablePage,
  EquipmentPage: NotAvailablePage,
  SiteInformation: NotAvailablePage,
  InfoPage: NotAvailablePage,
  InformationPage: NotAvailablePage,
  ConfigurationPage: NotAvailablePage,
  SchedulesPage: NotAvailablePage,
  HistoryPage: NotAvailablePage,
  ReportsPage: NotAvailablePage,
  ClearedAlarmsPage: NotAvailablePage,
  DeviceIntegrationPage: NotAvailablePage,
  DiagnosticsPage: NotAvailablePage,
  HaccpRoutePage: NotAvailablePage,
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
