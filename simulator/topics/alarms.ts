/*
 * Keeps each unit's alarms and answers the commands that list, describe and acknowledge them.
 * Nearly all access goes through alarmsOf, which on a live site first replays the minutes since
 * the last question, raising and clearing high-temperature alarms, and then forgets surplus
 * cleared ones. An alarm's state is not stored but follows from its acknowledgement and clearing
 * time. Other topics take the devices in alarm and the described log from here, so they trigger
 * the same catching up.
 */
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

/**
 * The record names its device, state and time in its own form; here the device is resolved to an
 * object, the time is in milliseconds, and the state is replaced by acked and clearedAt.
 */
interface Alarm extends Omit<AlarmRecord, 'device' | 'state' | 'occurredAt'> {
  ref: number
  /**
   * Undefined for an alarm of the unit itself, which is then shown under the unit's name.
   */
  device?: Device
  occurredAt: number
  acked?: { at: number; by: string }
  clearedAt?: number
}

interface AlarmStore {
  list: Alarm[]
  /**
   * Never goes down, even when alarms are forgotten, so the next free reference does not repeat an
   * old one.
   */
  highestRef: number
}

const MINUTE = 60_000
const LONGEST_CATCH_UP = 24 * 60 * MINUTE
const CLEARED_ALARMS_KEPT = 250

export const alarms: Topic = {
  [XmlAction.ALARM_SUMMARY]: (unit) => {
    const { unseen, acked, cleared } = byState(alarmsOf(unit))
    return summary({ active: unseen, acked, cleared }, false)
  },

  [XmlAction.READ_DEVICE_ALARMS]: (unit, command) => {
    const device = addressedDevice(unit, command)
    // Compares the device objects themselves, not their names.
    const own = alarmsOf(unit).filter((alarm) => alarm.device === device)
    const { unseen, acked, cleared } = byState(own)
    // To a device an alarm is active until it clears, acknowledged or not.
    return summary({ active: [...unseen, ...acked], acked, cleared }, true)
  },

  [XmlAction.ALARM_DETAIL_GROUP]: (unit, command) => {
    const all = alarmsOf(unit)
    const asked = childrenNamed(command, XmlTag.ALARM).map(({ attributes }) => attributes.current)
    // Keeps the order of the question and drops unknown references through the empty array. The
    // shorter result is what tells the reply to carry the error.
    const known = asked.flatMap((ref) => all.find((alarm) => String(alarm.ref) === ref) ?? [])
    return reply(
      known.length < asked.length ? { error: XmlErrorCode.ALARM_REF } : {},
      known.map((alarm) => alarmElement(unit, alarm)),
    )
  },

  [XmlAction.ACK_ALARM]: (unit, command, { user }) => {
    const alarm = findAlarm(unit, requiredNumber(command, 'ref', XmlErrorCode.ALARM_REF))
    // A second acknowledgement changes nothing: the first time and user stand.
    alarm.acked ??= { at: unit.site.now(), by: user }
    return reply()
  },
}

export function raiseAlarm(unit: Unit, record: AlarmRecord) {
  // What a live unit has yet to catch up on comes before it.
  alarmsOf(unit)
  // The present time is a fallback; a record with its own occurredAt keeps that.
  return addAlarm(unit, stateOf(unit), record, unit.site.now()).ref
}

export function clearAlarm(unit: Unit, ref: number) {
  // Clearing twice keeps the first time, and an unknown reference is refused by findAlarm.
  findAlarm(unit, ref).clearedAt ??= unit.site.now()
}

export function devicesInAlarm(unit: Unit) {
  // A device with several standing alarms appears once, and an alarm without a device adds
  // nothing.
  return new Set(alarmsOf(unit).flatMap((alarm) => (alarm.clearedAt ? [] : (alarm.device ?? []))))
}

/** Every alarm as the unit describes it, newest first. */
export function alarmLog(unit: Unit) {
  return newestFirst(alarmsOf(unit)).map((alarm) => describe(unit, alarm))
}

const stateOf = perUnit((unit) => {
  const store: AlarmStore = { list: [], highestRef: 1000 }
  const { startedAt } = unit.site
  // Recorded alarms are added in order, each without a reference taking the highest so far plus
  // one: after 1043 comes 1044.
  for (const record of unit.record.alarms ?? []) addAlarm(unit, store, record, startedAt)
  // From here on this object is the store, and addAlarm must be given it for highestRef to
  // advance. tooWarm holds the alarm that the temperature watch raised for each case still above
  // its limit.
  return { ...store, watchedUntil: startedAt, tooWarm: new Map<Device, Alarm>() }
})

/** No timer runs: a live unit works out the minutes since it was last asked. */
function alarmsOf(unit: Unit) {
  const state = stateOf(unit)
  // Without live nothing is watched and nothing is forgotten.
  if (!unit.site.record.live) return state.list
  const now = unit.site.now()
  // Bounds the work after a long pause: asked after 30 hours, the unit skips the first 6 and
  // replays the last 24.
  state.watchedUntil = Math.max(state.watchedUntil, now - LONGEST_CATCH_UP)
  // Ends one step past now, so no minute is replayed. From 12:00, a question at 12:02:30 handles
  // 12:00, 12:01 and 12:02 and leaves 12:03; another at 12:02:50 does nothing.
  for (; state.watchedUntil <= now; state.watchedUntil += MINUTE) {
    watchTemperatures(unit, state.watchedUntil)
  }
  // A record with 5000 alarms keeps up to 5000 cleared ones, so that a large recorded log is not
  // cut at the first question.
  const kept = Math.max(CLEARED_ALARMS_KEPT, unit.record.alarms?.length ?? 0)
  // The list is in the order of adding, so the front holds the earliest added. Of 300 cleared
  // alarms with 250 kept, the first 50 go; with 250 or fewer the slice is empty.
  const forgotten = new Set(state.list.filter(({ clearedAt }) => clearedAt).slice(0, -kept))
  state.list = state.list.filter((alarm) => !forgotten.has(alarm))
  return state.list
}

function watchTemperatures(unit: Unit, time: number) {
  // Must use stateOf: alarmsOf calls this function from its loop and would recurse.
  const { tooWarm } = stateOf(unit)
  const cases = unit.devices.filter(({ role, record }) => role === 'case' && !record.offline)
  for (const device of cases) {
    const { value, highLimit, overLimit } = signalsAt(device, time)
    // While an entry exists no further alarm is raised, so a case that stays warm for an hour has
    // one alarm and not sixty.
    const standing = tooWarm.get(device)
    if (overLimit && !standing) {
      const record = {
        name: 'High temperature',
        device: device.record.name,
        setting: highLimit,
        value,
      }
      tooWarm.set(device, addAlarm(unit, stateOf(unit), record, time))
    } else if (!overLimit && standing) {
      // The alarm may have been cleared by hand already, and that time stands. The entry goes
      // either way, so the next excess raises a new alarm.
      standing.clearedAt ??= time
      tooWarm.delete(device)
    }
  }
}

function addAlarm(unit: Unit, store: AlarmStore, record: AlarmRecord, now: number) {
  const occurredAt = record.occurredAt?.getTime() ?? now
  // Recorded alarms get plausible later times that never pass the present: one that occurred 20
  // minutes ago was acknowledged after 9, but its clearing after 34 is cut to now.
  const later = (minutes: number) => Math.min(now, occurredAt + minutes * MINUTE)
  const alarm: Alarm = {
    ...record,
    ref: record.ref ?? store.highestRef + 1,
    device: record.device === undefined ? undefined : findDevice(unit.devices, record.device),
    occurredAt,
    acked: record.state === 'acked' ? { at: later(9), by: unit.users[0]?.user ?? '' } : undefined,
    clearedAt: record.state === 'cleared' ? later(34) : undefined,
  }
  store.list.push(alarm)
  // A record may bring a lower reference than an earlier one, which must not pull the counter
  // back.
  store.highestRef = Math.max(store.highestRef, alarm.ref)
  return alarm
}

function findAlarm(unit: Unit, ref: number) {
  // Searches after catching up, so a cleared alarm that has just been forgotten is refused like an
  // unknown one.
  const alarm = alarmsOf(unit).find((each) => each.ref === ref)
  if (!alarm) throw new Refusal(XmlErrorCode.ALARM_REF, 'Alarm reference not found')
  return alarm
}

function byState(list: Alarm[]) {
  // Clearing outranks acknowledgement: an alarm with both counts as cleared and not as acked.
  const standing = list.filter(({ clearedAt }) => !clearedAt)
  return {
    unseen: standing.filter(({ acked }) => !acked),
    acked: standing.filter(({ acked }) => acked),
    cleared: list.filter(({ clearedAt }) => clearedAt),
  }
}

/** A device's references are numbered: clients read their text as that of an element with attributes. */
function summary(lists: Record<string, Alarm[]>, isNumbered: boolean) {
  const references = (list: Alarm[]) =>
    newestFirst(list).map(({ ref }, index) =>
      element('ref', isNumbered ? { n: index + 1 } : {}, ref),
    )
  return reply(
    {},
    Object.entries(lists).map(([state, list]) => element(state, {}, references(list))),
  )
}

function newestFirst(list: Alarm[]) {
  // Newest means the highest reference, not the latest time. The copy matters, because forgetting
  // relies on the store keeping its order of adding.
  return list.toSorted((first, second) => second.ref - first.ref)
}

function alarmElement(unit: Unit, alarm: Alarm) {
  // The value is taken out because its element needs a units attribute, which the plain text
  // elements lack. Without a value the element is left out.
  const { current_value, ...fields } = describe(unit, alarm)
  const units = scaleOf(unit, quantityOf(alarm)).code ?? 0
  const { nodetype, node, mod, point } = alarm.device?.fields ?? {}
  return element(XmlTag.ALARM, {}, [
    ...textElements({ ...fields, nodetype, node, mod, point }),
    ...(current_value ? [element('current_value', { units }, current_value)] : []),
    element('routing', { name: 'Store buzzer', status: 'Sent' }),
    element('routing', { name: 'Service e-mail', status: 'Sent' }),
  ])
}

function describe(unit: Unit, alarm: Alarm) {
  const { device, acked, clearedAt, occurredAt } = alarm
  const date = (time?: number) => (time ? formatDate(unit, time) : '')
  const clock = (time?: number) => (time ? formatTime(unit, time) : '')
  // Tests for undefined, so that a reading of 0 is still written.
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

/**
 * Decides how setting and value are scaled and written; an alarm without a device falls back to a
 * plain factor.
 */
function quantityOf({ device }: Alarm) {
  return device?.model.quantity ?? 'factor'
}
