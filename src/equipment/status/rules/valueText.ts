import { parseLeadingNumber, withoutLeadingNumber } from '@/lib/parseLeadingNumber'
import { EMPTY_VALUE } from '@/lib/text'

/** What a unit writes for a missing value, before the symbol. */
const MISSING = /^(NaN|OffLn|-+|$)/

/** A value text cut in two, to be shown large: "4.56 °C" is "4.6" and "°C". */
export function splitMainValue(padded = ''): { value: string; symbol: string } {
  const text = padded.trim()
  const number = parseLeadingNumber(text)
  const rest = withoutLeadingNumber(text)
  // A time or a version is no quantity.
  if (!Number.isNaN(number) && !/^[.,:/-]\d/.test(rest)) {
    return { value: number.toFixed(1), symbol: rest.trim() }
  }
  if (MISSING.test(text)) return { value: EMPTY_VALUE, symbol: text.replace(MISSING, '').trim() }
  return { value: text, symbol: '' }
}
