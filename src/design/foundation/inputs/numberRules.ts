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
}

/** Longer texts would lose digits as numbers, under the fingers of whoever is typing them. */
const LONGEST_EXACT_TEXT = 16
const MOST_DECIMALS = 100

/** The edit text for what the box holds after a key press or a paste. */
export function cleanTypedText(typed: string, { decimalSeparator, parser }: NumberRules) {
  const text = typed.trim().replaceAll('\u3002', '.')
  const withPoint = decimalSeparator ? text.replace(decimalSeparator, '.') : text
  return parser ? parser(withPoint) : withPoint.replace(/[^\w.-]+/g, '')
}

/** What the owner is told while the user types: unclamped, and the text while it is incomplete. */
export function typedValue(text: string, rules: NumberRules) {
  return text.length > LONGEST_EXACT_TEXT ? text : toNumber(text, rules)
}

export function shownText(value: NumberValue, { formatter, decimalSeparator }: NumberRules) {
  const plain = withoutExponent(String(value ?? ''))
  const text = formatter ? formatter(plain) : plain
  return decimalSeparator ? text.replace('.', decimalSeparator) : text
}

export function fixedText(value: NumberValue, rules: NumberRules) {
  if (isIncomplete(value)) return Number.isNaN(value) ? undefined : value
  return Number(value).toFixed(displayDecimals(value, 1, rules))
}

/** A value as a field without the focus holds it: within the bounds, and rounded. */
export function boundedValue(value: NumberValue, rules: NumberRules) {
  return toNumber(clamp(value, rules), rules)
}

export function clamp(value: NumberValue, { min, max = Number.POSITIVE_INFINITY }: NumberRules) {
  const number = leadingNumber(value)
  if (number === undefined) return value
  // Not `Math.min` and `Math.max`: a bound that could not be read would wipe the value.
  const raised = number < min ? min : number
  return raised > max ? max : raised
}

/** What an edit text stands for; one that is no number falls back on the held value. */
export function currentValidValue(text: NumberValue, held: NumberValue, rules: NumberRules) {
  if (text === '') return text
  return leadingNumber(text) === undefined ? toNumber(held, rules) : boundedValue(text, rules)
}

/** One arrow-key step of `ratio` times the step, down when negative; nothing from a mere text. */
export function steppedValue(from: NumberValue, ratio: number, rules: NumberRules) {
  const value = from || 0
  if (isIncomplete(value)) return undefined
  const decimals = displayDecimals(value, Math.abs(ratio), rules)
  const factor = 10 ** decimals
  const sum = (factor * Number(value) + factor * Number(rules.step) * ratio) / factor
  return clamp(sum.toFixed(decimals), rules)
}

/** Whether the owner must hear of a committed number. */
export function isReported(
  committed: number | undefined,
  { held, editText }: { held: NumberValue; editText: NumberValue },
  { precision }: NumberRules,
) {
  const textForm = (value: NumberValue) =>
    typeof value === 'number' ? value.toFixed(precision) : (value ?? undefined)
  return committed !== (held ?? undefined) || textForm(committed) !== textForm(editText)
}

export function leadingNumber(value: NumberValue) {
  const number = Number.parseFloat(String(value))
  return Number.isFinite(number) ? number : undefined
}

function isIncomplete(value: NumberValue) {
  const text = String(value ?? '').trim()
  return text === '' || text.endsWith('.') || !Number.isFinite(Number(text))
}

function toNumber(value: NumberValue, { precision }: NumberRules) {
  if (isIncomplete(value)) return value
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
  if (!/^-?[\d.]+e[+-]?\d+$/i.test(text) || isIncomplete(text)) return text
  const plain = Number(text).toFixed(18)
  // From 1e21 up there is no fixed-point text, and the zeros belong to the exponent.
  return plain.includes('e') ? text : plain.replace(/\.?0+$/, '')
}
