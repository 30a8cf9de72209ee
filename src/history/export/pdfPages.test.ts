/*
 * Checks that pictures stack from 40 mm down, 10 mm apart, and move to a new page before one would
 * pass 267 mm.
 */
import { expect, test } from 'vitest'
import { placeOnPages } from './pdfPages'

const ofHeight = (millimetres: number) => ({ image: '', width: 2100, height: 10 * millimetres })

// The second would begin at 40 + 120 + 10 = 170: 97 more just reaches 267, and 98 does not fit.
test.each([
  { heights: [120, 120, 120, 50], tops: [[40], [40], [40, 170]] },
  { heights: [120, 97], tops: [[40, 170]] },
  { heights: [120, 98], tops: [[40], [40]] },
])('pictures of $heights mm begin at $tops', ({ heights, tops }) => {
  const pages = placeOnPages(heights.map(ofHeight))
  expect(pages.map((page) => page.map(({ top }) => Math.round(top)))).toEqual(tops)
})

test('one that no page can hold shrinks, and leaves no empty page before it', () => {
  expect(placeOnPages([ofHeight(454)])).toEqual([
    [{ image: '', left: 52.5, top: 40, width: 105, height: 227 }],
  ])
})
