import { ICON } from '@/design/foundation/icons/glyphs'
import { findChooseAllItems } from '@/unit/copy-settings/selectionRows'
import { buildDeviceRows, type DeviceRow } from '@/unit/copy-settings/targets'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import { useButtonLocks } from '../RefrigCopyProvider'
import { StepPage, type StepProps } from '../StepPage'
import { StepTable } from '../tables/StepTable'
import { usePagedList } from '../tables/usePagedList'
import { useTickColumn } from '../tables/useTickColumn'
import { DEVICE_COLUMNS } from './deviceColumns'

const STEP = CopyWizardStep.DEVICES

export function DevicesStep({ table }: StepProps) {
  const list = usePagedList(table, STEP, {
    failure: { text: 't3426', testId: 'deviceFlow-content-notification' },
  })
  const items = list.poll.data?.[0]?.items
  const rows = items && buildDeviceRows(items)
  const { column, isWriting } = useTickColumn(table, STEP, {
    rows,
    chooseAll: findChooseAllItems(items ?? [], 3),
    reread: list.reread,
  })
  // Nothing is copied unless the screen shows whom the unit will overwrite.
  useButtonLocks({ isBackLocked: isWriting, isNextLocked: isWriting || !rows?.length })

  return (
    <StepPage
      testId="device-page-div"
      glyph={ICON.COPY}
      title="t3427"
      subTitle="t3428"
      helpText="t3429"
    >
      <StepTable<DeviceRow>
        testId="device-flow-table"
        poll={{ ...list.poll, data: rows }}
        columns={[column, ...DEVICE_COLUMNS]}
        emptyText="t3351"
        failedText={list.failedText}
      />
    </StepPage>
  )
}
