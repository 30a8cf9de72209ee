import { useEffect, useMemo } from 'react'
import { ICON } from '@/design/foundation/icons/glyphs'
import { findChooseAllItems } from '@/unit/copy-settings/selectionRows'
import { buildDeviceRows, type DeviceRow } from '@/unit/copy-settings/targets'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import { useButtonLocks, useRefrigCopy } from '../RefrigCopyProvider'
import { StepPage, type StepProps } from '../StepPage'
import { StepTable } from '../tables/StepTable'
import { usePagedList } from '../tables/usePagedList'
import { useTickColumn } from '../tables/useTickColumn'
import { DEVICE_COLUMNS } from './deviceColumns'

const STEP = CopyWizardStep.DEVICES
const TEST_IDS = {
  table: 'device-flow-table',
  content: 'devices-flow-table-content-div',
  spinner: 'devices-table-spinner-div',
  empty: 'devices-table-empty-div',
}

export function DevicesStep({ table }: StepProps) {
  const list = usePagedList(table, STEP, {
    failure: { text: 't3426', testId: 'deviceFlow-content-notification' },
    showsAllPages: true,
  })
  const pages = list.poll.data
  const rows = useMemo(
    () =>
      pages?.flatMap(({ page, items }) =>
        buildDeviceRows(items).map((row) => ({ ...row, page, key: `${page}/${row.key}` })),
      ),
    [pages],
  )
  const { setTargets } = useRefrigCopy()
  useEffect(
    () => setTargets(rows?.filter(({ li }) => li.toggleVal === '1') ?? []),
    [rows, setTargets],
  )
  const { column, isWriting } = useTickColumn(table, STEP, {
    rows,
    chooseAll: findChooseAllItems(list.firstPage?.items ?? [], 3),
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
        testIds={TEST_IDS}
        poll={{ ...list.poll, data: rows }}
        columns={[column, ...DEVICE_COLUMNS]}
        emptyText="t3351"
        failedText={list.failedText}
      />
    </StepPage>
  )
}
