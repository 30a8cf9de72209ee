/*
 * Lists texts in the order that a column should give them, and checks that sorting brings them
 * back to it, for dates, two languages and version numbers.
 */
import { expect, test } from 'vitest'
import { type LogField, orderBy, toLogEntry } from './logEntries'

test.each<[LogField, string, string[]]>([
  [
    'logtimestamp',
    'en',
    ['2024-10-01 00:00:00', '2024-9-30 10:00:00', '2024-09-30 9:59:59', '2023-12-31 23:59:59', '?'],
  ],
  ['logmessage', 'en', ['Ångström', 'apple', 'Banana', 'zebra']],
  ['logmessage', 'sv', ['apple', 'Banana', 'zebra', 'Ångström']],
  ['applicationversion', 'en', ['1.9.0', '1.10.0']],
])('%s is ordered for a reader of %j', (field, language, texts) => {
  // Reversed first, so that a comparator without effect would fail. The '?' gets time 0 and so
  // belongs last.
  const entries = texts.toReversed().map((text) => toLogEntry({ [field]: text }))
  expect(entries.sort(orderBy(field, language)).map((entry) => entry[field])).toEqual(texts)
})
