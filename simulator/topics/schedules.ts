// What a unit has planned: store hours, holidays, and the schedules of cases, zones and HVAC units.
import { UnitTimeFormat } from '@/unit/site/preferences'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction } from '@/unit/wire/vocabulary'
import { displayOf } from '../display'
import type { Device } from '../plant/layOutDevices'
import { DEFROST_MINUTES, EVERY_DAY, minuteOf } from '../plant/schedules'
import type { Period, ScheduleRecord } from '../records'
import type { Unit } from '../state'
import { type Command, Refusal, reply, required, type Topic } from '../wire/command'
import { element, type Fields, textElements } from '../wire/xml'
import './storeSchedules'

/**
 * The order matters: a day's id is its place plus one, from Monday as 1 to Sunday as 7.
 */
const DAY_NAMES = 'Monday Tuesday Wednesday Thursday Friday Saturday Sunday'.split(' ')
const USUAL_HOURS = { open: '06:00', close: '22:00' }
/**
 * READ_HVACS gives out these fields and READ_HVAC_UNIT demands them back unchanged, so both use
 * this one list.
 */
const HVAC_ADDRESS = ['nodetype', 'addr', 'bpidx', 'node', 'mod', 'point']
const ELECTRIC_DEFROST = 4

/**
 * For each usage, the type number told in the schedule list and the attribute under which a case
 * names its schedule. The keys must cover every usage, which the Record type enforces.
 */
const USAGES: Record<ScheduleRecord['usage'], { schedType: number; idField: string }> = {
  'Case Lights': { schedType: 1, idField: 'case_light_sch_id' },
  'Night Setback': { schedType: 2, idField: 'night_setback_sch_id' },
  Shutdown: { schedType: 3, idField: 'shutdown_sch_id' },
  Defrost: { schedType: 4, idField: 'defrost_sch_id' },
}

export const schedules: Topic = {
  [XmlAction.READ_STORE_SCHEDULE]: (unit, command) => {
    const time = (clock: string) => storeTime(clock, isTwelveHour(unit, command))
    const days = DAY_NAMES.map((value, place) => {
      // The usual hours fill in day by day, so a record may set Monday alone and leave the other
      // six at 06:00 to 22:00.
      const { open, close } = unit.record.storeHours?.[value] ?? USUAL_HOURS
      const times = [element('open', time(open)), element('close', time(close))]
      return element('day', { id: place + 1, value }, times)
    })
    return reply({}, [element('days', {}, days)])
  },

  [XmlAction.READ_HOLIDAYS]: (unit, command) => {
    const text = clockWriter(unit, command)
    // A holiday without an end lasts one day, so its start is repeated as the end.
    const holidays = (unit.record.holidays ?? []).map(({ name, open, close, start, end }, place) =>
      element('holiday', {
        id: place + 1,
        open: text(open),
        close: text(close),
        start,
        end: end ?? start,
        desc: name,
      }),
    )
    // With no holidays the answer still holds one holiday element, which carries only a count of
    // 0.
    return reply({}, holidays.length > 0 ? holidays : [element('holiday', { holiday_count: 0 })])
  },

  [XmlAction.READ_SCHEDULE]: (unit, command) => {
    const text = clockWriter(unit, command)
    // The id is the place in the unit's list plus one. `scheduleFields` works out the same number
    // for the cases, so both must count over the same list in the same order.
    const entries = (unit.record.schedules ?? []).map(({ name, usage, periods }, place) => {
      const details = periods.map(completed).map(({ type, on, off, days, holidays }) =>
        element('sch_detail', {
          type,
          on_time: text(on),
          off_time: text(off),
          weekdays: days,
          holidays,
        }),
      )
      const head = { id: place + 1, schedType: USAGES[usage].schedType, usage }
      return element('device', { name }, [
        element('schedules', head, [element('schedules', {}, details)]),
      ])
    })
    return reply({}, entries)
  },

  [XmlAction.READ_LIGHTING_SCHEDULE]: (unit, command) => {
    const text = clockWriter(unit, command)
    // No periods can mean a zone without any, or the first zone asked for before one exists. Both
    // end in the single element with a count of 0.
    const entries = (zonePeriods(unit, command) ?? [])
      .map(completed)
      .map(({ on, off, ...period }) =>
        element('schedule', { ...period, on: text(on), off: text(off) }),
      )
    const list = entries.length > 0 ? entries : [element('schedule', { count: 0 })]
    return reply({}, [element('zone', {}, [element('schedules', {}, list)])])
  },

  [XmlAction.READ_HVACS]: (unit) => {
    const entries = withRole(unit, 'hvac').map(({ record, fields }) =>
      element('hvac', {
        name: record.name,
        device_id: fields.device_id ?? '',
        ahindex: fields.arg1,
        ...Object.fromEntries(HVAC_ADDRESS.map((name) => [name, fields[name]])),
      }),
    )
    return reply({}, [element('hvacs', {}, entries)])
  },

  [XmlAction.READ_HVAC_UNIT]: (unit, command) => {
    // A missing ahindex is refused first, then one that no HVAC unit has, and only then is the
    // address compared.
    const { record, fields } = numbered(unit, 'hvac', required(command, 'ahindex'))
    // Every address field must equal what the unit holds, so a request with the right ahindex
    // alone is refused if the device has an address. A field that is absent on both sides counts
    // as equal.
    if (HVAC_ADDRESS.some((name) => command.attributes[name] !== fields[name])) {
      throw new Refusal(XmlErrorCode.ADDRESS_NOT_FOUND, 'Address not found')
    }
    const text = clockWriter(unit, command)
    // A stage without setbacks keeps its element, with an empty nightsetback inside.
    const stage = (name: string, periods: Period[] = []) => {
      const entries = periods
        .map(completed)
        .map(({ on, off, ...period }) =>
          element('schedule', { ...period, start: text(on), stop: text(off) }),
        )
      return element(name, {}, [element('nightsetback', {}, entries)])
    }
    return reply({}, [
      stage('cooling_stages', record.setbacks?.cooling),
      stage('heat_reclaims', record.setbacks?.heatReclaim),
      stage('aux_heats', record.setbacks?.auxiliaryHeat),
      element('dehumid_type', { type: dehumidificationOf(record) }),
    ])
  },

  // Of the whole tree of settings, only this branch is simulated.
  [XmlAction.READ_BRANCH]: (unit, { attributes }) => {
    // SYS.AHS.AH[2].DEH yields '2'. Any other text, or no tag at all, yields an empty list and so
    // an undefined ahindex, which is refused below.
    const [, ahindex] = /^SYS\.AHS\.AH\[(\d+)]\.DEH$/.exec(attributes.tag_id ?? '') ?? []
    if (!ahindex) throw new Refusal(XmlErrorCode.TAG_ID_NOT_DEFINED, 'Tag id not defined')
    const { record } = numbered(unit, 'hvac', ahindex)
    const entries = (record.setbacks?.dehumidification ?? [])
      .map(completed)
      .map(({ type, on, off, days, holidays }) => {
        // Start and stop are plain numbers in this branch, so 20:00 to 03:30 is told as 2000 and
        // 330, whatever clock the unit shows.
        const fields = { days, holidays, start: hhmm(on), stop: hhmm(off), type_display: type }
        return element('schedule', {}, textElements(fields))
      })
    return reply({}, [
      element('dehumidify', {}, [
        ...textElements({ type_display: dehumidificationOf(record) }),
        element('nightsetback', {}, [element('schedules', {}, [element('list', {}, entries)])]),
      ]),
    ])
  },
}

/** What a device's record in a list says of its schedules. */
export function scheduleFields(unit: Unit, device: Device): Fields {
  const { role, record, fields } = device
  if (role === 'zone') return { index: fields.arg1 }
  if (role !== 'case') return {}
  // Gives each usage the id of the case's schedule, or 0 if it has none. indexOf compares by
  // identity, so the device must hold the very objects of the unit's list: a copy would come out
  // as -1 + 1 = 0 and look like no schedule.
  const ids = Object.entries(USAGES).map(([usage, { idField }]) => {
    const schedule = device.schedules.find((each) => each.usage === usage)
    return [idField, schedule ? (unit.record.schedules ?? []).indexOf(schedule) + 1 : 0]
  })
  // The defrost fields are added only for a case with its own defrosts; spreading undefined adds
  // nothing.
  return {
    ...Object.fromEntries(ids),
    ...(record.ownDefrosts && {
      interval: DEFROST_MINUTES,
      defrost_type: ELECTRIC_DEFROST,
      shutdown_sched_cnt: 0,
    }),
  }
}

/** A case on the unit's own I/O carries its defrosts with it: every day, and on holidays 1 to 3. */
export function scheduleElements({ record: { ownDefrosts } }: Device) {
  if (!ownDefrosts) return []
  // The days are bit masks: seven bits set, 127, for every day of the week, and three bits, 7, for
  // the three holidays.
  const head = {
    num_scheds: ownDefrosts.length,
    defr_days: 0b111_1111,
    defr_hdays: 0b111,
    interval: DEFROST_MINUTES,
    defrost_type: ELECTRIC_DEFROST,
  }
  const starts = ownDefrosts.map((start) => element('start', {}, hhmm(start)))
  return [element('schedules', head, starts)]
}

/**
 * Fills in what a period may leave out, and is passed straight to map, so the place in the list
 * becomes an index from 1. One relative end is enough to make the whole period Relative: +00:30 to
 * 06:00 would be one.
 */
function completed({ on, off, days = EVERY_DAY, holidays = '1' }: Period, place: number) {
  const type = isRelative(on) || isRelative(off) ? 'Relative' : 'Standard'
  return { index: place + 1, type, holidays, days, on, off }
}

function withRole({ devices }: Unit, role: Device['role']) {
  return devices.filter((device) => device.role === role)
}

/**
 * The index is compared as text with the device's arg1, so '01' does not find device '1'. The
 * search stays within one role, which lets a zone and an HVAC unit have the same number.
 */
function numbered(unit: Unit, role: Device['role'], index: string) {
  const device = withRole(unit, role).find(({ fields }) => fields.arg1 === index)
  if (!device) throw new Refusal(XmlErrorCode.INVALID_INDEX, 'Invalid index')
  return device
}

/** The first zone can be asked for before any is set up. */
function zonePeriods(unit: Unit, command: Command) {
  const index = required(command, 'index', XmlErrorCode.MISSING_INDEX)
  // Only index 1 on a unit without zones gets this leniency. Index 2 there, or an unknown index on
  // a unit with zones, goes on to `numbered` and is refused.
  if (index === '1' && withRole(unit, 'zone').length === 0) return undefined
  return numbered(unit, 'zone', index).record.periods
}

/**
 * Having a list of dehumidification periods is what counts, even an empty one; only its absence
 * gives None.
 */
function dehumidificationOf({ setbacks }: Device['record']) {
  return setbacks?.dehumidification ? 'Cooling' : 'None'
}

/**
 * The request's time_format comes before the unit's setting, and a value that is neither of the
 * two known formats refuses the whole command.
 */
function isTwelveHour(unit: Unit, { attributes }: Command) {
  const format = attributes.time_format ?? displayOf(unit).timeformat
  if (format === UnitTimeFormat.meridiem) return true
  if (format === UnitTimeFormat.iso) return false
  throw new Refusal(XmlErrorCode.COMMAND_ATTR, 'Invalid attribute time_format')
}

/**
 * Settles the format once, when the writer is made, so a bad time_format is refused before any
 * clock is written and even if there is none to write. Relative times such as -00:30 pass
 * unchanged because they have no half of the day.
 */
function clockWriter(unit: Unit, command: Command) {
  const twelveHour = isTwelveHour(unit, command)
  return (clock: string) => {
    if (!twelveHour || isRelative(clock)) return clock
    // Parsing stops at the colon, so '08:15' gives 8.
    const hour = Number.parseInt(clock, 10)
    // The remainder 0 becomes 12: 00:30 turns into 12:30 AM, 12:00 into 12:00 PM and 22:00 into
    // 10:00 PM.
    return `${twoDigits(hour % 12 || 12)}${clock.slice(2)} ${hour < 12 ? 'AM' : 'PM'}`
  }
}

/** Here alone, midnight is 00:00 AM and noon is 12:00 AM. */
function storeTime(clock: string, twelveHour: boolean): Fields {
  // Hours up to 12 keep their text, and PM starts only after minute 720. So 12:00 is 12 00 AM,
  // 12:30 is 12 30 PM, and 21:05 becomes 09 05 PM.
  const [hour, minute] = clock.split(':')
  if (!twelveHour) return { hour, minute }
  return {
    hour: Number(hour) > 12 ? twoDigits(Number(hour) - 12) : hour,
    minute,
    units: minuteOf(clock) > 12 * 60 ? 'PM' : 'AM',
  }
}

function isRelative(clock: string) {
  return /^[+-]/.test(clock)
}

/** A number, so without leading zeros: 630. */
function hhmm(clock: string) {
  return Number(clock.replace(':', ''))
}

function twoDigits(value: number) {
  return String(value).padStart(2, '0')
}
