/*
 * Checks the strip's arithmetic on rows of equally wide items, with plain numbers in place of
 * measured elements. Two strips of ten 100-pixel items serve most cases: `plain` shifts between 0
 * and -700, `centred` between 25 and -675.
 */
import { describe, expect, test } from 'vitest'
import {
  clampShift,
  describeStrip,
  dragSpeed,
  itemsInView,
  shiftAfterArrow,
  shiftAfterResize,
  shiftToItem,
} from './stripGeometry'

function stripOf(count: number, menuWidth: number, alignCenter = false, width = 100) {
  const items = Array.from({ length: count }, (_, index) => ({ start: index * width, width }))
  return describeStrip({ items, menuWidth, alignCenter }, 0)
}

const plain = stripOf(10, 300)
/**
 * Three whole items fit into 350 pixels and leave 50, so a page is centred by 25.
 */
const centred = stripOf(10, 350, true)

describe('arrow steps', () => {
  // A page left from -700 has items 7 to 9 in view and lands on item 3, at -300. A page right from
  // -600 aims at item 9, but stops at the end, -700.
  test.each([
    ['right', 0, 0, -300],
    ['right', 0, -300, -600],
    ['right', 0, -600, -700],
    ['right', 0, -700, -700],
    ['left', 0, -700, -300],
    ['left', 0, -600, -200],
    ['left', 0, -300, 0],
    ['right', 1, 0, -100],
    ['right', 1, -100, -200],
    ['left', 1, -200, -100],
  ])('%s by %i from %i leads to %i', (side, scrollBy, from, to) => {
    expect(shiftAfterArrow(plain, from, side === 'left', scrollBy)).toBe(to)
  })

  // From 25 the next page starts with item 3: -300, plus 25 to centre it, is -275.
  test.each([
    ['right', 25, -275],
    ['right', -575, -675],
    ['left', -675, -275],
    ['left', 0, 25],
  ])('centred: %s from %i leads to %i', (side, from, to) => {
    expect(shiftAfterArrow(centred, from, side === 'left', 0)).toBe(to)
  })

  test('items that all fit stay where they are', () => {
    expect(shiftAfterArrow(stripOf(2, 300), 0, false, 0)).toBe(0)
  })

  // No item is ever wholly in view here, so the step counts from the last item that starts at or
  // before the left edge: item 1 at -400.
  test('items wider than the area are still stepped through one by one', () => {
    expect(shiftAfterArrow(stripOf(5, 300, false, 400), -400, false, 1)).toBe(-800)
  })
})

// At -99 item 3 ends at 301, which still counts as inside 300.
test('an item is in view with one pixel of tolerance', () => {
  expect(itemsInView(plain, -1)).toEqual([0, 1, 2])
  expect(itemsInView(plain, -2)).toEqual([1, 2])
  expect(itemsInView(plain, -99)).toEqual([1, 2, 3])
})

test.each([
  [plain, 40, 0],
  [plain, -123, -123],
  [plain, -900, -700],
  [centred, 40, 25],
  [centred, -900, -675],
  [stripOf(2, 300), -50, 0],
  [stripOf(2, 300, true), -50, 50],
])('clamping %#: a shift stays between the ends', (strip, shift, clamped) => {
  expect(clampShift(strip, shift)).toBe(clamped)
})

test('an item comes to the left edge unless that passes the end', () => {
  expect([shiftToItem(plain, 4), shiftToItem(plain, 8)]).toEqual([-400, -700])
  expect(shiftToItem(centred, 4)).toBe(-375)
})

// At -150 item 1 is cut off, so item 2 moves to the edge, at -200.
test('a resize aligns the first whole item, and shows all when all fit', () => {
  expect(shiftAfterResize(plain, -150)).toBe(-200)
  expect(shiftAfterResize(centred, -170)).toBe(-175)
  expect(shiftAfterResize(stripOf(10, 1200), -300)).toBe(0)
})

// The first case moves -60 pixels in 100 ms. In the second, the sample at 850 is exactly 150 ms
// old and drops out, leaving too few.
test.each([
  ['three recent samples', [900, 950, 1000], -0.6],
  ['only two recent samples', [850, 950, 1000], 0],
  ['samples of one moment', [1000, 1000, 1000], 0],
])('the speed of a drag from %s', (_, times, speed) => {
  const history = times.map((time, index) => ({ time, shift: -100 - 30 * index }))
  expect(dragSpeed(history, 1000)).toBe(speed)
})
