/*
 * Checks that export file names keep letters of any script and lose unsafe characters, and that
 * stripDateText takes a date out again.
 */
import { expect, test } from 'vitest'
import { HistoryFileExtension, historyExportFileName, stripDateText } from './exportFileName'

test.each([
  ['Store 12', 'Store 12 Main'],
  [undefined, 'Main'],
  ['Store 12/West: Deli', 'Store 12-West- Deli Main'],
  ['..\\a\\b*?"<>|', '..-a-b------ Main'],
  ["Bob's (A&B) #1 [x]", "Bob's (A&B) #1 [x] Main"],
  ['Магазин 冷库 दुकान Kø', 'Магазин 冷库 दुकान Kø Main'],
])('the file of the store %s begins with %s', (store, start) => {
  // Months count from 0, so 11 is December. The hour keeps its leading zero: 8:05 becomes 0805.
  const time = new Date(2026, 11, 21, 8, 5)
  expect(historyExportFileName(store, 'Main', HistoryFileExtension.HST, time)).toBe(
    `${start} Mon Dec 21 2026 0805.hst`,
  )
})

// Only the first date goes, so a later "Jan 1 2020" stays. "Mayfair 12 2026" stays whole because
// May must be a word of its own.
test.each([
  ['Store 12 Main Mon Dec 21 2026 1805.hst', 'Store 12 Main.hst'],
  ['Report September 3 26', 'Report'],
  ['Mon Dec 21 2026 copy of Jan 1 2020', 'copy of Jan 1 2020'],
  ['Mayfair 12 2026.hst', 'Mayfair 12 2026.hst'],
])('%s without its date is %s', (text, expected) => {
  expect(stripDateText(text)).toBe(expected)
})
