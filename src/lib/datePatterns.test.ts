import { format } from 'date-fns'
import { expect, test } from 'vitest'
import { toFormatPattern } from './datePatterns'

test.each([
  ['HH:mm', '14:07'],
  ['hh:mm A', '02:07 PM'],
  ['h:mm A', '2:07 PM'],
  ['yyyy-MM-dd', '2024-12-30'],
  ['MM/DD/YY', '12/30/24'],
  ['DD/MM/YYYY', '30/12/2024'],
])('%s', (pattern, text) => {
  // A day whose week belongs to the next year, where "YYYY" taken literally would say 2025.
  expect(format(new Date(2024, 11, 30, 14, 7), toFormatPattern(pattern))).toBe(text)
})
