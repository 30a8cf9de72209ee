import type { ComponentType } from 'react'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { PromptSuspense } from '@/runtime/routing/PromptSuspense'
import {
  EquipmentGroupType,
  type EquipmentRecord,
  getEquipmentGroupType,
} from '@/unit/devices/equipment'
import type { StatusViewProps } from './DeviceDataFetcher'

/** The live view of a device's kind. It fills a parent that has a height, and scrolls. */
export function DeviceStatus({
  device,
  ...props
}: Omit<StatusViewProps, 'initialData'> & { device: EquipmentRecord }) {
  const View = VIEWS[getEquipmentGroupType(device)]
  return (
    <PromptSuspense fallback={<SpinnerOverlay noBackground />}>
      <View key={device.id} initialData={device} {...props} />
    </PromptSuspense>
  )
}

const caseView = lazyComponent(
  async () => (await import('./views/CaseControllerStatusView')).CaseControllerStatusView,
)
const plantViews = () => import('./views/PlantStatusView')

const VIEWS: Record<EquipmentGroupType, ComponentType<StatusViewProps>> = {
  [EquipmentGroupType.Default]: caseView,
  [EquipmentGroupType.EVAPIO]: caseView,
  [EquipmentGroupType.ECFAN]: caseView,
  [EquipmentGroupType.RackPack]: lazyComponent(
    async () => (await import('./views/RackPackStatusView')).RackPackStatusView,
  ),
  [EquipmentGroupType.Condenser]: lazyComponent(
    async () => (await import('./views/CondenserStatusView')).CondenserStatusView,
  ),
  [EquipmentGroupType.Suction]: lazyComponent(
    async () => (await import('./views/SuctionStatusView')).SuctionStatusView,
  ),
  [EquipmentGroupType.HPCO]: lazyComponent(async () => (await plantViews()).HpControlStatusView),
  [EquipmentGroupType.RECE]: lazyComponent(
    async () => (await plantViews()).ReceiverControlStatusView,
  ),
  [EquipmentGroupType.HEAR]: lazyComponent(async () => (await plantViews()).HeatReclaimStatusView),
  [EquipmentGroupType.HTWA]: lazyComponent(async () => (await plantViews()).TapWaterStatusView),
  [EquipmentGroupType.HVAC]: lazyComponent(
    async () => (await import('./views/HvacStatusView')).HvacStatusView,
  ),
  [EquipmentGroupType.METER]: lazyComponent(
    async () => (await import('./views/MeterStatusView')).MeterStatusView,
  ),
  [EquipmentGroupType.LIGHTING]: lazyComponent(
    async () => (await import('./views/LightingStatusView')).LightingStatusView,
  ),
  [EquipmentGroupType.MISC]: lazyComponent(
    async () => (await import('./views/MiscStatusView')).MiscStatusView,
  ),
  [EquipmentGroupType.DRIVE]: lazyComponent(
    async () => (await import('./views/DriveStatusView')).DriveStatusView,
  ),
}
