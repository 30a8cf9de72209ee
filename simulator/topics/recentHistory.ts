// Two hours of one logged point, ready to draw.
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction } from '@/unit/wire/vocabulary'
import { displayNumber, scaleOf } from '../plant/quantities'
import { OFFLINE_TEXT } from '../plant/readings'
import type { Unit } from '../state'
import { type Command, Refusal, reply, requiredNumber, type Topic } from '../wire/command'
import { childrenNamed, element } from '../wire/xml'
import {
  type HistoryPoint,
  hadPower,
  isDefrostingAt,
  pointAt,
  pointName,
  sampleRateOf,
  sampleTimes,
  secondsNow,
  valueAt,
} from './historyPoints'

const TWO_HOURS = 2 * 3600

export const recentHistory: Topic = {
  [XmlAction.READ_HISTORY]: (unit, command) => {
    // Only checks that the rate is there and is a number. The rate used is that of the point
    // itself.
    requiredNumber(command, 'sample_rate')
    const point = pointAt(unit, askedIndex(command))
    const rate = sampleRateOf(unit, point)
    // Rounds the start up to a whole multiple of the rate: with 120, a start at 1000 becomes 1080.
    // Samples therefore fall on the same times whatever second is asked for.
    const first = Math.ceil(askedStart(command) / rate) * rate
    const sampled = sampleTimes(unit, point, first, first + TWO_HOURS)
    const head = {
      name: pointName(point),
      unit: scaleOf(unit, point.quantity).symbol,
      real_sample_rate: rate,
      total_number: sampled.length,
      current_time: secondsNow(unit),
    }
    const samples = sampled.map((time) => element('y', {}, sampleText(unit, point, time)))
    // The epoch is that of the first sample actually sent, which can be later than the start asked
    // for. With no samples it is the rounded start.
    return reply(head, [
      element('starttime', { epoch: sampled[0] ?? first }),
      element('data', {}, samples),
    ])
  },
}

/** An index of 0 counts as none: the first point is asked for by an address of zeros. */
function askedIndex({ attributes }: Command) {
  // A missing index becomes NaN, which fails the comparison and falls through to the address, as 0
  // does.
  const index = Number(attributes.hist_index)
  if (index > 0) return index
  if (['nodetype', 'node', 'mod', 'point'].every((name) => attributes[name] === '0')) return 0
  throw new Refusal(XmlErrorCode.HISTORY_INDEX, 'Invalid history index')
}

/** In UTC, with the year less 2000. An empty element is not a 0. */
function askedStart(command: Command) {
  const part = (name: string, lowest: number, highest: number) => {
    const [child] = childrenNamed(command, 'starttime').flatMap((time) => childrenNamed(time, name))
    // `Number('')` would be 0, so the text must consist of digits first. Anything else becomes
    // NaN, which fails both range checks and is refused.
    const value = /^\d+$/.test(child?.text ?? '') ? Number(child?.text) : Number.NaN
    if (value >= lowest && value <= highest) return value
    throw new Refusal(XmlErrorCode.TIME_ERROR, `Invalid start time: ${name}`)
  }
  // `Date.UTC` counts months from 0, hence the 1 taken off. It gives milliseconds, while the sum
  // below is in seconds.
  const day = Date.UTC(2000 + part('year', 0, 99), part('month', 1, 12) - 1, part('day', 1, 31))
  return (
    day / 1000 + part('hour', 0, 23) * 3600 + part('minute', 0, 59) * 60 + part('second', 0, 59)
  )
}

function sampleText(unit: Unit, point: HistoryPoint, time: number) {
  // A sample is known by its place, so a missing one keeps it.
  if (!hadPower(unit, time)) return ''
  const value = valueAt(unit, point, time)
  if (value === undefined) return OFFLINE_TEXT
  const text = displayNumber(unit, point.quantity, value)
  // An on/off point never gets the suffix. Other points carry it after the value, as in
  // '9.1~Defrost'.
  return point.quantity !== 'onOff' && isDefrostingAt(unit, point, time) ? `${text}~Defrost` : text
}
