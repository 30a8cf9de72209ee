import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction, XmlTag } from '@/unit/wire/vocabulary'
import { addressedDevice } from '../plant/addressedDevice'
import type { Device } from '../plant/layOutDevices'
import type { Parameter } from '../plant/models'
import { CID } from '../plant/parameterList'
import { presentationType, scaleOf, storedValue } from '../plant/quantities'
import { signalsAt } from '../plant/signals'
import { perUnit, type Unit } from '../state'
import { type Command, Refusal, reply, required, requiredNumber, type Topic } from '../wire/command'
import { childrenNamed, element, type XmlElement } from '../wire/xml'
import { writeFile } from './files'
import { encodePages } from './historyPages'

interface HistoryPoint extends Parameter {
  index: number
  device: Device
}

interface Query {
  id: string
  points: HistoryPoint[]
  start: number
  stop: number
  collected: number
}

// Times in this file are seconds.
const SAMPLE_RATE = 120
const LOGGED_FOR = 60 * 24 * 3600
const OFFLINE_FOR = 2 * 3600
const POINTS_ON_A_PAGE = 100

export const history: Topic = {
  [XmlAction.READ_HISTORY_CFG]: (unit, { attributes }) => {
    const { points } = stateOf(unit)
    const first = Number(attributes.start_point ?? 0)
    return configuration(unit, points.slice(first, first + POINTS_ON_A_PAGE), points.length)
  },

  [XmlAction.READ_DEVICE_HISTORY_CFG]: (unit, command) => {
    const device = addressedDevice(unit, command)
    const points = stateOf(unit).points.filter((point) => point.device === device)
    return configuration(unit, points, points.length)
  },

  [XmlAction.START_HISTORY_QUERY]: (unit, command) => {
    const start = requiredNumber(command, 'start_epoch', XmlErrorCode.EPOCH)
    const stop = requiredNumber(command, 'stop_epoch', XmlErrorCode.EPOCH)
    if (stop <= start) throw new Refusal(XmlErrorCode.EPOCH_INTERVAL, 'Invalid epoch interval')
    const points = childrenNamed(command, XmlTag.POINTS)
      .flatMap((list) => childrenNamed(list, XmlTag.POINT))
      .map((asked) => findPoint(unit, asked))
    if (points.length === 0) throw new Refusal(XmlErrorCode.INVALID_HISTORY, 'No history points')

    const state = stateOf(unit)
    const id = String(Number(state.query?.id ?? 100) + 1)
    state.query = { id, points, start, stop, collected: 0 }
    return reply({ query_id: id })
  },

  // Collecting takes two looks rather than time, so that tests see progress without waiting.
  [XmlAction.READ_QUERY_STATUS]: (unit, command) => {
    const query = runningQuery(unit, command)
    const total = query.points.length
    const isComplete = query.collected > 0
    query.collected = isComplete ? total : Math.ceil(total / 2)
    if (isComplete) writeFile(unit, 'ramdisk_html', 'history.pge', historyFile(unit, query))
    const status = isComplete ? 'complete' : 'active'
    return reply({ status, points_collected: query.collected, total_points: total })
  },

  [XmlAction.READ_QUERY_DATA]: (unit, command) =>
    reply({ query_id: runningQuery(unit, command).id }),
}

/** A unit runs one query at a time: a new one takes the place of the last. */
const stateOf = perUnit<{ points: HistoryPoint[]; query?: Query }>((unit) => ({
  points: unit.devices
    .flatMap((device) => loggedParameters(device).map((parameter) => ({ ...parameter, device })))
    .map((point, index) => ({ ...point, index })),
}))

/** A plain point has no parameters, and logs its one value under its own name. */
function loggedParameters({ role, model, record }: Device): Parameter[] {
  if (role === 'zone') return []
  if (model.parameters.length > 0) return model.parameters.filter(({ logged }) => logged)
  return [{ name: record.name, vid: 0, quantity: model.quantity, signal: 'value' }]
}

function findPoint(unit: Unit, { attributes }: XmlElement) {
  const point = stateOf(unit).points[Number(attributes.id)]
  if (point && point.device.fields.nodetype === attributes.nt) return point
  throw new Refusal(XmlErrorCode.HISTORY_INDEX, 'Invalid history index')
}

function runningQuery(unit: Unit, command: Command) {
  const id = required(command, 'query_id', XmlErrorCode.QUERY_ID)
  const { query } = stateOf(unit)
  if (query?.id !== id) throw new Refusal(XmlErrorCode.MISMATCH_QUERY_ID, 'Query id does not match')
  return query
}

function configuration(unit: Unit, points: HistoryPoint[], total: number) {
  const now = unit.site.now()
  const head = {
    unit_addr: unit.address,
    unit_name: unit.record.name,
    total_points: total,
    total_list: points.length,
    current_secs: Math.round(now / 1000),
    // In hundredths of an hour.
    timezone: Math.round(-new Date(now).getTimezoneOffset() / 0.6),
    daylightsavings: 0,
  }
  const entries = points.map((point) => {
    const { nodetype, node, mod, point: ioPoint, bpidx } = point.device.fields
    const { dtype, width } = storageOf(point)
    return element('history_cfg', {
      name: point.name,
      devicename: point.device.record.name,
      hist_index: point.index,
      ...{ nodetype, node, mod, point: ioPoint, bpidx, cid: CID, vid: point.vid },
      digital: point.quantity === 'onOff' ? 1 : 0,
      ptype: presentationType(point.quantity),
      dtype,
      units: scaleOf(unit, point.quantity).symbol,
      start_epoch: loggedSince(unit),
      sample_size: width,
      actual_sample_rate: SAMPLE_RATE,
    })
  })
  return reply(head, entries)
}

function historyFile(unit: Unit, query: Query) {
  const start = Math.floor(Math.max(query.start, loggedSince(unit)) / SAMPLE_RATE) * SAMPLE_RATE
  const stop = Math.min(query.stop, unit.site.now() / 1000)
  const length = Math.max(0, Math.floor((stop - start) / SAMPLE_RATE) + 1)
  const offlineSince = unit.site.startedAt / 1000 - OFFLINE_FOR

  const pages = query.points.flatMap((point) => {
    const { index, device, quantity, signal } = point
    const samples = Array.from({ length }, (_, step) => {
      const time = start + step * SAMPLE_RATE
      if (device.record.offline && time >= offlineSince) return undefined
      return storedValue(quantity, signalsAt(device, time * 1000)[signal] ?? 0)
    })
    return encodePages({ index, start, rate: SAMPLE_RATE, width: storageOf(point).width, samples })
  })
  return Buffer.concat(pages)
}

function loggedSince(unit: Unit) {
  return Math.floor(unit.site.startedAt / 1000) - LOGGED_FOR
}

function storageOf({ quantity }: Parameter) {
  if (quantity === 'onOff') return { dtype: 0, width: 1 }
  return quantity === 'energy' ? { dtype: 7, width: 4 } : { dtype: 2, width: 2 }
}
