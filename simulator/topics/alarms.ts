import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction, XmlTag } from '@/unit/wire/vocabulary'
import { formatDate, formatTime } from '../display'
import { addressedDevice } from '../plant/addressedDevice'
import { type Device, findDevice } from '../plant/layOutDevices'
import { formatValue, scaleOf } from '../plant/quantities'
import { signalsAt } from '../plant/signals'
import type { AlarmRecord } from '../records'
import { perUnit, type Unit } from '../state'
import { Refusal, reply, requiredNumber, type Topic } from '../wire/command'
import { childrenNamed, element, textElements } from '../wire/xml'

interface Alarm extends Omit<AlarmRecord, 'device' | 'state' | 'occurredAt'> {
  ref: number
  device?: Device
  occurredAt: number
  acked?: { at: number; by: string }
  clearedAt?: number
}

const STATES = ['active', 'acked', 'cleared'] as const
const MINUTE = 60_000
const LONGEST_CATCH_UP = 24 * 60 * MINUTE
const CLEARED_ALARMS_KEPT = 250

export const alarms: Topic = {
  [XmlAction.ALARM_SUMMARY]: (unit) => summary(alarmsOf(unit), false),

  [XmlAction.READ_DEVICE_ALARMS]: (unit, command) => {
    const device = addressedDevice(unit, command)
    return summary(
      alarmsOf(unit).filter((alarm) => alarm.device === device),
      true,
    )
  },

  [XmlAction.ALARM_DETAIL_GROUP]: (unit, command) => {
    const all = alarmsOf(unit)
    const asked = childrenNamed(command, XmlTag.ALARM).map(({ attributes }) => attributes.current)
    const known = asked.flatMap((ref) => all.find((alarm) => String(alarm.ref) === ref) ?? [])
    return reply(
      known.length < asked.length ? { error: XmlErrorCode.ALARM_REF } : {},
      known.map((alarm) => alarmElement(unit, alarm)),
    )
  },

  [XmlAction.ACK_ALARM]: (unit, command, { user }) => {
    const alarm = findAlarm(unit, requiredNumber(command, 'ref', XmlErrorCode.ALARM_REF))
    alarm.acked ??= { at: unit.site.now(), by: user }
    return reply()
  },
}

export function raiseAlarm(unit: Unit, record: AlarmRecord) {
  return addAlarm(unit, alarmsOf(unit), record, unit.site.now()).ref
}

export function clearAlarm(unit: Unit, ref: number) {
  findAlarm(unit, ref).clearedAt ??= unit.site.now()
}

export function devicesInAlarm(unit: Unit) {
  return new Set(alarmsOf(unit).flatMap((alarm) => (alarm.clearedAt ? [] : (alarm.device ?? []))))
}

/** Every alarm as the unit describes it, newest first. */
export function alarmLog(unit: Unit) {
  return newestFirst(alarmsOf(unit)).map((alarm) => describe(unit, alarm))
}

const stateOf = perUnit((unit) => {
  const list: Alarm[] = []
  const { startedAt } = unit.site
  for (const record of unit.record.alarms ?? []) addAlarm(unit, list, record, startedAt)
  return { list, watchedUntil: startedAt, tooWarm: new Map<Device, Alarm>() }
})

/** No timer runs: a live unit works out the minutes since it was last asked. */
function alarmsOf(unit: Unit) {
  const state = stateOf(unit)
  if (!unit.site.record.live) return state.list
  const now = unit.site.now()
  state.watchedUntil = Math.max(state.watchedUntil, now - LONGEST_CATCH_UP)
  for (; state.watchedUntil <= now; state.watchedUntil += MINUTE) {
    watchTemperatures(unit, state.watchedUntil)
  }
  const forgotten = state.list.filter(({ clearedAt }) => clearedAt).slice(0, -CLEARED_ALARMS_KEPT)
  state.list = state.list.filter((alarm) => !forgotten.includes(alarm))
  return state.list
}

function watchTemperatures(unit: Unit, time: number) {
  const { list, tooWarm } = stateOf(unit)
  const cases = unit.devices.filter(({ role, record }) => role === 'case' && !record.offline)
  for (const device of cases) {
    const { value, highLimit, overLimit } = signalsAt(device, time)
    const standing = tooWarm.get(device)
    if (overLimit && !standing) {
      const record = {
        name: 'High temperature',
        device: device.record.name,
        setting: highLimit,
        value,
      }
      tooWarm.set(device, addAlarm(unit, list, record, time))
    } else if (!overLimit && standing) {
      standing.clearedAt ??= time
      tooWarm.delete(device)
    }
  }
}

function addAlarm(unit: Unit, list: Alarm[], record: AlarmRecord, now: number) {
  const occurredAt = record.occurredAt?.getTime() ?? now
  const later = (minutes: number) => Math.min(now, occurredAt + minutes * MINUTE)
  const alarm: Alarm = {
    ...record,
    ref: record.ref ?? list.reduce((highest, { ref }) => Math.max(highest, ref), 1000) + 1,
    device: record.device === undefined ? undefined : findDevice(unit.devices, record.device),
    occurredAt,
    acked: record.state === 'acked' ? { at: later(9), by: unit.users[0]?.user ?? '' } : undefined,
    clearedAt: record.state === 'cleared' ? later(34) : undefined,
  }
  list.push(alarm)
  return alarm
}

function findAlarm(unit: Unit, ref: number) {
  const alarm = alarmsOf(unit).find((each) => each.ref === ref)
  if (!alarm) throw new Refusal(XmlErrorCode.ALARM_REF, 'Alarm reference not found')
  return alarm
}

/** A device's references are numbered: clients read their text as that of an element with attributes. */
function summary(list: Alarm[], isNumbered: boolean) {
  const stateName = ({ clearedAt, acked }: Alarm) =>
    clearedAt ? 'cleared' : acked ? 'acked' : 'active'
  const references = (state: string) =>
    newestFirst(list.filter((alarm) => stateName(alarm) === state)).map(({ ref }, index) =>
      element('ref', isNumbered ? { n: index + 1 } : {}, ref),
    )
  return reply(
    {},
    STATES.map((state) => element(state, {}, references(state))),
  )
}

function newestFirst(list: Alarm[]) {
  return list.toSorted((first, second) => second.ref - first.ref)
}

function alarmElement(unit: Unit, alarm: Alarm) {
  const { current_value, ...fields } = describe(unit, alarm)
  const units = scaleOf(unit, quantityOf(alarm)).code ?? 0
  return element(XmlTag.ALARM, {}, [
    ...textElements(fields),
    ...(current_value ? [element('current_value', { units }, current_value)] : []),
    element('routing', { name: 'Store buzzer', status: 'Sent' }),
    element('routing', { name: 'Service e-mail', status: 'Sent' }),
  ])
}

function describe(unit: Unit, alarm: Alarm) {
  const { device, acked, clearedAt, occurredAt } = alarm
  const date = (time?: number) => (time ? formatDate(unit, time) : '')
  const clock = (time?: number) => (time ? formatTime(unit, time) : '')
  const shown = (value?: number) =>
    value === undefined ? '' : formatValue(unit, quantityOf(alarm), value)
  return {
    ref: alarm.ref,
    name: alarm.name,
    deviceName: device?.record.name ?? unit.record.name,
    unitNumber: unit.address,
    addr: device?.fields.addr ?? '',
    setting: shown(alarm.setting),
    current_value: shown(alarm.value),
    occurDate: date(occurredAt),
    occurTime: clock(occurredAt),
    status: clearedAt ? 'cleared' : 'active',
    ack: acked ? 1 : 0,
    acked_state: acked ? 1 : 0,
    acknowledgement: acked ? `${acked.by} ${date(acked.at)} ${clock(acked.at)}` : '',
    ackDate: date(acked?.at),
    ackTime: clock(acked?.at),
    cleared_state: clearedAt ? 1 : 0,
    clearDate: date(clearedAt),
    clearTime: clock(clearedAt),
    action: alarm.level ?? 'Critical',
    action_number: alarm.actionNumber ?? 1,
  }
}

function quantityOf({ device }: Alarm) {
  return device?.model.quantity ?? 'factor'
}
