/*
 * Lists the gateways with a checkbox for each and one for all, where every tick is written to the
 * unit. The section polls the list and hands the lines to `useLineTicks`, which keeps the ticks
 * and does the writing; the table only draws them. Two facts are passed on to the layout provider:
 * that the unit withholds the list, and that a write is under way.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { Checkbox } from '@/design/foundation/inputs/Checkbox'
import { Div } from '@/design/foundation/styling/primitives'
import { Table } from '@/design/foundation/table/Table'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { ScanTableListIndex } from '@/unit/layout/enumerations'
import { findWithholdingLine, type GatewayRow, toGatewayRows } from '@/unit/layout/gateways'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { readWizardList } from '@/unit/menus/wizardList'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { useFreshRead } from '../../lists/useFreshRead'
import { useLineTicks } from '../../lists/useLineTicks'
import { LayoutFlowTitle } from '../../window/LayoutFlowTitle'
import { useFailureNotice } from '../../window/useFailureNotice'
import { useRefriglayout } from '../RefrigLayoutProvider'

const POLL_INTERVAL_MS = 15_000

/** The gateways are the login unit's, whichever unit is being laid out. */
export function GatewaySection({ tableAddress }: { tableAddress: string }) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  // The first unit of the site is taken as the login unit; the unit being laid out steps in only
  // when the site has none.
  const [loginUnit] = useUnit().units
  const { unit: wizardUnit, notAuth, update } = useRefriglayout()
  // Kept, so that a new reading of the site does not empty the table under a tick.
  const [unit] = useState(loginUnit ?? wizardUnit)

  // The key is spread into `readWizardList`, so its entries must keep the order of that function's
  // parameters. Without a user there is no key.
  const poll = useFreshRead(
    user && [url, unit, tableAddress, ScanTableListIndex.QD300, user],
    (key) => readWizardList(...key),
    {
      intervalMs: POLL_INTERVAL_MS,
      // A withholding line replaces the table with its name. The first one found is kept, and this
      // section does not reset it to null.
      onAnswer({ lines }) {
        const line = findWithholdingLine(lines)
        // A line without a name is stored as empty text, which still counts as withheld. That is
        // why `notAuth` has to be compared with null and not tested for truth.
        if (line && notAuth === null) update({ notAuth: line.name ?? '' })
      },
    },
  )
  useFailureNotice(poll.error, 't3349')

  // Only the gateways' own lines are handed over here. The lines for selecting and clearing all
  // are not gateways and are passed to `tickAll` when needed.
  const ticks = useLineTicks({
    unit,
    menuId: `${tableAddress}-${ScanTableListIndex.QD300}`,
    lines: toGatewayRows(poll.data?.lines ?? []).rows.map(({ li }) => li),
    reread: () => poll.mutate(),
    isStale: Boolean(poll.error),
  })
  const { isWriting } = ticks
  // Mirrors the writing state into the provider for the rest of the wizard. The cleanup resets it,
  // since otherwise leaving this section in the middle of a write would leave the flag set.
  useEffect(() => {
    update({ isWriting })
    return () => update({ isWriting: false })
  }, [isWriting, update])

  return (
    <Div testId="qd300-flow-page-div">
      <LayoutFlowTitle title={t('t3384')} subTitle={t('t3385')} />
      {notAuth === null ? (
        <Div>
          {/* The window names the unit that is laid out, which may well answer. */}
          <PollDisplay poll={poll} unreadUnits={poll.error ? [getUnitLabelText(unit)] : []}>
            {({ lines }) => <GatewayTable {...{ lines, ticks }} />}
          </PollDisplay>
        </Div>
      ) : (
        <TitledEmptyState title={notAuth} size="small" />
      )}
    </Div>
  )
}

interface GatewayTableProps {
  lines: readonly ConfigurationItem[]
  ticks: ReturnType<typeof useLineTicks>
}

function GatewayTable({ lines, ticks }: GatewayTableProps) {
  const { t } = useTranslation()
  const { selectAll, clearAll, rows } = toGatewayRows(lines)
  // Without both command lines the header checkbox would have nothing to send. The check for rows
  // matters as well: `every` is true for an empty list, so the header would appear ticked.
  if (!selectAll || !clearAll || rows.length === 0) {
    return <TitledEmptyState title={t('t3402')} size="small" />
  }

  const gateways = rows.map(({ li }) => li)
  // With 2 of 3 gateways ticked this is false and the header is indeterminate; a click then sends
  // `selectAll` with true. With all 3 ticked a click sends `clearAll` with false.
  const areAllTicked = gateways.every(ticks.isTicked)
  // Not the table's own selection: there a Shift-click ticks a range, and here each tick is a write.
  const columns: TableColumnConfig<GatewayRow>[] = [
    {
      dataIndex: 'li',
      width: 50,
      title: (
        <Checkbox
          aria-label={t('t4773')}
          checked={areAllTicked}
          indeterminate={!areAllTicked && gateways.some(ticks.isTicked)}
          onChange={() => ticks.tickAll(areAllTicked ? clearAll : selectAll, !areAllTicked)}
        />
      ),
      // The column's `dataIndex` is `li`, so the first argument is the configuration line behind
      // the row, which is what `ticks` works with.
      render: (line) => (
        <Checkbox
          aria-label={t('t4772', { name: line.name?.trim() })}
          checked={ticks.isTicked(line)}
          onChange={() => ticks.tick(line)}
        />
      ),
    },
    { dataIndex: 'address', title: t('t57') },
    { dataIndex: 'model', title: t('t355') },
    { dataIndex: 'ipAddress', title: t('t3386') },
  ]
  return <Table testId="QD300-flow-table" columns={columns} dataSource={rows} pagination={false} />
}
