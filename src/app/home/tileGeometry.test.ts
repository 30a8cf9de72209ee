import { expect, test } from 'vitest'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { getContentHeight, getTileSpans } from './tileGeometry'

test.each([0, 1, 2, 3, 4, 5])('beside %i device tiles, a wide page is filled', (count) => {
  const spans = Array.from({ length: count + 1 }, (_, position) => getTileSpans(count, position).lg)
  expect(spans.reduce((sum, span) => sum + span)).toBe(count < 2 ? 12 : 24)
})

test.each([
  { width: 1200, room: { rowCount: 1 }, expected: 702 },
  { width: 1200, room: {}, expected: 314 },
  { width: 1199, room: {}, expected: 300 },
  { width: 400, room: { isMaximized: true }, expected: 750 },
  { width: 400, room: { isWidget: true }, expected: 750 },
])('of 800 px, $room at $width px leaves the content $expected', ({ width, room, expected }) => {
  expect(getContentHeight({ height: 800, ...room }, width, defaultTheme)).toBe(expected)
})
