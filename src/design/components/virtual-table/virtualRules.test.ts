/*
 * Checks the arithmetic of column widths and load ranges on plain values, without rendering a
 * table.
 */
import { expect, test } from 'vitest'
import { shareWidths, splitWidths } from './columnWidths'
import { layOutColumns } from './gridColumns'
import { loadRange } from './loadRange'

// In the first case 20% of 985 is 197, and the other two columns halve the remaining 788. In the
// last, 400 exceeds the room of 300, so the open column gets 0 and not -100.
test.each([
  { widths: ['20%', undefined, undefined], room: 985, expected: [197, 394, 394] },
  { widths: [40, '120px', '33.9%', undefined], room: 1001, expected: [40, 120, 330, 511] },
  { widths: [400, undefined], room: 300, expected: [400, 0] },
])('$widths share $room px', ({ widths, room, expected }) => {
  expect(shareWidths(widths, room)).toEqual(expected)
})

test('in the simple table, columns without a width split the whole room', () => {
  expect(splitWidths(['20%', '30%', undefined], 1000)).toEqual([200, 300, 1000])
  expect(splitWidths([undefined, undefined, undefined], 1000)).toEqual([333, 333, 333])
})

// Column c is hidden at `md`, so a and b halve 900. The rows lose 16 from b, which leaves 434.
test('hidden columns take no room, and only the rows narrow their last column', () => {
  const { headerColumns, gridColumns } = layOutColumns(
    [{ key: 'a' }, { key: 'b' }, { key: 'c', columnBreakpoints: ['lg'] }],
    'md',
    (widths) => shareWidths(widths, 900),
    16,
  )
  expect(headerColumns.map(({ width }) => width)).toEqual([450, 450, undefined])
  expect(gridColumns.map(({ width }) => width)).toEqual([450, 434])
})

// Without a batch size, loading looks 15 rows ahead and asks for at least 10. With rows 0 to 10 in
// view and 25 loaded, row 25 is needed, and the range grows to 25-34.
test.each([
  { when: 'enough is loaded', visible: [0, 9], loadedCount: 25, range: undefined },
  { when: 'one row is missing', visible: [0, 10], loadedCount: 25, range: [25, 34] },
  { when: 'nothing is loaded', visible: [0, 9], loadedCount: 0, range: [0, 24] },
  { when: 'the user jumps ahead', visible: [500, 509], loadedCount: 25, range: [485, 524] },
  { when: 'the list ends', visible: [990, 999], loadedCount: 996, range: [996, 999] },
  { when: 'batches hold 100', visible: [0, 9], loadedCount: 100, batch: 100, range: [100, 199] },
])('load range when $when', ({ visible: [first = 0, last = 0], loadedCount, batch, range }) => {
  const found = loadRange(
    { first, last },
    { loadedCount, totalCount: 1000, minimumBatchSize: batch },
  )
  expect(found && [found.first, found.last]).toEqual(range)
})
