/*
 * Draws a tree beneath a row of column titles, with the tree itself as the first column.
 * `withValueCells` first copies the items and puts the cells of the other columns into each
 * `content`, at every depth, and `TreeView` then draws the copies. Titles and cells line up
 * because both turn the same column width into a flex value.
 */
import { type ReactNode, useMemo } from 'react'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles, StyleProps } from '../../foundation/styling/styleProps'
import { spacingPx } from '../../foundation/theme/theme'
import { createTransition } from '../../foundation/theme/transitions'
import { TreeView, type TreeViewProps } from './TreeView'
import type { TreeItem } from './treeItem'

export interface TreeViewTableColumn {
  title: string
  key: string
  /** The column's share of the row; 1 when missing. */
  width?: number
}

export interface TreeViewTableItem extends TreeItem {
  treeTableRows?: readonly Record<string, ReactNode>[]
}

export interface TreeViewTableProps<Item extends TreeViewTableItem>
  extends Omit<TreeViewProps<Item>, 'styles'> {
  /** The first is the tree's own column; the others show the values of `treeTableRows`. */
  columns: readonly TreeViewTableColumn[]
  styles?: PartStyles<'tableHeader' | 'table'> & { treeView?: TreeViewProps<Item> }
}

export function TreeViewTable<Item extends TreeViewTableItem>({
  columns,
  data,
  styles,
  testId = '',
  ...treeProps
}: TreeViewTableProps<Item>) {
  const cellStyles = styles?.table
  // The copy is made again whenever `data`, `columns` or `styles.table` is a new object, so a
  // caller that builds these inline pays for the whole tree on each render.
  const prepared = useMemo(
    () => withValueCells(data ?? [], columns, cellStyles),
    [data, columns, cellStyles],
  )
  // The order of the spreads matters: `styles.treeView` can replace the test id and the data set
  // before it, and the remaining tree props win over both.
  return (
    <Div>
      <HeaderRow {...styles?.tableHeader}>
        {columns.map(({ key, title, width }) => (
          <HeaderCell key={key} testId={`${title}-${testId}`} flex={width || 1}>
            {title}
          </HeaderCell>
        ))}
      </HeaderRow>
      <TreeView<Item>
        testId={`treeview-table-${testId}`}
        data={prepared}
        {...styles?.treeView}
        styles={{ row: { nestedColumn: { flex: columns[0]?.width || 1 } } }}
        {...treeProps}
      />
    </Div>
  )
}

function withValueCells<Item extends TreeViewTableItem>(
  items: readonly Item[],
  columns: readonly TreeViewTableColumn[],
  styles?: StyleProps,
): Item[] {
  return items.map((item) => {
    // One cell is made for each record and each column after the first, so two records under three
    // columns give four cells. The position in the key keeps the records apart. A width of 0
    // counts as 1, as in the header.
    const content = item.treeTableRows?.flatMap((record, position) =>
      columns.slice(1).map(({ key, width }) => (
        <ValueCell key={`${position}-${key}`} flex={width || 1} {...styles}>
          <Div id={`${item.id}-label`}>{record[key]}</Div>
        </ValueCell>
      )),
    )
    // An item without `treeTableRows` keeps the `content` it came with, while an empty list
    // replaces it with no cells.
    return {
      ...item,
      ...(content && { content }),
      ...(item.items && { items: withValueCells<Item>(item.items, columns, styles) }),
    }
  })
}

const HeaderRow = styled(Div).attrs(({ theme }) => ({
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  fontWeight: theme.typography.fontWeightBold,
  borderBottom: `1px solid ${theme.palette.divider}`,
}))``

// A long text must not widen its cell, or the columns no longer line up.
const Cell = styled(Div).attrs(() => ({ minWidth: 0, whiteSpace: 'nowrap', textAlign: 'left' }))``

const HeaderCell = styled(Cell).attrs(({ theme }) => ({
  m: spacingPx(theme).xxs,
  p: spacingPx(theme).xxs,
  fontSize: theme.typography.fontSizeSmall,
  fontWeight: theme.typography.fontWeightRegular,
  color: theme.palette.text.secondary,
  textTransform: 'uppercase',
  transition: createTransition('background', { duration: 'shorter' }),
}))``

const ValueCell = styled(Cell).attrs(({ theme }) => ({
  ml: spacingPx(theme).xxs,
  pl: spacingPx(theme).xxs,
}))``
