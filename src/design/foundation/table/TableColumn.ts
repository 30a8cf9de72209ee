/*
 * Lets columns be written as elements: their props are read as configuration, nested elements
 * becoming the children of a group.
 */
import { Children, isValidElement, type ReactNode } from 'react'
import type { AnyColumn, TableColumnConfig } from './tableTypes'

type TableColumnProps<Row> = WithoutChildren<TableColumnConfig<Row>> & { children?: ReactNode }
/**
 * The condition applies `Omit` to each member of a union by itself, which keeps the fields that
 * not all members share.
 */
type WithoutChildren<Config> = Config extends unknown ? Omit<Config, 'children'> : never

/** Describes a column as a child of `Table`; draws nothing itself. */
export function TableColumn<Row>(_props: TableColumnProps<Row>) {
  return null
}

export function columnsFromElements<Row>(elements: ReactNode): AnyColumn<Row>[] {
  const columns: AnyColumn<Row>[] = []
  // Not `Children.toArray`, which rewrites the keys.
  Children.forEach(elements, (element) => {
    if (!isValidElement<AnyColumn<Row> & { children?: ReactNode }>(element)) return
    // A column without nested elements gets an empty list, which `identifyColumns` turns into
    // `undefined`.
    const children = columnsFromElements<Row>(element.props.children)
    columns.push({ ...element.props, key: element.key ?? undefined, children })
  })
  return columns
}
