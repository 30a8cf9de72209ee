/*
 * Brings the replies for store hours, holidays, lighting, HVAC and refrigeration into one row
 * shape. HVAC details are first flattened by `toHvacScheduleRecords`, and `buildScheduleRows`
 * knows them by being an array; any other reply is read according to the kind of its item id.
 * Refrigeration rows also need the tree, which supplies the cases of a suction group and the
 * defrosts that I/O modules hold themselves.
 */
import { isJsonEqual } from '@/lib/equality'
import type { Translate } from '@/lib/text'
import type { DeviceRecord } from '../devices/deviceRecord'
import { TimeFormat } from '../site/preferences'
import { hasFields, type TextRecord } from '../wire/reply'
import { formatClock, formatUnitTime, readClock, readUnitTime } from './clockTexts'
import {
  getRefrigerationKind,
  type RefrigerationKind,
  type ScheduleKindNode,
  type SuctionScheduleNode,
} from './refrigerationNodes'
import { getScheduleKind } from './scheduleKinds'
import type { DeviceSchedule, HvacUnitDetail, ScheduleListReply, StoreTime } from './scheduleReads'
import {
  DEFROST_TYPE_NAMES,
  decodeBitMask,
  HOLIDAY_DIGITS,
  ScheduleName,
  WEEKDAY_LETTERS,
} from './vocabulary'

type TextField =
  | ('id' | 'index' | 'name' | 'type' | 'usage' | 'holidays')
  | ('on_time' | 'off_time' | 'weekdays')
  // A lighting zone's names for the three above.
  | ('on' | 'off' | 'days')
  // Of store days and holidays.
  | ('value' | 'start' | 'end' | 'desc')

/** A line of the table and of the exports, and the bars of one period in the calendar. */
export interface ScheduleRow extends Partial<Record<TextField, string>> {
  /** A record on a store day, a text on a holiday. */
  open?: StoreTime | string
  close?: StoreTime | string
  /**
   * The cases of the suction group that follow this schedule; their names fill one cell.
   */
  cases?: DeviceRecord[]
}

/**
 * Still has the unit's field names; `buildScheduleRows` renames three of them to match the
 * columns.
 */
export type HvacScheduleRecord = Partial<
  Record<'index' | 'name' | 'type' | 'usage' | 'start' | 'stop' | 'days' | 'holidays', string>
>

export type ScheduleData = ScheduleListReply | HvacScheduleRecord[]

/** A defrost ends by temperature, so the stop time that the unit gives for it says little. */
const DEFROST_MINUTES = 30

/** Leaves `data` as it is: the request cache hands the same reply out again. */
export function buildScheduleRows(
  data: ScheduleData,
  itemId: string,
  format: TimeFormat,
  nodes: readonly ScheduleKindNode[],
): ScheduleRow[] {
  // Must come before the look at the item id, since the switch has no branch for HVAC and would
  // return no rows.
  if (Array.isArray(data)) {
    return data.map(({ start, stop, days, ...record }) => ({
      ...record,
      on_time: start,
      off_time: stop,
      weekdays: days,
    }))
  }
  // An id that matches no kind ends in the default branch and gives an empty table, not an error.
  switch (getScheduleKind(itemId)?.columns) {
    case 'store':
      return (data.days?.day ?? []).filter(hasFields).map((day) => ({
        ...day,
        open: toUsualTime(day.open, format),
        close: toUsualTime(day.close, format),
      }))
    case 'holidays':
      return entriesOf(data.holiday)
    case 'lighting':
      return entriesOf(data.zone?.schedules?.schedule)
    case 'device':
      return buildRefrigerationRows(data.device ?? [], itemId, format, nodes)
    default:
      return []
  }
}

export function toHvacScheduleRecords(
  detail: HvacUnitDetail,
  format: TimeFormat,
  translate: Translate,
): HvacScheduleRecord[] {
  // Each line holds a stage and the translation keys of its name and its usage.
  const stages = [
    [detail.cooling_stages, 't3331', 't3333'],
    [detail.heat_reclaims, 't3332', 't3334'],
    [detail.aux_heats, 't3335', 't3334'],
  ] as const
  const dehumidify = detail.dehumidification?.dehumidify
  // Stage entries keep their own fields apart from name and usage. Dehumidification entries are
  // built field by field: they are numbered from 1 by position, and their times are put on the
  // wanted clock here, such as 00:05 to 12:05 AM.
  return [
    ...stages.flatMap(([stage, name, usage]) =>
      entriesOf(stage?.nightsetback?.schedule).map((entry) => ({
        ...entry,
        name: translate(name),
        usage: translate(usage),
      })),
    ),
    ...entriesOf(dehumidify?.nightsetback?.schedules?.list?.schedule).map((entry, position) => ({
      index: String(position + 1),
      name: translate('t3336'),
      type: entry.type_display,
      usage: dehumidify?.type_display,
      start: formatUnitTime(entry.start, format),
      stop: formatUnitTime(entry.stop, format),
      days: entry.days,
      holidays: entry.holidays,
    })),
  ]
}

/** In place of an empty list, a unit sends one entry that holds only a count. */
function entriesOf(entries: TextRecord[] = []): TextRecord[] {
  // The count stands in the first entry, as text, and holidays use a name of their own for it. A
  // missing list becomes an empty one.
  const [first] = entries
  return first?.count === '0' || first?.holiday_count === '0' ? [] : entries.filter(hasFields)
}

/** In its store hours a unit writes midnight as 00:00 AM, and noon as 12:00 AM. */
function toUsualTime(time: StoreTime | undefined, format: TimeFormat): StoreTime | undefined {
  // Has to run exactly once on the unit's own time: midnight becomes 12:00 AM here, which a second
  // pass would turn into noon. Times with PM or without units pass unchanged.
  if (time?.units !== 'AM') return time
  if (time.hour === '00') return { ...time, hour: '12' }
  // Only 12:00 sharp is taken for noon; 12:30 AM stays as it is.
  const isNoon = format === TimeFormat.FORMAT_12 && time.hour === '12' && time.minute === '00'
  return isNoon ? { ...time, units: 'PM' } : time
}

function buildRefrigerationRows(
  entries: readonly DeviceSchedule[],
  itemId: string,
  format: TimeFormat,
  nodes: readonly ScheduleKindNode[],
): ScheduleRow[] {
  const kind = getRefrigerationKind(itemId)
  if (!kind) return []
  // The tree runs from kind to pack to suction group, and the whole id must match. Without a match
  // the rows have no cases, and I/O-module defrosts are left out.
  const suction = nodes
    .flatMap(({ items }) => items.flatMap((pack) => pack.items))
    .find(({ id }) => id === itemId)
  // The schedule ids follow the kind and the group: "Defrost-suction01-5-6-5" wants 5, 6 and 5.
  // With no ids at the end, no entry of the reply is taken.
  const rows = selectDeviceScheduleRows(entries, itemId.split('-').slice(2), suction, kind)
  if (kind.name !== ScheduleName.DEFROST) return rows
  // I/O-module rows stay out of the adjustment. They have an interval of their own, and as they
  // all share the id "-", one schedule's days would spread to the next.
  return [...adjustDefrostRows(rows, format), ...(suction ? toIoDefrostRows(suction, format) : [])]
}

function selectDeviceScheduleRows(
  entries: readonly DeviceSchedule[],
  wantedIds: readonly string[],
  suction: SuctionScheduleNode | undefined,
  { types, idField }: RefrigerationKind,
): ScheduleRow[] {
  return entries.flatMap(({ name, schedules: { id = '', schedType, usage, schedules } = {} }) => {
    // Id and type are both checked, because schedules of another kind may have the same id.
    if (!wantedIds.includes(id) || !types.some((type) => type === Number(schedType))) return []
    const cases = suction?.cases.filter((item) => item[idField] === id) ?? []
    // The period's own fields are spread last, so they win over those of the schedule.
    return entriesOf(schedules?.sch_detail).map((detail) => ({ id, cases, name, usage, ...detail }))
  })
}

/** The days of a schedule's first start hold for all its starts. */
function adjustDefrostRows(rows: readonly ScheduleRow[], format: TimeFormat): ScheduleRow[] {
  const adjusted: ScheduleRow[] = []
  for (const row of rows) {
    // Looks at the row as already adjusted, so the first start's days pass on from row to row.
    // This relies on the rows of one schedule standing next to each other.
    const before = adjusted.at(-1)
    // A row without a stop time gets none, but "-" counts as one. The start is compared with
    // undefined further down because midnight is minute 0.
    const start = row.off_time ? readClock(row.on_time) : undefined
    // A row whose own weekdays or holidays are empty keeps them.
    const takesDays = before && before.id === row.id && row.weekdays && row.holidays
    adjusted.push({
      ...row,
      ...(start !== undefined && { off_time: formatClock(start + DEFROST_MINUTES, format) }),
      ...(takesDays && { weekdays: before.weekdays, holidays: before.holidays }),
    })
  }
  return adjusted
}

function toIoDefrostRows(suction: SuctionScheduleNode, format: TimeFormat): ScheduleRow[] {
  return suction.rzioDefrostSchedules.flatMap((schedule, position) => {
    // Unreadable starts drop out and repeated ones count once. With no starts, the schedule gives
    // no rows.
    const starts = new Set(schedule.start?.flatMap(({ _ }) => readUnitTime(_) ?? []))
    // A missing interval becomes NaN, and the stop time is then shown as "-".
    const length = Number.parseInt(schedule.interval ?? '', 10)
    // The `io-` index tells apart schedules that all have the id "-". The cases are those whose
    // whole schedule record equals this one, so equal defrosts share rows.
    return [...starts].map((start) => ({
      id: '-',
      index: `io-${position}`,
      name: ScheduleName.DEFROST,
      usage: ScheduleName.DEFROST,
      type: DEFROST_TYPE_NAMES[Number(schedule.defrost_type)] ?? '-',
      on_time: formatClock(start, format),
      off_time: Number.isNaN(length) ? '-' : formatClock(start + length, format),
      weekdays: decodeBitMask(schedule.defr_days, WEEKDAY_LETTERS),
      holidays: decodeBitMask(schedule.defr_hdays, HOLIDAY_DIGITS),
      cases: suction.cases.filter((item) => isJsonEqual(item.schedules, schedule)),
    }))
  })
}
