/*
 * Drives the table in a real browser by mouse, keyboard, wheel and window size, and reads the
 * outcome from the page or from the callbacks. `Cases` supplies a one-column table keyed by
 * `address`, which runs from 1 to 25, so an expected string such as `1 2 3` names rows by number.
 * Tests that draw a gallery example see keys like `case-1` instead.
 */
import { describe, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type ExampleCase, exampleCases } from './exampleCases'
import { Table, type TableProps } from './Table'
import {
  FixedHeaderAndColumn,
  GroupedAndResizable,
  SingleChoice,
  TreeExpandedByClick,
} from './Table.gallery'
import type { TableColumnConfig } from './tableTypes'

const ADDRESS: TableColumnConfig<ExampleCase> = {
  title: 'Address',
  dataIndex: 'address',
  sorter: (a, b) => a.address - b.address,
}
const CASES = exampleCases(25)

/**
 * The spread stands last, so a test can replace any of these properties, even the columns and the
 * records.
 */
function Cases(props: TableProps<ExampleCase>) {
  return <Table rowKey="address" columns={[ADDRESS]} dataSource={CASES} {...props} />
}

/**
 * Keys come in document order, so the string checks the order of the rows as well as their
 * presence.
 */
const keysOf = (selector: string) =>
  [...document.querySelectorAll<HTMLElement>(selector)].map((row) => row.dataset.rowKey).join(' ')
const shownRows = () => keysOf('[data-row-key]')
/**
 * `:checked` follows the live state of the input, not its attribute.
 */
const tickedRows = () => keysOf('[data-row-key]:has(input:checked)')
const heading = (name: string) => page.getByRole('columnheader', { name })
/**
 * Without `exact`, the name `2` would also match any button whose name merely contains it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * Counts from 1 among the boxes now on the page and is no row key: on the second page of three
 * rows, `box(1)` belongs to row 4.
 */
const box = (number: number) => button('Select row').nth(number - 1)
const rectOf = (text: string) =>
  page.getByText(text, { exact: true }).element().getBoundingClientRect()

describe('sorting and paging', () => {
  test('mouse and keyboard cycle the order of all rows, not only of the page', async () => {
    const onChange = vi.fn()
    await render(<Cases pagination={{ pageSize: 3 }} onChange={onChange} />)
    await heading('Address').click()
    // The click left the focus on the heading, so Enter takes the second step, descending. Sorting
    // only the page would give `3 2 1`.
    await userEvent.keyboard('{Enter}')
    expect(shownRows()).toBe('25 24 23')
    await expect.element(heading('Address')).toHaveAttribute('aria-sort', 'descending')
    expect(onChange).toHaveBeenLastCalledWith(
      { current: 1, pageSize: 3 },
      expect.objectContaining({ order: 'descend', field: 'address', columnKey: 'address' }),
    )
    // The third step returns to the given order, and the reported sorter is then empty.
    await userEvent.keyboard(' ')
    expect(shownRows()).toBe('1 2 3')
    expect(onChange.mock.lastCall?.[1]).toEqual({})
  })

  // A `sortOrder` that is present but undefined still counts as controlled. The single sort
  // direction makes the very first click report `descend`.
  test('what the owner controls is reported but not changed', async () => {
    const [onChange, onPage] = [vi.fn(), vi.fn()]
    await render(
      <Cases
        columns={[{ ...ADDRESS, sortOrder: undefined, sortDirections: ['descend'] }]}
        pagination={{ current: 1, pageSize: 3, onChange: onPage }}
        rowSelection={{ selectedRowKeys: [1] }}
        onChange={onChange}
      />,
    )
    await heading('Address').click()
    await button('2').click()
    await box(2).click()
    expect([shownRows(), tickedRows()]).toEqual(['1 2 3', '1'])
    expect(onPage.mock.calls).toEqual([[2, 3]])
    // The second report carries no order because the owner never adopted the first one.
    expect(onChange.mock.calls.map(([{ current }, { order }]) => [current, order])).toEqual([
      [1, 'descend'],
      [2, undefined],
    ])
  })

  // Ten rows make a page by default. With 12 records the third page does not exist and the second
  // shows; once all 25 are back, the third returns without a click.
  test('a page beyond the rows shows the last one, without being forgotten', async () => {
    const { rerender } = await render(<Cases />)
    await button('3').click()
    await rerender(<Cases dataSource={exampleCases(12)} />)
    expect(shownRows()).toBe('11 12')
    await rerender(<Cases />)
    expect(shownRows()).toBe('21 22 23 24 25')
  })

  test('the rows scroll above a paging bar at the bottom of the parent', async () => {
    await render(
      <div style={{ height: 200 }}>
        <Cases testId="cases" />
      </div>,
    )
    // The paging bar takes 50 of the parent's 200 pixels and leaves 150 to the scrolling part,
    // which also carries the test id as its `id`.
    const table = page.getByTestId('cases').element()
    expect([
      table.id,
      table.clientHeight,
      table.nextElementSibling?.getBoundingClientRect().height,
    ]).toEqual(['cases', 150, 50])
  })
})

describe('selection', () => {
  test('Shift selects from the last box, without clicking or redrawing rows', async () => {
    const [onSelectMultiple, onClick, renderCell] = [vi.fn(), vi.fn(), vi.fn(String)]
    await render(
      <Cases
        columns={[{ dataIndex: 'address', render: renderCell }]}
        rowSelection={{
          onSelectMultiple,
          getCheckboxProps: ({ address }) => ({ disabled: address === 4 }),
        }}
        onRow={() => ({ onClick })}
      />,
    )
    // Forgets the calls of the first drawing, so that the last check counts only redrawn cells.
    renderCell.mockClear()
    await box(2).click()
    await box(5).click({ modifiers: ['Shift'] })
    expect(tickedRows()).toBe('2 3 5')
    // The second argument holds all selected records and the third only those just added. Row 2
    // was ticked before, and row 4 is disabled and passed over.
    expect(onSelectMultiple.mock.calls).toEqual([
      [true, [CASES[1], CASES[2], CASES[4]], [CASES[2], CASES[4]]],
    ])
    // Focused by script, since a click would already toggle the box.
    box(1).element().focus()
    await userEvent.keyboard(' ')
    expect(tickedRows()).toBe('1 2 3 5')
    await expect.element(button('Select all')).toHaveAttribute('aria-pressed', 'mixed')
    expect(onClick).not.toHaveBeenCalled()
    expect(renderCell).not.toHaveBeenCalled()
  })

  test('select-all works on its page, default ticks included', async () => {
    const onChange = vi.fn()
    const getCheckboxProps = vi.fn(({ address }: ExampleCase) => ({
      defaultChecked: address === 2,
    }))
    await render(
      <Cases pagination={{ pageSize: 3 }} rowSelection={{ onChange, getCheckboxProps }} />,
    )
    expect(tickedRows()).toBe('2')
    await button('Select all').click()
    await button('2').click()
    await box(1).click()
    await button('1').click()
    await button('Select all').click()
    expect(tickedRows()).toBe('')
    // Row 2 starts ticked, so the first select-all appends 1 and 3. Row 4 is then ticked on the
    // second page, and the last select-all clears only the first page, leaving 4.
    expect(onChange.mock.calls.map(([keys]) => keys)).toEqual([[2, 1, 3], [2, 1, 3, 4], [4]])
    // One call per record over all these redraws: the answers have to be kept, not asked for
    // again.
    expect(getCheckboxProps).toHaveBeenCalledTimes(CASES.length)
  })

  test('a single choice moves, and cannot be taken back', async () => {
    await render(<SingleChoice />)
    await box(3).click()
    await box(3).click()
    expect(tickedRows()).toBe('case-3')
    await expect.element(button('Select all')).not.toBeInTheDocument()
  })
})

describe('columns', () => {
  // The `sm` breakpoint begins at 500 pixels. One pixel below it, Address stays with an empty
  // title and Name is gone altogether.
  test('columns and titles come and go with the window', async () => {
    await page.viewport(499, 800)
    await render(
      <Cases
        columns={[
          { ...ADDRESS, titleBreakpoints: ['sm'] },
          { title: 'Name', dataIndex: 'name', columnBreakpoints: ['sm', 'md', 'lg'] },
        ]}
      />,
    )
    const titles = () =>
      page
        .getByRole('columnheader')
        .elements()
        .map((cell) => cell.textContent)
    expect(titles()).toEqual([''])
    await page.viewport(500, 800)
    // Polled because the table redraws some time after the window has changed.
    await expect.poll(titles).toEqual(['Address', 'Name'])
  })

  test('a column is resized by dragging and by the arrow keys, also inside a group', async () => {
    await render(<GroupedAndResizable />)
    const widthOf = (name: string) => heading(name).element().getBoundingClientRect().width
    const handles = page.getByRole('separator')
    // The grip's centre lies 10 pixels inside the right edge of Name, at 190. The drop lands 50
    // pixels into the next column, at 250, so the width grows by 60 from 200.
    await handles.first().dropTo(heading('Temperature'), { targetPosition: { x: 50, y: 10 } })
    expect(widthOf('Name')).toBe(260)
    // Tab moves on to the handle of Temperature, where two steps of 10 pixels take 140 down to
    // 120.
    await userEvent.keyboard('{Tab}{ArrowLeft}{ArrowLeft}')
    expect(widthOf('Temperature')).toBe(120)
    expect(widthOf('Readings')).toBe(120 + widthOf('Status'))
  })

  test('the header, the fixed column and the boxes before it stay while the body scrolls', async () => {
    await render(<FixedHeaderAndColumn />)
    const lefts = () =>
      [
        box(1).element().getBoundingClientRect(),
        rectOf('Dairy 1'),
        rectOf('Name'),
        rectOf('9:00'),
      ].map(({ left }) => left)
    const [boxLeft, cellLeft, titleLeft, hourLeft = 0] = lefts()
    const { top } = rectOf('Name')
    await userEvent.wheel(page.getByText('Meat 3'), { delta: { x: 300, y: 100 } })
    // Only the hour column follows the sideways scroll. Scrolling may take several frames, hence
    // the poll.
    await expect.poll(lefts).toEqual([boxLeft, cellLeft, titleLeft, hourLeft - 300])
    expect(rectOf('Name').top).toBe(top)
  })
})

describe('rows', () => {
  test('expansions open and close by their own column', async () => {
    const onExpandedRowsChange = vi.fn()
    await render(
      <Cases
        defaultExpandedRowKeys={[1]}
        expandedRowRender={({ id }) => `About ${id}`}
        onExpandedRowsChange={onExpandedRowsChange}
      />,
    )
    // Row 1 is open from the start, so opening the third reports `[1, 3]` and closing the first
    // reports `[3]`.
    await button('Details').nth(2).click()
    await button('Details').first().click()
    expect(
      page
        .getByText('About')
        .elements()
        .map((cell) => cell.textContent),
    ).toEqual(['About case-3'])
    expect(onExpandedRowsChange.mock.calls).toEqual([[[1, 3]], [[3]]])
  })

  test('child records show after a click on their parent, until Enter hides them', async () => {
    await render(<TreeExpandedByClick />)
    await page.getByText('Pack 1').click()
    expect(shownRows()).toBe('case-1 case-6 case-7 case-2')
    // Enter goes to whatever the click on the pack left focused, and closes it again.
    await userEvent.keyboard('{Enter}')
    expect(shownRows()).toBe('case-1 case-2')
  })

  test('loading replaces the placeholder, but not rows', async () => {
    const { rerender, container } = await render(
      <Cases dataSource={[]} emptyPlaceholder="No cases" />,
    )
    // The text is the column title followed directly by the placeholder.
    expect(container.textContent).toBe('AddressNo cases')
    await rerender(<Cases dataSource={[]} emptyPlaceholder="No cases" loading />)
    expect(container.textContent).toBe('Address')
    await rerender(<Cases dataSource={exampleCases(2)} loading />)
    expect(shownRows()).toBe('1 2')
  })
})
