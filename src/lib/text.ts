import { parseLeadingNumber } from './parseLeadingNumber'

/** Gives the text of a message key. */
export type Translate = (key: string, values?: Record<string, unknown>) => string

/** Shown in place of a value that is missing. */
export const EMPTY_VALUE = '-'

export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}

export function padValue({
  value,
  padString,
  targetLength,
}: {
  value: string | number | null | undefined
  padString: string
  targetLength: number
}): string | null {
  return value || value === 0 ? String(value).padStart(targetLength, padString) : null
}

/** What is looked for, in any case: phones add a blank behind a suggested word. */
export function toSearchText(typed = ''): string {
  return typed.trim().toLowerCase()
}

/** Orders as the locale does, whatever the case and accents, and "Case 2" before "Case 10". */
export function compareLocaleInsensitive(a: string, b: string, locale?: string): number {
  let collator = collators.get(locale)
  if (!collator) {
    collator = new Intl.Collator(locale, { sensitivity: 'base', numeric: true })
    collators.set(locale, collator)
  }
  return collator.compare(a, b)
}

/** Orders values such as "-18.5 °C" by their numbers, and any others as texts. */
export function compareValues(a: string, b: string, locale?: string): number {
  return parseLeadingNumber(a) - parseLeadingNumber(b) || compareLocaleInsensitive(a, b, locale)
}

/**
 * Whatever the case, and the blanks around the text. Upper case first: there the Turkish ı and i
 * differ by an accent only.
 */
export function isOneOfWords(text: string | undefined, words: string[]): boolean {
  const upper = text?.trim().toUpperCase() ?? ''
  return words.some((word) => compareLocaleInsensitive(upper, word.toUpperCase(), 'en') === 0)
}

// Making a collator costs far more than a comparison, and a sort compares thousands of times.
const collators = new Map<string | undefined, Intl.Collator>()

/** Consecutive slices of `size` characters; the last one may be shorter. */
export function splitText(text: string, size: number): string[] {
  return Array.from({ length: Math.ceil(text.length / size) }, (_, index) =>
    text.slice(index * size, (index + 1) * size),
  )
}
