/*
 * Draws the body's rows, calling itself for the children of an expanded record with `level` raised
 * by one. Each record gives its own row, then its expansion, then its children, the last two only
 * while its key is among `expandedKeys`. That list belongs to the caller: a toggle button or a row
 * click just reports the key through `onToggleRow`, and the new list comes back as a prop. Whether
 * a row is selected is read from the selection, not passed down.
 */
import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { keyboardClick } from '../keyboard/keyboardClick'
import { ButtonElement } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { StyleProps } from '../styling/styleProps'
import { createTransition } from '../theme/transitions'
import { type Column, cellContent, EXPAND_COLUMN, SELECTION_COLUMN } from './columns'
import { uniqueIds } from './records'
import { useSelectionValue } from './rowSelection'
import type { KeyedRow } from './rows'
import { RowCheckbox } from './SelectionBoxes'
import { TableBodyCell, TableBodyRow, tableClasses } from './tableParts'
import type { BodyRowProps, RowKey } from './tableTypes'
import type { CellPlacer } from './useFixedColumns'

export interface TableRowsProps<Row> {
  rows: readonly KeyedRow<Row>[]
  leaves: readonly Column<Row>[]
  expandedKeys: readonly RowKey[]
  expandRowByClick: boolean | undefined
  cellStyles: StyleProps | undefined
  placeCell: CellPlacer<Row>
  onRow: ((record: Row, index: number) => BodyRowProps) | undefined
  expandedRowRender: ((record: Row, index: number) => ReactNode) | undefined
  onToggleRow: (key: RowKey) => void
  level?: number
}

/**
 * Pixels per level: the toggle of a grandchild, at level 2, starts 40 pixels in.
 */
const INDENT = 20

export function TableRows<Row>(props: TableRowsProps<Row>) {
  // Keys of records may repeat, but React needs distinct ones among siblings. Expansion and
  // selection still go by the record's key, so rows that share one open together.
  const ids = uniqueIds(props.rows.map(({ key }) => key))
  // One record with children is enough to give all its siblings room for a toggle; deeper levels
  // have it in any case, so their indent shows even without children.
  const isTree = Boolean(props.level) || props.rows.some(({ children }) => children)
  return props.rows.map((row, index) => (
    <RecordRows key={ids[index]} {...props} row={row} index={index} isTree={isTree} />
  ))
}

/** A record's own row and, while it is expanded, its expansion and its children. */
function RecordRows<Row>({
  row,
  index,
  isTree,
  ...table
}: TableRowsProps<Row> & { row: KeyedRow<Row>; index: number; isTree: boolean }) {
  const { leaves, expandedRowRender, cellStyles, level = 0 } = table
  const { record, key, children } = row
  const isExpandable = Boolean(expandedRowRender || children)
  const isExpanded = isExpandable && table.expandedKeys.includes(key)
  const toggle = () => table.onToggleRow(key)

  // The index counts within the rows given here, which are those of the page or the children of
  // one record, not within the whole data source.
  const own = table.onRow?.(record, index)
  // The row toggles before the owner's handler runs. A row with nothing to expand keeps the
  // owner's handler alone.
  const onClick =
    table.expandRowByClick && isExpandable
      ? (event: MouseEvent<HTMLTableRowElement>) => {
          toggle()
          own?.onClick?.(event)
        }
      : own?.onClick

  // This is the expand column where there is one, since it stands first, and otherwise the first
  // column of content.
  const toggleColumn = leaves.find((column) => column.key !== SELECTION_COLUMN)
  // Rows of a tree that cannot expand get a hidden toggle rather than none, which keeps their text
  // in line with that of their siblings.
  const content = (column: Column<Row>) => {
    if (column.key === SELECTION_COLUMN) return <RowCheckbox rowKey={key} />
    return (
      <>
        {column === toggleColumn && (isTree || isExpandable) && (
          <ExpandToggle
            isExpanded={isExpanded}
            onToggle={toggle}
            style={{
              margin: column.key === EXPAND_COLUMN ? 0 : `0 4px 0 ${level * INDENT}px`,
              visibility: isExpandable ? undefined : 'hidden',
            }}
          />
        )}
        {cellContent(column, record, index)}
      </>
    )
  }

  // `onClick` follows `own`, or the owner's handler would replace the one that also toggles.
  // `keyboardClick` comes before it, so the owner can override its props.
  return (
    <>
      <SelectableRow {...(onClick && keyboardClick)} {...own} rowKey={key} onClick={onClick}>
        {leaves.map((column, position) => (
          <TableBodyCell key={column.id} {...cellStyles} {...table.placeCell(column, position)}>
            {content(column)}
          </TableBodyCell>
        ))}
      </SelectableRow>
      {isExpanded && expandedRowRender && (
        <TableBodyRow className={tableClasses('expanded-row')}>
          <TableBodyCell whiteSpace="normal" {...cellStyles} colSpan={leaves.length}>
            {expandedRowRender(record, index)}
          </TableBodyCell>
        </TableBodyRow>
      )}
      {isExpanded && children && <TableRows {...table} rows={children} level={level + 1} />}
    </>
  )
}

function SelectableRow({
  rowKey,
  ...props
}: ComponentProps<typeof TableBodyRow> & { rowKey: RowKey }) {
  const isSelected = useSelectionValue(({ isSelected }) => isSelected(rowKey))
  return <TableBodyRow data-row-key={rowKey} aria-selected={isSelected} {...props} />
}

interface ExpandToggleProps extends Pick<ComponentProps<'button'>, 'style'> {
  isExpanded: boolean
  onToggle: () => void
}

function ExpandToggle({ isExpanded, onToggle, style }: ExpandToggleProps) {
  const { t } = useTranslation()
  return (
    <Chevron
      type="button"
      aria-label={t('t3000')}
      aria-expanded={isExpanded}
      style={style}
      onClick={(event) => {
        // Without this the click would also reach the row, calling its handler and, with
        // `expandRowByClick`, the toggle a second time.
        event.stopPropagation()
        onToggle()
      }}
    >
      <span
        className={tableClasses('row-expand-icon', isExpanded ? 'row-expanded' : 'row-collapsed')}
      />
    </Chevron>
  )
}

/**
 * The icon is a square with only its right and bottom borders: turned by -45 degrees their corner
 * points right, by 45 degrees down. The class in the expanded rule is written out and has to match
 * the one from `tableClasses`.
 */
const Chevron = styled(ButtonElement)`
  display: inline-flex;
  align-items: center;
  width: 18px;
  height: 20px;
  padding: 0 2px;
  vertical-align: top;
  border: none;
  background: none;
  cursor: pointer;

  & > span {
    box-sizing: border-box;
    width: 10px;
    height: 10px;
    border: solid ${({ theme }) => theme.palette.divider};
    border-width: 0 2px 2px 0;
    transform: rotate(-45deg);
    transition: ${createTransition('transform', { duration: 'shortest' })};
  }

  & > .veltrona-table-row-expanded {
    transform: rotate(45deg);
  }

  &:is(:hover, :focus-visible) > span {
    border-color: ${({ theme }) => theme.palette.text.secondary};
  }
`
