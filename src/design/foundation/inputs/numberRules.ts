/** A number, the text typed so far, or nothing. */
export type NumberValue = number | string | null | undefined

export interface NumberRules {
  min: number
  max?: number
  step: number | string
  /** A fixed number of decimals, for rounding and display. */
  precision?: number
  decimalSeparator?: string
  formatter?: (text: string) => string
  parser?: (text: string) => string
  /**
   * A text counts as a whole: one that is no number stays as it was typed, and its owner has to
   * refuse it. Otherwise the number that it begins with counts.
   */
  isStrict?: boolean
  /** With `isStrict`, for what is a whole number by nature: see `parseWholeNumber`. */
  isInteger?: boolean
}

/** Longer texts would lose digits as numbers, under the fingers of whoever is typing them. */
const LONGEST_EXACT_TEXT = 16
const MOST_DECIMALS = 100

/** "1,000" is one to some and a thousand to others; "0,125" is clear to all. */
const AMBIGUOUS_COMMA = /^[+-]?[1-9]\d{0,2},\d{3}(?![\d,.])/
const GROUPED_THOUSANDS = /^[+-]?[1-9]\d{0,2}(,\d{3})+(?![\d,])[^,]*$/

/**
 * The number that a whole text stands for, by the comma and minus rules of `InputNumber`. Unlike
 * that field it forgives nothing else: "12abc" is no number.
 */
export function parseTypedNumber(typed: string) {
  return /e/i.test(typed) ? undefined : parseScientificNumber(typed)
}

/** The same, where a value may be very large or small: "3.4e38" is a number here. */
export function parseScientificNumber(typed: string) {
  return toFiniteNumber(withDecimalPoint(withPlainSigns(typed)))
}

/** For an address or a count: "1.000" is a thousand to most, and never meant as 1. */
export function parseWholeNumber(typed: string) {
  return /[.,\u3002]/.test(typed) ? undefined : parseTypedNumber(typed)
}

/** "1.000", "1,000" or "1 000": whoever is refused that has to be told of the separator. */
export function isGroupedNumber(typed: string) {
  return /^\D?[1-9]\d{0,2}(\D\d{3})+(?!\d)/.test(typed.trim())
}

/**
 * The edit text for what the box holds after a key press or a paste. A typed comma stays in it,
 * since only the digits yet to come tell what it means.
 */
export function cleanTypedText(typed: string, rules: NumberRules) {
  const { decimalSeparator, formatter, parser, isStrict } = rules
  const text = withPlainSigns(typed)
  const withPoint = decimalSeparator ? text.replace(decimalSeparator, '.') : text
  if (parser) return parser(withPoint)
  if (isStrict) return withPoint
  const drawsCommas = formatter?.('1000000').includes(',')
  return withPoint.replace(drawsCommas ? /[^\w.-]+/g : /[^\w.,-]+/g, '')
}

/** What the owner is told while the user types: unclamped, and the text while it is incomplete. */
export function typedValue(editText: string, rules: NumberRules) {
  const text = rules.isInteger ? editText : withDecimalPoint(editText)
  return text.length > LONGEST_EXACT_TEXT ? text : toNumber(text, rules)
}

export function shownText(value: NumberValue, { formatter, decimalSeparator }: NumberRules) {
  // What is being typed stays as it is: "3.4e3" may be on its way to "3.4e38".
  const plain = typeof value === 'number' ? withoutExponent(String(value)) : (value ?? '')
  const text = formatter ? formatter(plain) : plain
  return decimalSeparator ? text.replace('.', decimalSeparator) : text
}

export function fixedText(value: NumberValue, rules: NumberRules) {
  if (isIncomplete(value, rules)) return Number.isNaN(value) ? undefined : value
  return Number(value).toFixed(displayDecimals(value, 1, rules))
}

/** A value as a field without the focus holds it: within the bounds, and rounded. */
export function boundedValue(value: NumberValue, rules: NumberRules) {
  return toNumber(clamp(value, rules), rules)
}

export function clamp(
  value: NumberValue,
  { min, max = Number.POSITIVE_INFINITY, ...reading }: NumberRules,
) {
  const number = numberIn(value, reading)
  if (number === undefined) return value
  // Not `Math.min` and `Math.max`: a bound that could not be read would wipe the value.
  const raised = number < min ? min : number
  return raised > max ? max : raised
}

/** What an edit text stands for; one that is no number falls back on the held value, or stays. */
export function currentValidValue(text: NumberValue, held: NumberValue, rules: NumberRules) {
  if (text === '') return text
  const isNumber = numberIn(text, rules) !== undefined
  return isNumber || rules.isStrict ? boundedValue(text, rules) : toNumber(held, rules)
}

/** What the owner is told of a valid value. */
export function committedValue(valid: NumberValue, rules: NumberRules) {
  return numberIn(valid, rules) ?? ((rules.isStrict && valid) || undefined)
}

/** One arrow-key step of `ratio` times the step, down when negative; nothing from a mere text. */
export function steppedValue(from: NumberValue, ratio: number, rules: NumberRules) {
  const value = from || 0
  if (isIncomplete(value, rules)) return undefined
  const decimals = displayDecimals(value, Math.abs(ratio), rules)
  const factor = 10 ** decimals
  const sum = (factor * Number(value) + factor * Number(rules.step) * ratio) / factor
  return clamp(sum.toFixed(decimals), rules)
}

/** Whether the owner must hear of a committed number. */
export function isReported(
  committed: number | string | undefined,
  { held, editText }: { held: NumberValue; editText: NumberValue },
  { precision }: NumberRules,
) {
  const textForm = (value: NumberValue) =>
    typeof value === 'number' ? value.toFixed(precision) : (value ?? undefined)
  return committed !== (held ?? undefined) || textForm(committed) !== textForm(editText)
}

export function leadingNumber(value: NumberValue) {
  const text = withDecimalPoint(String(value))
  const number = Number.parseFloat(text)
  return Number.isFinite(number) && !text.includes(',') ? number : undefined
}

function numberIn(value: NumberValue, { isStrict, isInteger }: Partial<NumberRules>) {
  if (!isStrict || typeof value !== 'string') return leadingNumber(value)
  return isInteger ? parseWholeNumber(value) : parseScientificNumber(value)
}

/** Unlike `Number`, this takes neither "0x10" nor the empty text. */
function toFiniteNumber(text: string) {
  const number = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i.test(text) ? Number(text) : Number.NaN
  return Number.isFinite(number) ? number : undefined
}

/** Documents and spreadsheets write the minus as U+2212 or U+2013. */
function withPlainSigns(typed: string) {
  return typed
    .trim()
    .replaceAll('\u3002', '.')
    .replace(/[\u2212\u2013]/g, '-')
}

/** Commas whose meaning is not clear stay, and make the text no number. */
function withDecimalPoint(text: string) {
  if (AMBIGUOUS_COMMA.test(text)) return text
  if (GROUPED_THOUSANDS.test(text)) return text.replaceAll(',', '')
  return /^[^.,]*,[^.,]*$/.test(text) ? text.replace(',', '.') : text
}

function isIncomplete(value: NumberValue, { isInteger }: NumberRules) {
  if (isInteger && typeof value === 'string') return parseWholeNumber(value) === undefined
  const text = String(value ?? '').trim()
  return text.endsWith('.') || toFiniteNumber(text) === undefined
}

function toNumber(value: NumberValue, rules: NumberRules) {
  const { precision } = rules
  if (isIncomplete(value, rules)) return value
  if (precision === undefined) return Number(value)
  return shiftPoint(Math.round(shiftPoint(Number(value), precision)), -precision)
}

/** Through the text, since 1.005 * 100 is just under 100.5 and would round down. */
function shiftPoint(number: number, places: number) {
  const [digits, exponent] = number.toExponential().split('e')
  return Number(`${digits}e${Number(exponent) + places}`)
}

function displayDecimals(value: NumberValue, ratio: number, { precision, step }: NumberRules) {
  if (precision !== undefined) return precision
  const own = Number(value) === 0 ? 0 : decimalsOf(value)
  return Math.min(Math.max(decimalsOf(ratio) + decimalsOf(step), own), MOST_DECIMALS)
}

function decimalsOf(value: NumberValue) {
  const [digits = '', exponent = 0] = String(value).split('e-')
  return (digits.split('.')[1]?.length ?? 0) + Number(exponent)
}

function withoutExponent(text: string) {
  if (!text.includes('e')) return text
  const plain = Number(text).toFixed(18)
  // From 1e21 up there is no fixed-point text, and the zeros belong to the exponent.
  return plain.includes('e') ? text : plain.replace(/\.?0+$/, '')
}
