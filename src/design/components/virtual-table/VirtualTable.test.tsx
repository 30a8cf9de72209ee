/*
 * The tests draw the tables in a real browser, since what they check depends on measured layout:
 * which rows exist at a scroll position, whether cells line up with headings, and where the last
 * row ends. `Cases` supplies a 1000 by 420 pixel table that each test bends through its props, and
 * the small helpers below find rows and controls by their accessible names and indexes. With rows
 * of 42 pixels, ten fit in the body, and most of the expected numbers follow from that.
 */
import { MemoryRouter } from 'react-router'
import { describe, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type ExampleCase, exampleCases } from '../../foundation/table/exampleCases'
import { Table } from '../../foundation/table/Table'
import { SimpleVirtualTable } from './SimpleVirtualTable'
import { VirtualTable, type VirtualTableProps } from './VirtualTable'
import { SimpleWithLinks } from './VirtualTable.gallery'

type Props = Partial<VirtualTableProps<ExampleCase>>

const COLUMNS: VirtualTableProps<ExampleCase>['columns'] = [
  { title: 'Address', dataIndex: 'address', width: '20%', sorter: (a, b) => a.address - b.address },
  { title: 'Name', dataIndex: 'name' },
  { title: 'Status', dataIndex: 'status', columnBreakpoints: ['lg'] },
]

/**
 * The spread comes last, so a test can override anything, even with `scroll={undefined}`, which
 * makes the table fill its parent.
 */
function Cases({ dataSource = exampleCases(50), ...props }: Props) {
  return (
    <VirtualTable
      rowKey="id"
      columns={COLUMNS}
      dataSource={dataSource}
      totalCount={dataSource.length}
      scroll={{ x: 1000, y: 420 }}
      {...props}
    />
  )
}

const grid = () => document.querySelector('.virtual-grid') as HTMLElement
/**
 * Counts rows from 1. The header holds `aria-rowindex` 1, so `row(1)` looks for index 2. The
 * result is null while the row is scrolled out of the drawn range.
 */
const row = (number: number) => grid().querySelector<HTMLElement>(`[aria-rowindex="${number + 1}"]`)
const heading = (name: string) => page.getByRole('columnheader', { name })
const boxes = page.getByRole('button', { name: 'Select row' })
const expanders = page.getByRole('button', { name: 'Details' })

/**
 * Compares left edges in whole pixels, so that fractions from shared widths do not matter. If the
 * first row is not drawn, the list of cells is empty and the count fails.
 */
function expectCellsUnderHeadings(count: number) {
  const lefts = (cells: Iterable<Element>) =>
    [...cells].map((cell) => Math.round(cell.getBoundingClientRect().left))
  const cells = lefts(row(1)?.firstElementChild?.children ?? [])
  expect(cells).toHaveLength(count)
  expect(cells).toEqual(lefts(document.querySelectorAll('th')))
}

describe('VirtualTable', () => {
  test('10,000 rows: few exist, and a poll moves nothing and redraws only what changed', async () => {
    const renderName = vi.fn((name?: string) => name)
    const onOpen = vi.fn()
    const table = (dataSource: ExampleCase[], poll: number) => (
      <Cases
        dataSource={dataSource}
        columns={[
          { dataIndex: 'expander', width: 48 },
          { dataIndex: 'name', render: renderName },
        ]}
        rowSelection={{}}
        rowPropsGetter={({ id }) => ({ onClick: () => onOpen(id, poll) })}
      />
    )
    const { rerender } = await render(table(exampleCases(10_000), 1))
    // 5000 rows of 42 pixels lie above this position, which puts row 5001 at the top of the body.
    grid().scrollTop = 5000 * 42
    await page
      .elementLocator(await vi.waitUntil(() => row(5001), 10_000))
      .getByRole('button', { name: 'Select row' })
      .click()
    // Ten rows in view and the default overscan of 15 on both sides make about 40.
    expect(grid().querySelectorAll('[role=row]').length).toBeLessThan(45)

    // Forgets the calls of the first drawing. The poll then replaces all records with equal copies
    // apart from one drawn row, so exactly one call, for the new name, may follow.
    renderName.mockClear()
    const polled = exampleCases(10_000).map((one) =>
      one.address === 5003 ? { ...one, name: 'Renamed' } : one,
    )
    await rerender(table(polled, 2))
    expect(renderName.mock.calls.map(([name]) => name)).toEqual(['Renamed'])
    expect(grid().scrollTop).toBe(5000 * 42)
    expect(row(5001)?.querySelector('input')).toBeChecked()

    // The cells of row 5001 were not drawn again by the poll, yet both the click and the Enter key
    // must report poll 2. That holds only if the kept handler looks up the latest one when it is
    // called.
    await page.getByText('Dairy 5001').click()
    await userEvent.keyboard('{Enter}')
    expect(onOpen.mock.calls).toEqual([
      ['case-5001', 2],
      ['case-5001', 2],
    ])
  })

  test('rows expand, and a sort reorders and collapses them', async () => {
    const onChange = vi.fn()
    await render(
      <Cases
        columns={[{ dataIndex: 'expander', width: 48 }, ...COLUMNS]}
        expandedRowRender={({ id }) => `About ${id}`}
        onChange={onChange}
      />,
    )
    await expanders.nth(1).click()
    await expect.element(page.getByText('About case-2')).toBeVisible()
    // Row 1 takes 42 pixels and the open row 2 takes 200 in all, its ordinary part included.
    expect(row(3)?.offsetTop).toBe(42 + 200)

    // The first click sorts ascending and the second descending, which brings case 50 to the top.
    await heading('Address').click()
    await heading('Address').click()
    expect(row(1)).toHaveTextContent('Deli 50')
    // Open rows are remembered by position, so the sort has to close them: row 3 is back at 84
    // pixels.
    expect(row(3)?.offsetTop).toBe(2 * 42)
    expect(onChange).toHaveBeenLastCalledWith(
      {},
      {},
      expect.objectContaining({ columnKey: 'address', order: 'descend' }),
    )
  })

  test("header and rows drop the same columns by the table's width, and scroll together", async () => {
    const { rerender } = await render(<Cases rowSelection={{}} />)
    // At a width of 1000 the Status column is shown, which makes four with the selection column.
    // The next drawing is 992 wide and has no selection, which leaves Address and Name.
    expectCellsUnderHeadings(4)
    await rerender(<Cases scroll={{ x: 992, y: 420 }} />)
    expectCellsUnderHeadings(2)

    // Three columns of 600 pixels overflow the 1000 pixel table, so there is something to scroll
    // sideways.
    await rerender(<Cases columns={COLUMNS.map((column) => ({ ...column, width: 600 }))} />)
    const header = document.querySelector('.veltrona-table-header') as HTMLElement
    await userEvent.wheel(grid(), { delta: { x: 300 } })
    await expect.poll(() => header.scrollLeft).toBe(300)
    // The other direction: moving the header must take the rows along.
    header.scrollLeft = 100
    await expect.poll(() => grid().scrollLeft).toBe(100)
    expectCellsUnderHeadings(3)
  })

  test('default ticks are reported at once, and a new list does not bring them back', async () => {
    const onChange = vi.fn()
    // Case 1 starts ticked and case 3 cannot be ticked, so "Select all" must pass over case 3.
    const rowSelection: Props['rowSelection'] = {
      onChange,
      getCheckboxProps: (record) => ({
        defaultChecked: record?.address === 1,
        disabled: record?.address === 3,
      }),
    }
    const { rerender } = await render(
      <Cases dataSource={exampleCases(4)} rowSelection={rowSelection} />,
    )
    // Unticks the default. The new list that follows still names case 1 as a default, but must not
    // tick it again.
    await boxes.first().click()
    await rerender(<Cases dataSource={exampleCases(4)} rowSelection={rowSelection} />)
    await boxes.nth(1).click()
    await page.getByRole('button', { name: 'Select all' }).click()
    // In order: the default tick, its removal, the tick on case 2, and "Select all", which appends
    // the missing keys after the one already chosen.
    expect(onChange.mock.calls).toEqual([
      [['case-1'], null],
      [[], null],
      [['case-2'], null],
      [['case-2', 'case-1', 'case-4'], null],
    ])
  })

  test('each missing range is asked for once, and none while a load is under way', async () => {
    const onLoadNextPage = vi.fn()
    const table = (loaded: number, props?: Props) => (
      <Cases
        dataSource={exampleCases(loaded)}
        totalCount={1000}
        hasNextPage
        {...{ onLoadNextPage, ...props }}
      />
    )
    // The first two drawings lack rows too, but one says that no page follows and the other that a
    // load is running, so neither may ask.
    const { rerender } = await render(table(0, { hasNextPage: false }))
    await rerender(table(0, { isNextPageLoading: true }))
    expect(onLoadNextPage).not.toHaveBeenCalled()
    await rerender(table(0))
    await rerender(table(0))
    await rerender(table(25))
    // Rows 0 to 24 are the ten in view and 15 of overscan below. Drawing the same gap twice asks
    // once, and 25 loaded rows close it.
    expect(onLoadNextPage.mock.calls).toEqual([[0, 24]])

    await rerender(table(25, { scrollTo: { x: 0, y: 500 * 42 } }))
    // Row index 500 is at the top and 509 is the last in view; 15 more on each side give 485 to
    // 524.
    await expect.poll(() => onLoadNextPage.mock.lastCall).toEqual([485, 524])
    await rerender(table(50))
    expect(onLoadNextPage).toHaveBeenCalledTimes(3)
  })

  test('a row that is not loaded is drawn by the columns, and can be neither opened nor ticked', async () => {
    // One row is announced and none is loaded. `rowKey` reads `record.id`, so calling it without a
    // record would throw, and this getter must not be called at all.
    const rowPropsGetter = vi.fn(() => ({}))
    await render(
      <Cases
        dataSource={[]}
        totalCount={1}
        rowKey={(record) => record.id}
        columns={[
          { dataIndex: 'expander' },
          { dataIndex: 'name', render: (name) => name ?? 'Waiting' },
        ]}
        rowSelection={{}}
        rowPropsGetter={rowPropsGetter}
      />,
    )
    await expect.element(page.getByText('Waiting')).toBeVisible()
    await expect.element(expanders).toBeDisabled()
    expect(row(1)?.querySelector('input')).toBeDisabled()
    expect(rowPropsGetter).not.toHaveBeenCalled()
  })

  test('the placeholder shows for an empty list, but not while loading', async () => {
    // `Cases` takes `totalCount` from the list, so an empty list also announces no rows.
    const { rerender } = await render(<Cases dataSource={[]} emptyPlaceholder="No cases" />)
    await expect.element(page.getByText('No cases')).toBeVisible()
    await rerender(<Cases dataSource={[]} emptyPlaceholder="No cases" loading />)
    await expect.element(page.getByText('No cases')).not.toBeInTheDocument()
  })
})

test.each([
  ['VirtualTable', Cases],
  ['SimpleVirtualTable', SimpleVirtualTable],
])('%s fills its parent, and a heading that wraps cuts off no row', async (_, Widget) => {
  // A width of one pixel breaks the title after each word, which makes the header several lines
  // high. The body must shrink by that much, or its end would hang below the parent.
  const title = <div style={{ width: 1, whiteSpace: 'normal' }}>Name and number</div>
  await render(
    <div data-testid="parent" style={{ height: 300 }}>
      <Widget
        columns={[{ dataIndex: 'name', title }]}
        dataSource={exampleCases(50)}
        scroll={undefined}
      />
    </div>,
  )
  await expect.element(page.getByText('Dairy 1', { exact: true })).toBeVisible()
  // The browser limits this to the largest possible offset, so it scrolls to the very end.
  grid().scrollTop = grid().scrollHeight
  const lastRow = await vi.waitUntil(() => row(50), 10_000)
  const bottomOf = (element: Element) => element.getBoundingClientRect().bottom
  expect(bottomOf(lastRow)).toBe(bottomOf(page.getByTestId('parent').element()))
  // The header is counted in both numbers, so the last of 50 rows has index 51 in a table of 51
  // rows.
  expect(lastRow.ariaRowIndex).toBe(lastRow.closest('[role=table]')?.ariaRowCount)
})

test.each([
  ['VirtualTable', Cases],
  ['SimpleVirtualTable', SimpleVirtualTable],
  ['Table with a scrolling body', Table<ExampleCase>],
])('%s is one table to a screen reader, header and rows', async (_, Widget) => {
  await render(
    <Widget
      columns={[{ title: 'Name', dataIndex: 'name' }]}
      dataSource={exampleCases(5)}
      scroll={{ x: 400, y: 300 }}
    />,
  )
  const table = page.getByRole('table')
  await expect.element(table.getByRole('row').last()).toHaveTextContent('Deli 5')
  expect(table.elements()).toHaveLength(1)
  // The header row and five rows of data, all found inside the one element with the table role.
  expect(table.getByRole('row').elements()).toHaveLength(6)
  await expect.element(table.getByRole('columnheader')).toHaveTextContent('Name')
  expect(table.getByRole('cell').elements()).toHaveLength(5)
})

describe('SimpleVirtualTable', () => {
  test('every cell is a link, each row one tab stop, and columns follow the window', async () => {
    await render(<SimpleWithLinks />, { wrapper: MemoryRouter })
    // The third case is the first one with this status. The click leaves the focus in its row, and
    // one Tab must then reach row 4, because the other links of a row are taken out of the tab
    // order.
    await page.getByRole('link', { name: 'Defrost' }).first().click()
    await expect.element(page.getByText('At /equipment/case-3')).toBeVisible()
    await userEvent.keyboard('{Tab}{Enter}')
    await expect.element(page.getByText('At /equipment/case-4')).toBeVisible()
    expectCellsUnderHeadings(3)

    // Narrow enough to drop the Status column, which is listed only for the breakpoints from `sm`
    // to `lg`.
    await page.viewport(499, 800)
    await vi.waitFor(() => expectCellsUnderHeadings(2), 10_000)
    await heading('Value').click()
    // The texts of the cells join without a space: the name "Deli 30", then the value -22.
    expect(row(2)).toHaveTextContent('Deli 30-22')
  })

  // Many cases have the same status, so `rowKey` is not unique here. If rows were told apart by it
  // alone, old ones could stay in the page after a scroll and push the final count above 21.
  test('rows that share a key leave no stale rows behind', async () => {
    await render(
      <SimpleVirtualTable
        rowKey="status"
        columns={[{ dataIndex: 'name' }]}
        dataSource={exampleCases(500)}
        scroll={{ y: 500 }}
      />,
    )
    await expect.element(page.getByText('Dairy 1', { exact: true })).toBeVisible()
    expect(grid().getBoundingClientRect().height).toBe(428.5)
    grid().scrollTop = 300 * 42
    await expect.element(page.getByText('Dairy 301')).toBeVisible()
    expect(grid().querySelectorAll('[role=row]')).toHaveLength(21)
  })
})
