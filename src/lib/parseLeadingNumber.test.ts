import { expect, test } from 'vitest'
import { parseLeadingNumber } from './parseLeadingNumber'

test.each([
  ['12.5 kW', 12.5],
  ['-3', -3],
  ['+0.5~Defrost', 0.5],
  ['1,234.5 kWh', 1234.5],
  ['12,5', 12],
  ['1e3', 1],
  ['kW 12', Number.NaN],
  ['  12.0 °C', 12],
  ['', Number.NaN],
  [12, Number.NaN],
])('%o begins with %d', (text, number) => {
  expect(parseLeadingNumber(text)).toBe(number)
})
