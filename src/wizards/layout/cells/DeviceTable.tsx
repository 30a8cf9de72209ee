/*
 * Builds the columns that the circuit and the HVAC table share: name, address, model and row menu.
 * It keeps no rows of its own. Each cell reports its edit together with its row, and the edit
 * shows once the parent passes changed `rows` back. Limits and locks come from the parent too, and
 * `LayoutTable` draws the result with the add button.
 */
import { useTranslation } from 'react-i18next'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import type { DiscoveryTableRow } from '@/unit/layout/layoutRow'
import type { Rows } from '@/unit/layout/rowEdits'
import { LayoutRowMenu } from './LayoutRowMenu'
import { type AddButton, LayoutTable } from './LayoutTable'
import { SelectCell } from './SelectCell'
import { AddressCell, NameCell } from './TextCells'

interface DeviceTableProps {
  /** Each with its `listname`. */
  rows: Rows
  /** For the address check, where the table shows only a part of the layout. */
  allRows?: Rows
  /**
   * `onModelChange` reports an index into this list, so the parent has to resolve it against the
   * same list in the same order.
   */
  modelNames: readonly string[]
  maxNameLength: number | undefined
  /**
   * A number as text, used twice: "120" lets three digits be typed and hands 120 to the address
   * check.
   */
  maxAddress: string
  /**
   * Only passed on to the row menu, where it can raise the number of copies.
   */
  isCircuitScreen?: boolean
  isAddressLocked: (row: DiscoveryTableRow) => boolean
  isModelLocked: (row: DiscoveryTableRow) => boolean
  /**
   * The change holds one field, ready to be merged into the row. After a refusal its address is
   * the unset one, not what was typed.
   */
  onChange: (row: DiscoveryTableRow, change: { name: string } | { address: string }) => void
  onModelChange: (row: DiscoveryTableRow, position: number) => void
  handleOnCopyOk: (count: number, row: DiscoveryTableRow) => void
  handleDeleteSelectedRow: (row: DiscoveryTableRow) => void
  add: AddButton
  testId: string
  addressNoticeTestId?: string
}

/** The table of circuits, and that of HVAC devices. */
export function DeviceTable(props: DeviceTableProps) {
  const { rows, allRows = rows, modelNames, maxAddress, add, testId, onChange } = props
  const { t } = useTranslation()
  const columns: TableColumnConfig<DiscoveryTableRow>[] = [
    {
      title: t('t76'),
      width: '30%',
      render: (_: unknown, row: DiscoveryTableRow) => (
        <NameCell
          row={row}
          maxLength={props.maxNameLength}
          onChange={(name) => onChange(row, { name })}
        />
      ),
    },
    {
      title: t('t57'),
      width: '20%',
      render: (_: unknown, row: DiscoveryTableRow) => (
        <AddressCell
          {...{ row, allRows, maxAddress }}
          disabled={props.isAddressLocked(row)}
          noticeTestId={props.addressNoticeTestId}
          onChange={(address) => onChange(row, { address })}
        />
      ),
    },
    {
      title: t('t355'),
      width: '40%',
      render: (_: unknown, row: DiscoveryTableRow) => (
        <SelectCell
          searchable
          label={t('t355')}
          entries={modelNames}
          value={row.listname}
          disabled={props.isModelLocked(row)}
          onChange={(position) => props.onModelChange(row, position)}
        />
      ),
    },
    {
      width: '10%',
      // The menu does not know its row, so the callbacks add it here.
      render: (_: unknown, row: DiscoveryTableRow) => (
        <LayoutRowMenu
          isCircuitScreen={props.isCircuitScreen}
          handleOnCopyOk={(count) => props.handleOnCopyOk(count, row)}
          handleDeleteSelectedRow={() => props.handleDeleteSelectedRow(row)}
        />
      ),
    },
  ]
  return <LayoutTable {...{ rows, columns, add, testId }} minWidth={680} emptyTitle={t('t3351')} />
}
