const TOKENS: Record<string, string> = { YYYY: 'yyyy', YY: 'yy', DD: 'dd', D: 'd', A: 'a' }

/** Turns a pattern as the units write it ("DD/MM/YY", "hh:mm A") into one that date-fns takes. */
export function toFormatPattern(pattern: string) {
  return pattern.replace(/'[^']*'|Y+|D+|A/g, (token) => TOKENS[token] ?? token)
}
