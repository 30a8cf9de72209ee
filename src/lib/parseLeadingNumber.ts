/** 12.5 for "12.5 kW"; NaN for anything that is not a text beginning with a number. */
export function parseLeadingNumber(text: unknown): number {
  return typeof text === 'string' ? Number(/^[+-]?\d+(\.\d+)?/.exec(text)?.[0]) : Number.NaN
}
