/*
 * Four demos share the made-up cases that `exampleCases` builds and show the virtual tables in the
 * states that are hard to get right. One replaces 10,000 loaded rows each second while ticks and
 * scroll position should hold. One starts empty and grows as the table asks for ranges, so its
 * columns must draw rows that have no record yet. The last two cover an empty or loading body, and
 * rows made of router links.
 */
import { useEffect, useState } from 'react'
import { Link, useLocation } from 'react-router'
import { Button } from '../../foundation/buttons/Button'
import { type ExampleCase, exampleCases } from '../../foundation/table/exampleCases'
import type { RowKey, TableColumnConfig } from '../../foundation/table/tableTypes'
import { SkeletonLoader } from '../page-state/Skeleton'
import { SimpleVirtualTable } from './SimpleVirtualTable'
import { VirtualTable } from './VirtualTable'

const skeleton = <SkeletonLoader width="100%" height={16} />

const COLUMNS: TableColumnConfig<ExampleCase, undefined>[] = [
  {
    title: 'Name',
    dataIndex: 'name',
    width: '40%',
    ellipsis: true,
    // A row without a record calls this with `undefined`, so the skeleton stands in until the
    // range arrives.
    render: (name) => name ?? skeleton,
    sorter: (a, b) => a.name.localeCompare(b.name),
  },
  { title: 'Address', dataIndex: 'address', width: '20%', columnBreakpoints: ['sm', 'md', 'lg'] },
  {
    title: 'Temperature',
    dataIndex: 'temperature',
    // Compares with `undefined` because 0 is a real reading: it is drawn as "0.0 °C", not as a
    // skeleton.
    render: (degrees) => (degrees === undefined ? skeleton : `${degrees.toFixed(1)} °C`),
    sorter: (a, b) => a.temperature - b.temperature,
  },
]
const WITH_EXPANDER: typeof COLUMNS = [{ dataIndex: 'expander', width: 48 }, ...COLUMNS]

export function TenThousandRowsPolledEverySecond() {
  const [cases, setCases] = useState(() => exampleCases(10_000))
  const [keys, setKeys] = useState<RowKey[]>([])
  const [scrollTo, setScrollTo] = useState<{ x: number; y: number }>()
  useEffect(() => {
    // Each tick yields a new array, so rows have to be compared by content and ticks kept by `id`.
    const timer = setInterval(() => setCases(exampleCases(10_000)), 1000)
    return () => clearInterval(timer)
  }, [])

  return (
    <>
      <div style={{ height: 460 }}>
        <VirtualTable
          rowKey="id"
          columns={WITH_EXPANDER}
          dataSource={cases}
          totalCount={cases.length}
          scrollTo={scrollTo}
          rowSelection={{
            onChange: setKeys,
            // `row` is undefined for a row that is not loaded; the comparison with 2 is then false
            // and the row starts unticked.
            getCheckboxProps: (row) => ({ defaultChecked: row?.address === 2 }),
          }}
          expandedRowRender={({ name, status }) => `${name}: ${status}`}
          getExpandedRowHeight={() => 120}
        />
      </div>
      <p className="gallery-row">
        <Button small onClick={() => setScrollTo({ x: 0, y: 0 })}>
          To the top
        </Button>
        <output>{keys.length} selected</output>
      </p>
    </>
  )
}

export function LoadedWhileScrolling() {
  const [cases, setCases] = useState<ExampleCase[]>([])
  const [isLoading, setLoading] = useState(false)
  const [opened, setOpened] = useState('none')

  // `last` is inclusive, so a request for 0 to 24 produces 25 cases. The list is rebuilt from its
  // start rather than appended to, which is why `_first` is not needed. The loading flag goes up
  // before the wait, to hold back further requests during those 700 ms.
  async function load(_first: number, last: number) {
    setLoading(true)
    await new Promise((resolve) => setTimeout(resolve, 700))
    setCases(exampleCases(last + 1))
    setLoading(false)
  }

  return (
    <>
      <div style={{ height: 250 }}>
        <VirtualTable
          rowKey="id"
          columns={WITH_EXPANDER}
          dataSource={cases}
          totalCount={500}
          hasNextPage={cases.length < 500}
          isNextPageLoading={isLoading}
          onLoadNextPage={load}
          expandedRowRender={({ status }) => status}
          rowPropsGetter={({ name }) => ({ onClick: () => setOpened(name) })}
        />
      </div>
      <output>
        {cases.length} loaded. Opened: {opened}.
      </output>
    </>
  )
}

export function EmptyAndLoading() {
  // A `totalCount` of 0 draws no rows: the first table shows its placeholder, the second the
  // loading overlay.
  const table = { columns: COLUMNS, totalCount: 0, scroll: { x: 340, y: 90 } }
  return (
    <div className="gallery-column">
      <VirtualTable
        {...table}
        emptyPlaceholder={<p style={{ margin: 0, padding: 8 }}>No cases</p>}
      />
      <VirtualTable {...table} loading />
    </div>
  )
}

/**
 * Built once outside the component, because `useLocation` draws the demo again at every click on a
 * link.
 */
const CASES = exampleCases(1000)
const SIMPLE_COLUMNS: TableColumnConfig<ExampleCase>[] = [
  { title: 'Name', dataIndex: 'name', width: '45%', ellipsis: true },
  {
    title: 'Value',
    dataIndex: 'temperature',
    width: '30%',
    sorter: (a, b) => a.temperature - b.temperature,
  },
  { title: 'Status', dataIndex: 'status', width: '25%', columnBreakpoints: ['sm', 'md', 'lg'] },
]

export function SimpleWithLinks() {
  return (
    <>
      <SimpleVirtualTable
        rowKey="id"
        columns={SIMPLE_COLUMNS}
        dataSource={CASES}
        scroll={{ y: 300 }}
        rowAs={Link}
        rowPropsGetter={({ id }) => ({ to: `/equipment/${id}` })}
      />
      <output>At {useLocation().pathname}</output>
    </>
  )
}
