// Some units pad their values with blanks, which are no part of them.

/** With any commas between the thousands. */
const LEADING_NUMBER = /^[+-]?\d+(,\d{3}(?!\d))*(\.\d+)?/

/** 12.5 for "12.5 kW"; NaN for anything that is not a text beginning with a number. */
export function parseLeadingNumber(text: unknown): number {
  const [number] = (typeof text === 'string' && LEADING_NUMBER.exec(text.trim())) || []
  return Number(number?.replaceAll(',', ''))
}

/** " kW" of "12.5 kW", and the whole of a text that begins with no number. */
export function withoutLeadingNumber(text: string): string {
  return text.trim().replace(LEADING_NUMBER, '')
}
