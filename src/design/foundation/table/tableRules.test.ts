/*
 * Checks the table's rules as plain functions, without drawing anything: reading and flattening
 * records, laying out header lines, sorting, paging and selecting. Most cases feed small literal
 * data to one function and compare the whole result, so order counts as well as content. The
 * sorting case chains `keyRows`, `sortRows` and `flattenTree`, and the last case drives a store
 * through its subscriptions.
 */
import { describe, expect, test } from 'vitest'
import { cellContent, headingRows, identifyColumns } from './columns'
import { flattenTree, getRecordValue } from './records'
import { getCurrentPageData, keyRows, sortRows } from './rows'
import { changeSelection, effectiveKeys, rowsBetween, selectAllState } from './selection'
import { DEFAULT_SORT_DIRECTIONS, nextSort, type Sort } from './sorting'
import { createTableStore } from './tableStore'
import type { SortOrder } from './tableTypes'

describe('records', () => {
  test('only a missing value gives way to the fallback', () => {
    // Zero is a value; a test for falsiness instead of null or undefined would wrongly give 7.
    expect(getRecordValue({ key: 0 }, 7, 'key')).toBe(0)
    // A record that is not there must not throw: the field is read with optional chaining and the
    // fallback steps in.
    expect(getRecordValue(undefined, 7, 'key')).toBe(7)
    expect(getRecordValue({ id: 'a' }, 7, ({ id }, index) => `${id}${index}`)).toBe('a7')
  })

  test('a tree is flattened depth first, without touching it', () => {
    const tree = [
      { id: 1, items: [{ id: 2, items: [{ id: 3 }] }] },
      { id: 4, items: undefined },
    ]
    // The strict comparison matters for row 4: a leftover `items: undefined` would pass `toEqual`,
    // but fails here.
    expect(flattenTree(tree, 'items')).toStrictEqual([{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }])
    expect(tree[0]?.items).toHaveLength(1)
  })

  test('a field that holds a record is left blank', () => {
    expect(cellContent({ dataIndex: 'value' }, { value: { units: 'C' } }, 0)).toBeNull()
    expect(cellContent({ dataIndex: 'value' }, { value: 0 }, 0)).toBe(0)
  })
})

test('grouped columns span their children, the others the lines of the header', () => {
  const columns = identifyColumns([
    { dataIndex: 'a' },
    { children: [{ key: 'b' }, { key: 'c' }] },
    { dataIndex: 'a' },
  ])
  // `start` counts the lowest columns from the left: `a` is 0, `b` and `c` are 1 and 2, the second
  // `a` is 3. The group has no key and gets its position, 1, which also prefixes its children; the
  // repeated `a` becomes `a#1`.
  const cells = headingRows(columns).map((line) =>
    line.map(
      ({ column, start, colSpan, rowSpan }) => `${column.id} at ${start}, ${colSpan}x${rowSpan}`,
    ),
  )
  expect(cells).toEqual([
    ['a at 0, 1x2', '1 at 1, 2x1', 'a#1 at 3, 1x2'],
    ['1/b at 1, 1x1', '1/c at 2, 1x1'],
  ])
})

describe('sorting', () => {
  test.each<{ sortDirections?: SortOrder[]; orders: unknown[] }>([
    { orders: ['ascend', 'descend', undefined, 'ascend'] },
    { sortDirections: ['descend'], orders: ['descend', undefined, 'descend'] },
  ])('clicks on another column give $orders', ({ sortDirections, orders }) => {
    // Sorting starts on another column, so the first click must begin with the first direction and
    // not go on from `ascend`.
    let sort: Sort | undefined = { columnId: 'other', order: 'ascend' }
    for (const order of orders) {
      sort = nextSort(sort, { id: 'a', key: 'a', sortDirections }, DEFAULT_SORT_DIRECTIONS)
      expect(sort?.order).toBe(order)
    }
  })

  test('every level is sorted, equal records keep their order, and index keys their records', () => {
    // No record has a `key` field, so each gets its index, counted depth first: 0, then 1 with
    // children 2 and 3, then 4. Descending, size 2 leads with its children as 3, 2; the two
    // records of size 1 stay as 0, 4.
    const records = [{ size: 1 }, { size: 2, children: [{ size: 1 }, { size: 3 }] }, { size: 1 }]
    const rows = keyRows(records, 'key', 'children')
    const sorted = sortRows(rows, (a, b) => a.size - b.size, 'descend')
    expect(flattenTree(sorted).map(({ key }) => key)).toEqual([1, 3, 2, 0, 4])
    expect(flattenTree(rows).map(({ key }) => key)).toEqual([0, 1, 2, 3, 4])
  })
})

// Page 2 ends at row 20, which gives 11 to 20. Page 3 of 12 rows falls back to page 2, where the
// slice simply ends at 12. Ten rows fit on one page, so they are shown whole although page 7 of
// 100 is asked for.
test.each([
  { what: 'a middle page', count: 25, total: 25, current: 2, ends: [11, 20] },
  { what: 'a page beyond the rows', count: 12, total: 12, current: 3, ends: [11, 12] },
  { what: 'rows that their owner has paged', count: 10, total: 100, current: 7, ends: [1, 10] },
])('$what', ({ count, total, current, ends }) => {
  const rows = Array.from({ length: count }, (_, index) => index + 1)
  const shown = getCurrentPageData(rows, { current, total, pageSize: 10 })
  expect([shown[0], shown.at(-1)]).toEqual(ends)
})

describe('selection', () => {
  test('default keys count, once each, until the first change', () => {
    const state = { selectedRowKeys: ['b'], selectionDirty: false }
    // `b` comes first because the stored keys precede the defaults, and it is not repeated.
    expect([...effectiveKeys(state, ['a', 'b'])]).toEqual(['b', 'a'])
    expect([...effectiveKeys({ ...state, selectionDirty: true }, ['a', 'b'])]).toEqual(['b'])
  })

  test('only keys that really change are reported as changed', () => {
    const selected = new Set([3, 1])
    // Key 1 is already ticked, so only 2 counts as changed, and it goes to the end.
    expect(changeSelection(selected, [1, 2], true)).toEqual({
      keys: [3, 1, 2],
      changed: new Set([2]),
    })
    expect(changeSelection(selected, [1, 2], false)).toEqual({ keys: [3], changed: new Set([1]) })
  })

  test('a range runs towards the pivot, over the rows that exist', () => {
    // Position 8 lies past the list, as a pivot may after the page has become shorter.
    expect(rowsBetween(['a', 'b', 'c'], 1, 8)).toEqual(['b', 'c'])
    expect(rowsBetween(['a', 'b', 'c'], 2, 1)).toEqual(['c', 'b'])
  })

  test.each([
    [[], 'disabled'],
    [[1], 'all'],
    [[1, 2], 'some'],
    [[2], 'none'],
  ])('with row 1 selected, the box over %j shows %s', (selectable, state) => {
    expect(selectAllState(new Set([1]), selectable)).toBe(state)
  })

  test('the store merges changes and tells those who still listen', () => {
    const store = createTableStore({ selectedRowKeys: [1] })
    const heard: string[] = []
    const stop = store.subscribe(() => heard.push('gone'))
    store.subscribe(() => heard.push('kept'))
    stop()
    // Stopping twice must do no harm: the listener is already gone, and the other one stays.
    stop()
    store.setState({ selectionDirty: true })
    expect(store.getState()).toEqual({ selectedRowKeys: [1], selectionDirty: true })
    expect(heard).toEqual(['kept'])
  })
})
