/*
 * Draws the table of a wizard step and whatever stands in its place while there are no rows.
 * StepTable passes the poll to PollDisplay, and once there is data Rows takes over: it translates
 * the titles, picks column widths by the measured width and feeds a virtual table. Callers steer
 * this through the poll's data, where undefined means not yet read and an empty array means
 * nothing to show.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { VirtualTable } from '@/design/components/virtual-table/VirtualTable'
import { useDimensions } from '@/design/foundation/hooks/useDimensions'
import { Div } from '@/design/foundation/styling/primitives'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { PollDisplay, type PollDisplayProps } from '@/runtime/page/PollDisplay'
import { StepContent } from '../StepPage'

export interface StepColumn<Row> {
  /** A text is a message key. */
  title: ReactNode
  /** In a narrow table and in a wide one. A column without takes what the others leave. */
  width?: readonly [narrow: number, wide: number]
  draw: (row: Row) => ReactNode
}

export interface StepTableProps<Row> {
  poll: PollDisplayProps<readonly Row[]>['poll']
  columns: readonly StepColumn<Row>[]
  /** Message keys. */
  emptyText: string
  failedText: string
  testIds: StepTableIds
}

/** Of the table, its area, and what stands there in its place. */
export type StepTableIds = Record<'table' | 'content' | 'spinner' | 'empty', string>

/**
 * From 'alarms-flow-table' come that same id for the table and, for example,
 * 'alarms-flow-table-spinner-div'. A second argument changes the table's id alone.
 */
export function toStepTableIds(area: string, table = area): StepTableIds {
  return {
    table,
    content: `${area}-content-div`,
    spinner: `${area}-spinner-div`,
    empty: `${area}-empty-div`,
  }
}

/** The table of a step, or its spinner, failure or empty state. It fills the rest of the step. */
export function StepTable<Row extends object>(props: StepTableProps<Row>) {
  const { poll, columns, emptyText, failedText, testIds } = props
  const { t } = useTranslation()
  // This picks a test id and draws nothing. No data and no error gives 'spinner', an empty array
  // gives 'empty'; with rows, or with an error and no data, it is false and the id is left off.
  // Data outranks an error.
  const placeholder = poll.data ? poll.data.length === 0 && 'empty' : !poll.error && 'spinner'
  return (
    <StepContent testId={testIds.content}>
      <Div testId={placeholder ? testIds[placeholder] : undefined} height="100%">
        <PollDisplay poll={poll} emptyText={t(emptyText)} failedText={t(failedText)}>
          {(rows) => <Rows {...{ rows, columns }} testId={testIds.table} />}
        </PollDisplay>
      </Div>
    </StepContent>
  )
}

const ROW_HEIGHT = 46
const WIDE_FROM = 900
const LEAST_COLUMN_WIDTH = 90

/**
 * Stands outside the component so that the table gets the same function on every render.
 */
const getRowHeight = () => ROW_HEIGHT

function Rows<Row extends object>({
  rows,
  columns,
  testId,
}: Pick<StepTableProps<Row>, 'columns'> & { rows: readonly Row[]; testId: string }) {
  const { t } = useTranslation()
  const { ref, width } = useDimensions()
  // For a pair of [130, 320], a table 899 wide takes 130 and one 900 wide takes 320. A column
  // without a pair stays undefined here.
  const widths = columns.map((column) => column.width?.[width < WIDE_FROM ? 0 : 1])
  // In a narrow table the source alarm columns add up to 130 + 170 + 130 = 430. A column without a
  // width counts as 90, so it keeps some room.
  const leastWidth = widths.reduce<number>((sum, one) => sum + (one ?? LEAST_COLUMN_WIDTH), 0)
  const drawn = columns.map(
    ({ title, draw }, position): TableColumnConfig<Row, undefined> => ({
      title: typeof title === 'string' ? t(title) : title,
      width: widths[position],
      // The table may ask for a row that is not there, and the cell is then left empty.
      render: (_: unknown, row: Row | undefined) => row && draw(row),
    }),
  )

  return (
    <Div ref={ref} position="absolute" size="100%">
      <VirtualTable
        testId={testId}
        columns={drawn}
        dataSource={rows}
        totalCount={rows.length}
        minWidth={leastWidth}
        getRowHeight={getRowHeight}
        overscanRowCount={3}
      />
    </Div>
  )
}
