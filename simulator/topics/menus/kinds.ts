// How each kind of row shows its value, and which new value it takes from a write.
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { Refusal } from '../../wire/command'
import { element, type Fields, type XmlElement } from '../../wire/xml'
import type { PointAddress, Row, RowKind, RowValue } from './rows'

type Attributes = Record<string, string>

/**
 * The contract between a row and the wire: show gives the fields for a read and, after a write,
 * the audit text. take returns the new value or throws, so a refused write never reaches storage.
 */
interface Kind<Value> {
  /** The number that its token begins with. */
  valueType: number
  show(row: Row<Value>): Fields & { value: string }
  listData?(row: Row<Value>): XmlElement[]
  /** Without it the row cannot be written. */
  take?(row: Row<Value>, write: Attributes): Value
}

const TEXT_LENGTH = 32
const CALCULATION = 22
const NOT_CONNECTED = 255
/**
 * An address write with any other iotype is refused.
 */
const ADDRESS_TYPES = [0, 20, 21, CALCULATION, NOT_CONNECTED]

/**
 * The eda of 0 replaces the 1 that rowElement sets by default.
 */
const shownAsItIs = ({ value }: Row<string>) => ({ value, eda: 0 })
const takeInteger = (row: Row<number>, { ival }: Attributes) => numberIn(row, ival)

const text: Kind<string> = {
  valueType: 0,
  // The size sent is one more than the longest text taken: 33 for the default of 32. An empty text
  // is accepted, a missing one is refused.
  show: ({ value, length = TEXT_LENGTH }) => ({ value, size: length + 1 }),
  take: ({ length = TEXT_LENGTH }, { ival }) =>
    ival !== undefined && ival.length <= length ? ival : refuse(),
}

const integer: Kind<number> = {
  valueType: 6,
  show: ({ value, units = '', min, max }) => ({
    value: `${value} ${units}`.trim(),
    iVal: value,
    min,
    max,
  }),
  take: takeInteger,
}

const float: Kind<number> = {
  valueType: 7,
  show({ value, units = '', decimals = 1, min = 0, max = 0 }) {
    // Limits travel as whole numbers scaled by the decimals: 60 with two decimals is sent as 6000.
    // At least one decimal is assumed, so a limit of 50 with none is still sent as 500.
    const scaled = (number: number) => Math.round(number * 10 ** Math.max(1, decimals))
    const fVal = value.toFixed(decimals)
    const limits = { min: scaled(min), max: scaled(max) }
    return { value: `${fVal} ${units}`.trim(), fVal, type: 512 + decimals, ...limits }
  },
  // The range is checked before rounding, so -50.04 is refused at a minimum of -50 although it
  // would round to it.
  take: (row, { ival }) =>
    Number(numberIn(row, ival, /^-?(\d+\.?\d*|\.\d+)$/).toFixed(row.decimals)),
}

const select: Kind<number> = {
  valueType: 4,
  show: ({ value, options = [], optionsBy }) => ({
    value: options[value] ?? '',
    [optionsBy === 'iti' ? 'iti' : 'iVal']: value,
  }),
  listData: ({ options, optionsBy = 'datavalue' }) =>
    optionsBy === 'datavalue' || optionsBy === 'iti' ? optionElements(options, optionsBy) : [],
  // The client sends the option's position. Without options the maximum is -1, so every write is
  // refused.
  take: ({ options = [] }, { ival }) => numberIn({ max: options.length - 1 }, ival),
}

const toggle: Kind<number> = {
  valueType: 1,
  show: ({ value }) => ({
    value: value ? 'On' : 'Off',
    eda: 0,
    toggle: 1,
    toggleVal: value,
    iVal: value,
    fVal: '0.00',
  }),
  // What the client sends is ignored: each write flips 0 to 1 or 1 to 0, so repeating a write
  // undoes it.
  take: ({ value }) => 1 - value,
}

const time: Kind<number> = {
  valueType: 9,
  show: (row) => ({ ...timeFields(row), value: clockText(row.value, row.is24Hour) }),
  take(row, { ival }) {
    const value = numberIn(row, ival)
    // Times are hours times 100 plus minutes, so 1430 passes and 1375 is refused. The absolute
    // value is there for durations, which share this check and may be negative.
    return Math.abs(value) % 100 < 60 ? value : refuse()
  },
}

/**
 * Takes its write check from time and replaces only the token number and the display. -130 shows
 * as -01:30; the sign is split off first because rounding down a negative number would give the
 * wrong hour.
 */
const duration: Kind<number> = {
  ...time,
  valueType: 10,
  show: (row) => ({
    ...timeFields(row),
    value: `${row.value < 0 ? '-' : '+'}${clockText(Math.abs(row.value), true)}`,
  }),
}

const dateTime: Kind<number> = {
  valueType: 13,
  // The value counts seconds since 1970. Everything is read in UTC, so the host's time zone cannot
  // shift it: 90000 shows as 02/01/1970 01:00 on a 24-hour clock.
  show({ value, is24Hour }) {
    const date = new Date(value * 1000)
    const day = date.toISOString().slice(0, 10).split('-').reverse().join('/')
    const clock = clockText(date.getUTCHours() * 100 + date.getUTCMinutes(), is24Hour)
    return { value: `${day} ${clock}`, iVal: value, tf: is24Hour ? 1 : 0 }
  },
  take: takeInteger,
}

const checkList: Kind<number> = {
  valueType: 11,
  show: ({ value, options = [] }) => ({
    value: chosen(options, value).join(' ') || 'None',
    iVal: value,
  }),
  listData: ({ options }) => optionElements(options, 'iti'),
  // Each option is one bit, so three options allow masks from 0 to 7.
  take: ({ options = [] }, { ival }) => numberIn({ max: 2 ** options.length - 1 }, ival),
}

const permissions: Kind<number> = {
  valueType: 4,
  show(row) {
    const rights = rightsOf(row)
    const value = `${chosen(rights, row.value).length} of ${rights.length} rights`
    return { value, iVal: row.value, s_t: 100 }
  },
  // Units send both forms: the first group's rights are bare texts, the others name their bit.
  listData: (row) =>
    Object.entries(row.rights ?? {}).map(([listname, rights], place) => {
      // The index is the right's bit counted across all groups: after a first group of three, the
      // next group starts at 3. Texts must be unique, because indexOf finds the first match.
      const subItem = (right: string) =>
        element('subitem', place ? { index: rightsOf(row).indexOf(right) } : {}, right)
      return element('listdata', { listname }, rights.map(subItem))
    }),
  take: (row, { ival }) => numberIn({ max: 2 ** rightsOf(row).length - 1 }, ival),
}

const address: Kind<PointAddress> = {
  valueType: 8,
  show: ({ value }) => ({ ...value, value: addressText(value), s_a: 0 }),
  listData: ({ options = [] }) =>
    options.map((name, place) => element('listdata', { node: place + 1 }, name)),
  take({ options = [] }, write) {
    // The type is read first because it decides the range of the point: 1 up to the number of
    // calculations, or 0 to 8 for the others. A missing part is refused.
    const iotype = numberIn({}, write.iotype)
    if (!ADDRESS_TYPES.includes(iotype)) refuse()
    return {
      iotype,
      node: numberIn({ max: 99 }, write.node),
      mod: numberIn({ max: 9 }, write.mod),
      point: numberIn(
        iotype === CALCULATION ? { min: 1, max: options.length } : { max: 8 },
        write.point,
      ),
    }
  },
}

const nodeNumber: Kind<number> = {
  valueType: 8,
  // Shares its token number with address but sends s_a as 1, and a write is read from node instead
  // of ival.
  show: ({ value }) => ({
    value: String(value),
    s_a: 1,
    size: 4,
    iotype: NOT_CONNECTED,
    node: value,
    mod: 0,
    point: 0,
  }),
  take: (row, { node }) => numberIn(row, node),
}

const label: Kind<string> = { valueType: 0, show: shownAsItIs }
/**
 * Returning the value unchanged is what makes the row writable; the effect comes from the row's
 * own onWrite.
 */
const action: Kind<string> = { valueType: 1, show: shownAsItIs, take: ({ value }) => value }
/**
 * Only a written 1 is accepted, and it leaves the row with an empty text.
 */
const file: Kind<string> = { ...label, take: (_, { ival }) => (ival === '1' ? '' : refuse()) }

/**
 * The Record type makes the compiler demand an entry for each row kind. A subView borrows label,
 * so it has no take and cannot be written.
 */
export const KINDS: Record<RowKind, Kind<RowValue>> = {
  ...{ label, text, integer, float, select, toggle, time, duration, dateTime },
  ...{ checkList, permissions, address, nodeNumber, action, file, subView: label },
}

export function optionElements(options: string[] = [], key = 'datavalue') {
  return options.map((option, place) => element('listdata', { [key]: place }, option))
}

/**
 * Point 5 of a calculation reads CA-05, without node or module.
 */
export function addressText({ iotype, node, mod, point }: PointAddress) {
  return iotype === CALCULATION ? `CA-${twoDigits(point)}` : `${twoDigits(node)}-${mod}.${point}`
}

/**
 * The never return type lets a call stand as the other branch of a conditional without widening
 * the result.
 */
export function refuse(): never {
  throw new Refusal(XmlErrorCode.BAD_INPUT, 'Bad input')
}

/**
 * Negative numbers need an explicit minimum, as it defaults to 0. Missing text becomes empty,
 * fails the form and is refused instead of being read as 0.
 */
export function numberIn(
  { min = 0, max = Number.POSITIVE_INFINITY }: { min?: number; max?: number },
  written = '',
  form = /^[+-]?\d+$/,
) {
  const value = Number(written) || 0
  return form.test(written) && value >= min && value <= max ? value : refuse()
}

function timeFields({ value, min, max, is24Hour }: Row<number>) {
  return { type: 256, iVal: value, min, max, tf: is24Hour ? 1 : 0 }
}

function clockText(value: number, is24Hour?: boolean) {
  const hours = Math.floor(value / 100)
  const minutes = twoDigits(value % 100)
  if (is24Hour) return `${twoDigits(hours)}:${minutes}`
  // Hours 0 and 12 both give 0 after the modulo and are shown as 12: 0 is 12:00 AM, 1330 is 01:30
  // PM.
  return `${twoDigits(hours % 12 || 12)}:${minutes} ${hours < 12 ? 'AM' : 'PM'}`
}

function chosen(names: string[], mask: number) {
  // The first name is bit 0, so mask 5 picks the first and third names.
  return names.filter((_, bit) => mask & (1 << bit))
}

function rightsOf({ rights = {} }: Row<number>) {
  // The order of the groups and of the rights in them fixes each right's bit, so reordering them
  // changes what stored masks mean.
  return Object.values(rights).flat()
}

function twoDigits(number: number) {
  return String(number).padStart(2, '0')
}
