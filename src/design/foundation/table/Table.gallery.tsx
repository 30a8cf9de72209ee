/*
 * Shows the table in its main modes, one exported component for each, over the same generated
 * cases. Most are plain calls of `Table` that leave sorting, paging and expansion to it; only the
 * first keeps the selected keys itself. `Table.test.tsx` draws several of them, so the widths,
 * keys and row counts here are also its expected numbers.
 */
import { useState } from 'react'
import { EmptyState } from '../feedback/EmptyState'
import { type ExampleCase, exampleCases } from './exampleCases'
import { Table } from './Table'
import { TableColumn } from './TableColumn'
import type { RowKey, TableColumnConfig } from './tableTypes'

const CASES = exampleCases(25)
const FEW = CASES.slice(0, 4)

/**
 * Below the first listed breakpoint Address loses its whole column, whereas Status loses only its
 * title.
 */
const COLUMNS: TableColumnConfig<ExampleCase>[] = [
  {
    title: 'Name',
    dataIndex: 'name',
    ellipsis: true,
    sorter: (a, b) => a.name.localeCompare(b.name),
  },
  { title: 'Address', dataIndex: 'address', columnBreakpoints: ['sm', 'md', 'lg'] },
  {
    title: 'Temperature',
    dataIndex: 'temperature',
    render: (degrees) => `${degrees.toFixed(1)} °C`,
    sorter: (a, b) => a.temperature - b.temperature,
  },
  { title: 'Status', dataIndex: 'status', titleBreakpoints: ['md', 'lg'] },
]

/**
 * The selection belongs to this component: a tick shows only because `setKeys` stores the reported
 * keys and hands them back. With 25 cases and 6 to a page there are five pages, the last with a
 * single row.
 */
export function SortedPagedAndSelectable() {
  const [keys, setKeys] = useState<RowKey[]>([])
  const [opened, setOpened] = useState('')
  return (
    <>
      <div style={{ height: 330 }}>
        <Table
          rowKey="id"
          columns={COLUMNS}
          dataSource={CASES}
          pagination={{ pageSize: 6 }}
          rowSelection={{
            selectedRowKeys: keys,
            onChange: setKeys,
            getCheckboxProps: ({ status }) => ({ disabled: status === 'Stopped' }),
          }}
          onRow={({ name }) => ({ onClick: () => setOpened(name) })}
        />
      </div>
      <output>
        Selected: {keys.join(', ') || 'none'}. Opened: {opened || 'none'}.
      </output>
    </>
  )
}

export function SingleChoice() {
  return (
    <Table
      rowKey="id"
      columns={COLUMNS}
      dataSource={FEW}
      pagination={false}
      rowSelection={{
        type: 'radio',
        // Ticks the second row at the start without controlling it, so a click can still move the
        // choice.
        getCheckboxProps: ({ address }) => ({ defaultChecked: address === 2 }),
      }}
    />
  )
}

export function Expandable() {
  return (
    <Table
      rowKey="id"
      columns={COLUMNS}
      dataSource={FEW}
      pagination={false}
      defaultExpandedRowKeys={['case-1']}
      expandedRowRender={({ name, address }) => `${name} answers at address ${address}.`}
    />
  )
}

/**
 * Pack 1 takes `slice(5, 7)`, cases 6 and 7, and Pack 2 takes cases 8 and 9. The packs keep the
 * ids of cases 1 and 2, so no row key occurs twice.
 */
const PACKS = FEW.slice(0, 2).map((pack, index) => ({
  ...pack,
  name: `Pack ${index + 1}`,
  children: CASES.slice(5 + 2 * index, 7 + 2 * index),
}))

export function TreeExpandedByClick() {
  return (
    <Table<ExampleCase>
      rowKey="id"
      columns={COLUMNS}
      dataSource={PACKS}
      pagination={false}
      expandRowByClick
    />
  )
}

const resizable = () => ({ isResizable: true })

/**
 * Status has neither a width nor a handle, in contrast to the two resizable columns.
 */
export function GroupedAndResizable() {
  return (
    <Table rowKey="id" dataSource={FEW} pagination={false} minWidth={560}>
      <TableColumn<ExampleCase>
        title="Name"
        dataIndex="name"
        width={200}
        ellipsis
        onHeaderCell={resizable}
      />
      <TableColumn key="readings" title="Readings">
        <TableColumn<ExampleCase>
          title="Temperature"
          dataIndex="temperature"
          width={140}
          onHeaderCell={resizable}
        />
        <TableColumn<ExampleCase> title="Status" dataIndex="status" />
      </TableColumn>
    </Table>
  )
}

/**
 * All the hour columns read the same field, so `key` is what tells them apart.
 */
const HOURLY: TableColumnConfig<ExampleCase>[] = [
  { title: 'Name', dataIndex: 'name', width: 130, fixed: 'left', ellipsis: true },
  ...Array.from(
    { length: 24 },
    (_, hour): TableColumnConfig<ExampleCase> => ({
      key: hour,
      title: `${hour}:00`,
      dataIndex: 'temperature',
      // Varies the figures from column to column: hour 7 adds 0.2, since 7 % 5 is 2, and hour 10
      // adds nothing.
      render: (degrees) => (degrees + (hour % 5) / 10).toFixed(1),
    }),
  ),
]

/**
 * The empty `rowSelection` is enough to bring up the boxes. `scroll` makes the content wider and
 * taller than its frame, so that it moves both ways.
 */
export function FixedHeaderAndColumn() {
  return (
    <Table
      rowKey="id"
      columns={HOURLY}
      dataSource={CASES}
      pagination={false}
      rowSelection={{}}
      scroll={{ x: 2000, y: 190 }}
    />
  )
}

/**
 * Neither table gets a `dataSource`; the two differ only in `loading`, which takes the
 * placeholder's place.
 */
export function EmptyAndLoading() {
  const placeholder = (
    <EmptyState>
      <EmptyState.SubTitle>No cases</EmptyState.SubTitle>
    </EmptyState>
  )
  return (
    <>
      <Table columns={COLUMNS} emptyPlaceholder={placeholder} />
      <Table columns={COLUMNS} emptyPlaceholder={placeholder} loading />
    </>
  )
}
