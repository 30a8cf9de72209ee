/*
 * Lists the circuit rows of the layout, narrowed by the search text, with a box for each that puts
 * the case under the selected tree item or takes it out. The table holds no state of its own:
 * ticks, locks and the toggle come from the assignment that it shares with the compressor tree. A
 * click changes the layout through toggleCase, and the new tick comes back with the next render.
 */
import { useTranslation } from 'react-i18next'
import { SimpleVirtualTable } from '@/design/components/virtual-table/SimpleVirtualTable'
import { ControlledCheckbox } from '@/design/foundation/inputs/Checkbox'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { toLanguageTag } from '@/lib/languageCodes'
import { getLanguageCode } from '@/lib/languages'
import { compareLocaleInsensitive, toSearchText } from '@/lib/text'
import { useAuth } from '@/runtime/session/AuthProvider'
import { type DiscoveryTableRow, isCircuitRow } from '@/unit/layout/layoutRow'
import { FillingFrame } from '../cells/FillingFrame'
import { useRefriglayout } from '../RefrigLayoutProvider'
import type { CaseAssignment } from './useCaseAssignment'

interface AvailableCasesTableProps {
  assignment: CaseAssignment
  searchText: string
}

/** Its boxes are its own: the table's would tick a range on a Shift-click, and each tick is a move. */
export function AvailableCasesTable({ assignment, searchText }: AvailableCasesTableProps) {
  const { selectedId, tickedIds, isLocked, toggleCase } = assignment
  const { t } = useTranslation()
  const { palette } = useTheme()
  const language = toLanguageTag(getLanguageCode(useAuth().user?.fullLanguage))
  // The names are lowercased below, so the search text must be in lower case too for a match.
  const wanted = toSearchText(searchText)
  const cases = useRefriglayout().discoveryTableData.filter(
    (row) => isCircuitRow(row) && row.name.toLowerCase().includes(wanted),
  )

  // True for a case that is assigned, but not under the selected item. Its name is greyed, yet its
  // box still works unless locked: a click then asks whether to move it. With nothing selected no
  // row is greyed.
  const isElsewhere = ({ assigned, deviceId }: DiscoveryTableRow) =>
    assigned && selectedId !== undefined && !tickedIds.has(deviceId)

  const columns: TableColumnConfig<DiscoveryTableRow>[] = [
    {
      title: <ControlledCheckbox disabled aria-label={t('t3154')} />,
      width: '12%',
      // The box shows what the tree says, not what was clicked. When a move is refused or waits
      // for an answer, it keeps its old state.
      render: (_: unknown, row: DiscoveryTableRow) => (
        <ControlledCheckbox
          aria-label={row.name || t('t492')}
          checked={tickedIds.has(row.deviceId)}
          disabled={isLocked(row)}
          onChange={() => toggleCase(row)}
        />
      ),
    },
    {
      title: t('t76'),
      dataIndex: 'name',
      width: '40%',
      ellipsis: true,
      // Names are compared by the rules of the user's language, so the order can differ between
      // users.
      sorter: (a, b) => compareLocaleInsensitive(a.name, b.name, language),
    },
    { title: t('t57'), dataIndex: 'address', width: '22%', ellipsis: true },
    { title: t('t355'), dataIndex: 'model', width: '26%', ellipsis: true },
  ]

  return (
    <FillingFrame minWidth={320}>
      <SimpleVirtualTable
        testId="suction-group-cases-table"
        columns={columns}
        dataSource={cases}
        rowKey="deviceId"
        rowPropsGetter={(row) => (isElsewhere(row) ? { style: { color: palette.grey[80] } } : {})}
      />
    </FillingFrame>
  )
}
