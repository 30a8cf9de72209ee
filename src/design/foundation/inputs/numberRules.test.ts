/*
 * Checks the pure rules of number fields through tables of typed texts and expected results, with
 * no browser or component. The tables follow a value through its life: cleaned and reported while
 * typed, committed on leaving, shown with its decimals, stepped, and finally reported or not. The
 * strict parsers and the caret after a redraw have tables of their own.
 */
import { expect, test } from 'vitest'
import { caretAfterRedraw } from './caret'
import {
  cleanTypedText,
  currentValidValue,
  fixedText,
  isReported,
  type NumberRules,
  parseScientificNumber,
  parseTypedNumber,
  shownText,
  steppedValue,
  typedValue,
} from './numberRules'

/**
 * Without a `max` the range is open at the top; a row's own rules replace these defaults.
 */
const rulesWith = (rules?: Partial<NumberRules>) => ({ min: -1000, step: 1, ...rules })

// `reported` is what the owner hears while typing, `committed` what leaving the field makes of it.
// With a maximum of 100, "150" is reported as 150 and committed as 100. "abc" has no leading
// number, so the held 7 returns, unless `isStrict` keeps the text. "1,000" is ambiguous and counts
// as no number, but as 1 once the comma is the decimal separator. "0.100000000000000" has 17
// characters, one more than may be turned into a number during typing. Bounds that are NaN limit
// nothing, since every comparison with them is false.
test.each([
  { typed: '150', rules: { max: 100 }, reported: 150, committed: 100 },
  { typed: '-2000', reported: -2000, committed: -1000 },
  { typed: '5', rules: { min: Number.NaN, max: Number.NaN }, reported: 5, committed: 5 },
  { typed: '12.', reported: '12.', committed: 12 },
  { typed: '12abc', reported: '12abc', committed: 12 },
  { typed: 'abc', reported: 'abc', committed: 7 },
  { typed: '-', reported: '-', committed: 7 },
  { typed: 'Infinity', reported: 'Infinity', committed: 7 },
  { typed: '', reported: '', committed: '' },
  { typed: ' 1\u30025 °', reported: 1.5, committed: 1.5 },
  { typed: '1,5', rules: { decimalSeparator: ',' }, reported: 1.5, committed: 1.5 },
  { typed: '1,000', rules: { decimalSeparator: ',' }, reported: 1, committed: 1 },
  { typed: '-1,5', reported: -1.5, committed: -1.5 },
  { typed: '\u221218', reported: -18, committed: -18 },
  { typed: '\u221218,5 °C', rules: { max: 50 }, reported: '-18.5C', committed: -18.5 },
  { typed: '1,000', reported: '1,000', committed: 7 },
  { typed: '1,000 W', reported: '1,000W', committed: 7 },
  { typed: '1.005', rules: { precision: 2 }, reported: 1.01, committed: 1.01 },
  { typed: '0.100000000000000', reported: '0.100000000000000', committed: 0.1 },
  { typed: '0x10', reported: '0x10', committed: 0 },
  ...['0x10', '4x00123', '1,000', '1/2', '-'].map((typed) => ({
    ...{ typed, rules: { isStrict: true } },
    ...{ reported: typed, committed: typed },
  })),
  { typed: '-1,5', rules: { isStrict: true }, reported: -1.5, committed: -1.5 },
  ...['1.000', '1.5', '1,5', '12.', '1,000,000', '1e3'].map((typed) => ({
    ...{ typed, rules: { isStrict: true, isInteger: true } },
    ...{ reported: typed, committed: typed },
  })),
  { typed: '40001', rules: { isStrict: true, isInteger: true }, reported: 40001, committed: 40001 },
])('"$typed" typed over a held 7', ({ typed, reported, committed, ...given }) => {
  const rules = rulesWith(given.rules)
  // Both results start from the same cleaned text, as in `useNumberState`, which cleans on typing
  // and judges the stored text on leaving.
  const text = cleanTypedText(typed, rules)
  expect(typedValue(text, rules)).toBe(reported)
  expect(currentValidValue(text, 7, rules)).toBe(committed)
})

// A single comma is a decimal one unless exactly three digits follow one to three that do not
// begin with 0. So "1000,125" and "0,125" have decimals, "1,000" is refused, and a second group or
// a point, as in "1,234.5", settles that the commas group thousands.
test.each([
  [' -1,5 ', -1.5],
  ['\u201318', -18],
  ['+.5', 0.5],
  ['12,', 12],
  ['0,125', 0.125],
  ['1,0000', 1],
  ['1000,125', 1000.125],
  ['1,234,567', 1234567],
  ['1,234.5', 1234.5],
  ...['', '-', ',', '12abc', '1 2', '1e3', '0x10', '1,000', '-12,500', '1,5,', '1.234,5'].map(
    (text): [string, undefined] => [text, undefined],
  ),
])('judged strictly, "%s" is %s', (text, number) => {
  expect(parseTypedNumber(text)).toBe(number)
})

// The exponent does not make a comma clearer: "1,000e3" is still refused. "1e999" has the right
// form but overflows to infinity, which is no number here either.
test.each([
  ['3.4e38', 3.4e38],
  ['-1,5E-3', -0.0015],
  ['1,234.5', 1234.5],
  ...['1,000e3', '1e', 'e3', '1e999', '0x10', ''].map((text): [string, undefined] => [
    text,
    undefined,
  ]),
])('with an exponent allowed, "%s" is %s', (text, number) => {
  expect(parseScientificNumber(text)).toBe(number)
})

// The decimals come from `precision`, or else from the step or the value, whichever has more: 2
// with a step of 0.5 gets one, 2.125 with a step of 0.01 keeps three. For 1.5e-7 the exponent adds
// 7 to the one decimal, which makes 8.
test.each([
  { value: 2, rules: { step: 0.5 }, shown: '2.0' },
  { value: 2.125, rules: { step: '0.01' }, shown: '2.125' },
  { value: 1.5, rules: { precision: 2, decimalSeparator: ',' }, shown: '1,50' },
  { value: 1.5e-7, shown: '0.00000015' },
  { value: 1e30, shown: '1e+30' },
  { value: Number.NaN, shown: '' },
  { value: null, shown: '' },
])('$value is shown as "$shown"', ({ value, shown, ...given }) => {
  const rules = rulesWith(given.rules)
  expect(shownText(fixedText(value, rules), rules)).toBe(shown)
})

test('an exponent is spelled out, but not under the fingers that type it', () => {
  // The type decides: a number is spelled out, while a string counts as text being typed and
  // stays.
  expect(shownText(1e-7, rulesWith())).toBe('0.0000001')
  expect(shownText('3.4e3', rulesWith())).toBe('3.4e3')
})

// The sum is made in scaled numbers and rounded to the decimals of step and value. For 0.35 and a
// tenth of a step that is (35 + 10) / 100, and 0.2 plus 0.1 gives 0.3 without a binary remainder.
// An empty field counts as 0.
test.each([
  { from: 5, ratio: 0.1, to: 5.1 },
  { from: 0.35, ratio: 0.1, to: 0.45 },
  { from: 0.2, ratio: 1, rules: { step: 0.1 }, to: 0.3 },
  { from: 95, ratio: 10, rules: { max: 100 }, to: 100 },
  { from: '', ratio: -1, to: -1 },
  { from: 'abc', ratio: 1, to: undefined },
])('a step of $ratio from $from gives $to', ({ from, ratio, rules, to }) => {
  expect(steppedValue(from, ratio, rulesWith(rules))).toBe(to)
})

// A commit is reported when it differs from the held value or from the text. After "abc" the held
// 5 is unchanged, but the owner was last told "abc" and has to hear 5 again. Likewise an emptied
// field differs from an untouched one by its text '' alone.
test.each([
  { case: 'never touched', committed: undefined, held: null, editText: null, reported: false },
  { case: 'emptied', committed: undefined, held: undefined, editText: '', reported: true },
  { case: 'unchanged', committed: 100, held: 100, editText: '100', reported: false },
  { case: 'restored after a text', committed: 5, held: 5, editText: 'abc', reported: true },
])('commit of a field that was $case', ({ committed, reported, ...state }) => {
  expect(isReported(committed, state, rulesWith())).toBe(reported)
})

// The bar marks the caret. Where a key removes only a comma, the redraw puts it back and the text
// looks unchanged; the caret still has to cross the comma, or the key would seem stuck.
test.each([
  { before: '1|23', key: '9', text: '1,923', after: '1,9|23' },
  { before: '1,|234', key: 'Backspace', text: '1,234', after: '1|,234' },
  { before: '1|,234', key: 'Delete', text: '1,234', after: '1,|234' },
  { before: '1|,234', key: 'Backspace', text: '234', after: '|234' },
  { before: '12|', key: '3', text: '123', after: '123|' },
])('caret: $key at $before gives $after', ({ before, key, text, after }) => {
  // The bar's index is the caret's position, since it counts just the characters before it: '1|23'
  // gives 1, and the expected '1,9|23' gives 3.
  const start = before.indexOf('|')
  const record = { text: before.replace('|', ''), start, end: start, key }
  expect(caretAfterRedraw(record, text, true)).toBe(after.indexOf('|'))
})
