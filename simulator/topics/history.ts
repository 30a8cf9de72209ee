/*
 * Answers the commands that list a unit's logged points and run history queries over them, and
 * gives tests the same values without the wire. Starting a query checks the range and the points,
 * takes the next planned course and stores the query. Status reads then move it on, and the read
 * that completes it writes the file. The list and the file take rate and width from the same
 * helpers, so a client can decode the pages with what the list told it.
 */
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction, XmlTag } from '@/unit/wire/vocabulary'
import { addressedDevice } from '../plant/addressedDevice'
import type { Parameter } from '../plant/models'
import { CID } from '../plant/parameterList'
import { presentationType, restoredValue, scaleOf } from '../plant/quantities'
import { isMainValue } from '../plant/readings'
import { addToSupermarket } from '../sites/shares'
import { perUnit, type Unit, unitClock } from '../state'
import { type Command, Refusal, reply, required, requiredNumber, type Topic } from '../wire/command'
import { childrenNamed, element, type XmlElement } from '../wire/xml'
import { writeFile } from './files'
import { encodePages } from './historyPages'
import {
  type HistoryPoint,
  loggedPoints,
  loggedSince,
  loggedTimes,
  pointAt,
  pointName,
  sampleRateOf,
  secondsNow,
  storedValueAt,
} from './historyPoints'
import { haccpPoints, haccpReport } from './reports'
import { isOlderUnit } from './units'

/** How a query goes, if not well. `looks` is the number of status reads that it takes. */
export type QueryCourse =
  'refused' | 'fails' | 'stalls' | { errorMessage: string } | { looks: number }

// Times in this file are seconds on the unit's clock.
interface Query {
  id: string
  course: QueryCourse
  /**
   * Counted up by each status read that names the right id, and compared with `looks`.
   */
  looksSoFar: number
  total: number
  /**
   * Runs at the look that completes the query, so samples are worked out then, for the points and
   * the range that were fixed at the start.
   */
  writeResult(): void
}

const POINTS_ON_A_PAGE = 100

addToSupermarket(({ units }) => {
  for (const sensor of units.flatMap((unit) => unit.sensors ?? [])) {
    // In seconds, whereas hasLoggedFor below is in milliseconds. Both take precedence over the
    // unit's own settings and the defaults.
    sensor.sampleRate = 600
    if (sensor.name === 'Heat reclaim water') sensor.hasLoggedFor = 6 * 3600_000
  }
})

export const history: Topic = {
  [XmlAction.READ_HISTORY_CFG]: (unit, { attributes }) => {
    const points = loggedPoints(unit)
    if (!isOlderUnit(unit)) return configuration(unit, points, points.length)
    // A start_point of 100 gives the points 100 to 199. Beyond the end the list is empty, while
    // total_points still tells the full count.
    const first = Number(attributes.start_point ?? 0)
    return configuration(unit, points.slice(first, first + POINTS_ON_A_PAGE), points.length)
  },

  [XmlAction.READ_DEVICE_HISTORY_CFG]: (unit, command) => {
    const device = addressedDevice(unit, command)
    const all = loggedPoints(unit).filter((point) => point.device === device)
    // With singlecfg the list is cut down to the device's main value.
    const points = command.attributes.singlecfg === '1' ? all.filter(isMainValue) : all
    return configuration(unit, points, points.length)
  },

  [XmlAction.START_HISTORY_QUERY]: (unit, command) => {
    const start = requiredNumber(command, 'start_epoch', XmlErrorCode.EPOCH)
    const stop = requiredNumber(command, 'stop_epoch', XmlErrorCode.EPOCH)
    // Checks that throw come before any state is touched, so a bad command leaves the planned
    // courses and the running query as they were. An empty range, with stop equal to start, is
    // refused too.
    if (stop <= start) throw new Refusal(XmlErrorCode.EPOCH_INTERVAL, 'Invalid epoch interval')
    // An older unit ignores haccp_file and treats the command as a plain query, which then needs
    // points of its own.
    const isHaccp = command.attributes.haccp_file === '1' && !isOlderUnit(unit)
    const points = isHaccp ? haccpPoints(unit) : askedPoints(unit, command)
    const writeResult = () =>
      isHaccp
        ? writeFile(unit, 'user', 'haccp_report.csv', haccpReport(unit, points, start))
        : writeFile(unit, 'ramdisk_html', 'history.pge', historyFile(unit, points, start, stop))

    const state = stateOf(unit)
    // A planned course serves one query. With none left, the first look finds the query active and
    // the second completes it.
    const course = state.planned.shift() ?? { looks: 2 }
    // Returns before the query is stored, so an earlier query stays readable and no id is used up.
    if (course === 'refused') return reply({ operation: 'Failed' })
    // Ids count up from 101. The last one is read from the query that is about to be replaced, so
    // a client that still holds it gets a mismatch.
    const id = String(Number(state.query?.id ?? 100) + 1)
    state.query = { id, course, looksSoFar: 0, total: points.length, writeResult }
    return reply({ operation: 'Succeed', query_id: id })
  },

  // Collecting takes looks rather than time, so that tests see progress without waiting.
  [XmlAction.READ_QUERY_STATUS]: (unit, command) => {
    const query = runningQuery(unit, command)
    const { course, total } = query
    // Rounded up, so that any share above zero shows at least one point: half of 3 is given as 2.
    const progress = (status: string, share: number, error_msg?: string) =>
      reply({ status, points_collected: Math.ceil(total * share), total_points: total, error_msg })
    query.looksSoFar += 1
    if (course === 'stalls') return progress('active', 0.5)
    // Stalling was dealt with above, and a refused query is never stored, so this is the failing
    // one.
    if (typeof course === 'string') return progress('error', 0)
    // The status is complete although nothing was collected; the message alone tells the client of
    // the failure, and no file is written.
    if ('errorMessage' in course) return progress('complete', 0, course.errorMessage)
    if (query.looksSoFar < course.looks) return progress('active', query.looksSoFar / course.looks)
    // Equality rather than "at least" writes the file once; later looks still answer complete but
    // leave it alone.
    if (query.looksSoFar === course.looks) query.writeResult()
    return progress('complete', 1)
  },

  [XmlAction.READ_QUERY_DATA]: (unit, command) =>
    reply({ query_id: runningQuery(unit, command).id }),
}

/** A unit runs one query at a time: a new one takes the place of the last. */
const stateOf = perUnit<{ query?: Query; planned: QueryCourse[] }>(() => ({ planned: [] }))

/**
 * Courses queue up, and each later start on this unit takes the oldest.
 */
export function planQuery(unit: Unit, course: QueryCourse) {
  stateOf(unit).planned.push(course)
}

export interface LoggedRange {
  /** On the computer's clock. */
  from: Date | number
  to: Date | number
  /** °F and psi. */
  imperial?: boolean
}

/** What a chart of the point should show. A gap has no value, and counts in no figure. */
export function loggedValues(
  unit: Unit,
  name: string,
  { from, to, imperial = false }: LoggedRange,
) {
  const point = loggedPoints(unit).find((each) => pointName(each) === name)
  if (!point) throw new Error(`The simulated unit logs no point named "${name}"`)
  // Callers think in the computer's time, in milliseconds; the log is kept in seconds on the
  // unit's clock.
  const seconds = (time: Date | number) => unitClock(unit, Number(time)) / 1000
  const samples = loggedTimes(unit, point, seconds(from), seconds(to)).map((time) => {
    // Goes through the stored form and back, so that a value has the same rounding as one decoded
    // from the history file.
    const stored = storedValueAt(unit, point, time)
    return {
      time: time * 1000 - (unit.record.clockAhead ?? 0),
      value: stored === undefined ? undefined : restoredValue(point.quantity, stored, imperial),
    }
  })
  // `?? []` drops the gaps but keeps a measured 0. Sorting puts the lowest value first and the
  // highest last.
  const values = samples.flatMap(({ value }) => value ?? []).sort((one, other) => one - other)
  // Without any value this is 0 / 0, so the average is NaN, like the lowest and the highest below.
  const avg = values.reduce((sum, value) => sum + value, 0) / values.length
  return { samples, min: values[0] ?? Number.NaN, max: values.at(-1) ?? Number.NaN, avg }
}

function askedPoints(unit: Unit, command: Command) {
  const points = childrenNamed(command, XmlTag.POINTS)
    .flatMap((list) => childrenNamed(list, XmlTag.POINT))
    .map((asked) => findPoint(unit, asked))
  if (points.length === 0) throw new Refusal(XmlErrorCode.INVALID_HISTORY, 'No history points')
  return points
}

function findPoint(unit: Unit, { attributes }: XmlElement) {
  // Refuses an index that is unknown, not a number, or of a device that logs nothing.
  const point = pointAt(unit, Number(attributes.id))
  // The nodetype must match as well, so an index that was meant for another type of device is
  // refused instead of answered with the wrong samples.
  if (point.device.fields.nodetype === attributes.nt) return point
  throw new Refusal(XmlErrorCode.HISTORY_INDEX, 'Invalid history index')
}

function runningQuery(unit: Unit, command: Command) {
  const id = required(command, 'query_id', XmlErrorCode.QUERY_ID)
  const { query } = stateOf(unit)
  // Also refuses when no query has been started, as the stored id is then undefined.
  if (query?.id !== id) throw new Refusal(XmlErrorCode.MISMATCH_QUERY_ID, 'Query id does not match')
  return query
}

function configuration(unit: Unit, points: HistoryPoint[], total: number) {
  // The time zone below is that of the computer, at the site's present. getTimezoneOffset counts
  // minutes behind UTC, so UTC+1 gives -60, and 60 / 0.6 = 100.
  const now = unit.site.now()
  const head = {
    unit_addr: unit.address,
    unit_name: unit.record.name,
    total_points: total,
    total_list: points.length,
    current_secs: secondsNow(unit),
    // In hundredths of an hour.
    timezone: Math.round(-new Date(now).getTimezoneOffset() / 0.6),
    daylightsavings: 0,
  }
  const entries = points.map((point) => {
    const { nodetype, node, mod, point: ioPoint, bpidx } = point.device.fields
    const { dtype, width } = storageOf(point)
    return element('history_cfg', {
      name: pointName(point),
      devicename: point.device.record.name,
      hist_index: point.index,
      ...{ nodetype, node, mod, point: ioPoint, bpidx, cid: CID, vid: point.vid },
      digital: point.quantity === 'onOff' ? 1 : 0,
      ptype: presentationType(point.quantity),
      dtype,
      units: scaleOf(unit, point.quantity).symbol,
      start_epoch: loggedSince(unit, point),
      sample_size: width,
      actual_sample_rate: sampleRateOf(unit, point),
    })
  })
  return reply(head, entries)
}

/**
 * Points follow one another in the order asked. At a rate of 120 a range from 1000 is read from
 * 1000 - 40 = 960, the sample that still held at 1000.
 */
function historyFile(unit: Unit, points: HistoryPoint[], from: number, to: number) {
  const pages = points.flatMap((point) => {
    const rate = sampleRateOf(unit, point)
    // From the sample that was in force when the range begins.
    const times = loggedTimes(unit, point, from - (from % rate), to)
    const { width } = storageOf(point)
    // A page stores a start and counts on by the rate, so it cannot skip the time without power;
    // each run is therefore encoded separately.
    const runs = unbrokenRuns(times, rate).map((run) => {
      const samples = run.map((time) => storedValueAt(unit, point, time))
      return encodePages({ index: point.index, start: run[0] ?? from, rate, width, samples })
    })
    // encodePages returns the pages of a run newest first, so turning the runs round makes the
    // whole point newest first.
    return runs.reverse().flat()
  })
  return Buffer.concat(pages)
}

/** After a power cut the unit begins a new page. */
function unbrokenRuns(times: number[], rate: number) {
  // A sample opens a run unless the one before it is exactly one interval earlier. For 0, 120,
  // 240, 600, 720 at a rate of 120 the starts are the places 0 and 3.
  const starts = times.flatMap((time, place) => (time - rate === times[place - 1] ? [] : place))
  // The last run has no next start, and slicing to undefined takes everything that is left.
  return starts.map((start, place) => times.slice(start, starts[place + 1]))
}

function storageOf({ quantity }: Parameter) {
  if (quantity === 'onOff') return { dtype: 0, width: 1 }
  // The width is in bytes and the numbers are signed: two bytes reach 32767, and writing a larger
  // one would throw.
  return quantity === 'energy' ? { dtype: 7, width: 4 } : { dtype: 2, width: 2 }
}
