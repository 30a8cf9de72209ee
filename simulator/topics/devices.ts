/*
 * Answers the commands that list a unit's devices, describe one of them or offer the models to
 * choose from. Most entries are handlers built by small factories from roles, which filter the
 * unit's devices and turn each into an element. Such an element joins the fixed address fields
 * with readings worked out at the moment of asking. The set of devices in alarm is fetched once
 * for an answer and handed down to each device.
 */
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction, XmlTag } from '@/unit/wire/vocabulary'
import { addressedDevice } from '../plant/addressedDevice'
import {
  CONDENSER_ROLES,
  type Device,
  MEMBER_ROLES,
  REFRIGERATION_ROLES,
  refrigerantOf,
} from '../plant/layOutDevices'
import { machineElements } from '../plant/machines'
import { entryText, MODEL_LISTS } from '../plant/modelLists'
import { type DeviceRole, MODELS, type Model } from '../plant/models'
import { formatValue, type Quantity } from '../plant/quantities'
import { mainValueText, readingText, taggedText } from '../plant/readings'
import { signalsNow } from '../plant/signals'
import type { Unit } from '../state'
import { type Handler, Refusal, reply, required, type Topic } from '../wire/command'
import { element, type Fields, textElements } from '../wire/xml'
import { devicesInAlarm } from './alarms'
import { scheduleElements, scheduleFields } from './schedules'

/**
 * The order here has no effect on an answer, which follows the unit's own list of devices.
 */
const MISC_ROLES: DeviceRole[] = [
  'relay',
  'input',
  'sensor',
  'variableOutput',
  'leakDetector',
  'drive',
]

const POINT_ADDRESS = ['nodetype', 'node', 'mod', 'point']

export const devices: Topic = {
  [XmlAction.READ_DEVICES]: list(...REFRIGERATION_ROLES),
  [XmlAction.READ_LIGHTING]: list('zone', 'light'),
  // Index 1 selects the meters; any other value, or none, gives the miscellaneous points.
  [XmlAction.READ_MISC]: (unit, { attributes }) =>
    reply({}, deviceElements(unit, attributes.index === '1' ? ['meter'] : MISC_ROLES)),
  [XmlAction.READ_HVAC]: (unit) => {
    // The outdoor temperature is taken from the first air-conditioning device; without one,
    // ambient stays undefined.
    const [first] = withRoles(unit, ['hvac'])
    const ambient = first && shown(unit, 'temperature', signalsNow(unit, first).outdoor)
    return reply({}, [...textElements({ ambient }), ...deviceElements(unit, ['hvac'])])
  },
  [XmlAction.READ_POINTS_OI]: list('input'),
  [XmlAction.READ_POINTS_RO]: list('relay'),
  [XmlAction.READ_POINTS_SI]: list('sensor'),
  [XmlAction.READ_POINTS_VO]: list('variableOutput'),
  [XmlAction.READ_OTHERS]: list(),

  [XmlAction.READ_METERS]: points(XmlTag.METER, 'meter'),
  [XmlAction.READ_INPUTS]: points(XmlTag.INPUT, 'input'),
  [XmlAction.READ_RELAYS]: points(XmlTag.RELAY, 'relay'),
  [XmlAction.READ_SENSORS]: points(XmlTag.SENSOR, 'sensor'),
  [XmlAction.READ_VAR_OUTS]: points(XmlTag.VAR_OUTPUT, 'variableOutput'),

  [XmlAction.READ_DEVICE_TYPE_EVAP]: choices(MODEL_LISTS.case),
  [XmlAction.READ_DEVICE_TYPE_RACK]: choices(MODEL_LISTS.rack),
  [XmlAction.READ_DEVICE_TYPE_HVAC]: choices(MODEL_LISTS.hvac),
  [XmlAction.READ_DEVICE_TYPE_METER]: modelChoices(MODELS.meter),
  [XmlAction.READ_DEVICE_TYPE_DRIVE]: modelChoices(MODELS.drive),
  [XmlAction.READ_DEVICE_TYPE_ECFAN]: modelChoices(),
  [XmlAction.READ_DEVICE_TYPE_LIGHT]: modelChoices(),
  [XmlAction.READ_DEVICE_TYPE_LEAK]: modelChoices(MODELS.leakDetector),
  [XmlAction.READ_DEVICE_TYPE_CSMD]: modelChoices(),

  [XmlAction.READ_DEVICE]: (unit, command) => {
    // All four parts are required before the search starts, and they are compared as text, so 01
    // does not match 1.
    const address = Object.fromEntries(POINT_ADDRESS.map((name) => [name, required(command, name)]))
    const device = unit.devices.find(({ fields }) =>
      POINT_ADDRESS.every((name) => fields[name] === address[name]),
    )
    if (!device) throw new Refusal(XmlErrorCode.ADDRESS_NOT_FOUND, 'Address not found')
    // The device's own attributes move up to the reply itself, and the address is repeated as
    // child elements ahead of the details.
    const { attributes, children } = deviceElement(unit, device, devicesInAlarm(unit))
    return reply(attributes, [...textElements(address), ...children])
  },

  [XmlAction.READ_CS_DEVICE_VALUE]: (unit, command) => {
    const device = addressedDevice(unit, command)
    const fields = currentFields(unit, device, devicesInAlarm(unit))
    const sctntemp = shown(unit, 'temperature', signalsNow(unit, device).evaporation)
    const summary = element('compressors', { refrigerant: refrigerantOf(device), sctntemp })
    // A device outside a rack has no suction to report, so the element is left out for it.
    const compressors = device.rack.length > 0 ? [summary] : []
    // For a case the main value is repeated under a second name.
    const cpt = device.role === 'case' ? fields.value : undefined
    return reply({}, [element('devicevalue', { ...fields, cpt }, compressors)])
  },
}

function list(...roles: DeviceRole[]): Handler {
  return (unit) => reply({}, deviceElements(unit, roles))
}

function points(tag: XmlTag, role: DeviceRole): Handler {
  return (unit) =>
    reply(
      {},
      withRoles(unit, [role]).map(({ record, fields }, index) => {
        const { host, addr, node, mod, point, device_id } = fields
        // Meters are numbered by their place in the list, from 1; the other points get no id.
        const id = role === 'meter' ? index + 1 : undefined
        return element(tag, { host, addr, node, mod, point, name: record.name, id, device_id })
      }),
    )
}

function modelChoices(...models: Model[]) {
  // The extra entry takes number 0, so the models start at 1. A type without models still offers
  // this one choice.
  return choices(['Not selected', ...models])
}

function choices(entries: (string | Model)[]): Handler {
  // The number of an option is its place in the list, so reordering a model list changes what a
  // client's number means. The options are built once, since they do not depend on the unit.
  const options = entries.map((entry, datavalue) => element('ld', { datavalue }, entryText(entry)))
  return () => reply({}, [element('dt', {}, options)])
}

function withRoles(unit: Unit, roles: DeviceRole[]) {
  return unit.devices.filter(({ role }) => roles.includes(role))
}

function deviceElements(unit: Unit, roles: DeviceRole[]) {
  // Asked once and shared by the devices below, because on a live site each call goes through the
  // alarm catch-up.
  const inAlarm = devicesInAlarm(unit)
  return withRoles(unit, roles).map((device) => deviceElement(unit, device, inAlarm))
}

function deviceElement(unit: Unit, device: Device, inAlarm: Set<Device>) {
  // Later spreads win: a current reading replaces a fixed field of the same name, and that one
  // replaces a schedule field.
  return element(
    'device',
    {
      ...scheduleFields(unit, device),
      ...device.fields,
      ...currentFields(unit, device, inAlarm),
    },
    [...details(unit, device), ...machineElements(unit, device), ...scheduleElements(device)],
  )
}

function currentFields(unit: Unit, device: Device, inAlarm: Set<Device>): Fields {
  const { record, model, role } = device
  const signals = signalsNow(unit, device)
  const setpoint = shown(unit, model.quantity, signals.setpoint)
  // The part that an offline device reports too. Without a setpoint, ctrl_val is an empty text
  // while setpoint is undefined.
  const always = {
    name: record.name,
    alarm: Number(inAlarm.has(device)),
    value: mainValueText(unit, device),
    ctrl_val: setpoint ?? '',
    setpoint,
    ambient: CONDENSER_ROLES.includes(role) ? taggedText(unit, device, 'sc3') : undefined,
  }
  if (record.offline) {
    // The record's own fields come last here and below, so a site can override any of these
    // values, even online and status.
    return { ...always, online: 0, status: 'Offline', defrost: 0, ...record.fields }
  }
  // The state of the signals picks the status text from the model, and a device without a defrost
  // signal reports 0.
  return {
    ...always,
    online: 1,
    status: model.states[signals.state],
    defrost: signals.defrost ?? 0,
    ...(role === 'hvac' && {
      rh: shown(unit, 'percent', signals.humidity),
      supplyt: shown(unit, 'temperature', signals.supplyAir),
      returnt: shown(unit, 'temperature', signals.returnAir),
      fanstatus: shown(unit, 'onOff', signals.fan),
    }),
    ...record.fields,
  }
}

/** The plant's own devices bring their tagged values along. */
function details(unit: Unit, device: Device) {
  // A listed tag takes precedence: the device then gives one detail, its main value under that
  // tag, whatever its role.
  const { listedTag } = device.record
  if (listedTag) {
    const detail = element('devicedetail', { tag: listedTag, value: mainValueText(unit, device) })
    return [element('devicedetails', {}, [detail])]
  }
  // Other roles have no details at all, rather than an empty element.
  if (!MEMBER_ROLES.includes(device.role)) return []
  const entries = device.model.parameters.map((parameter) => {
    const { tag, name } = parameter
    return element('devicedetail', { tag, name, value: readingText(unit, device, parameter) })
  })
  return [element('devicedetails', {}, entries)]
}

function shown(unit: Unit, quantity: Quantity, value?: number) {
  // Tests for undefined, so that a signal of 0 is still written, such as a temperature of 0 or a
  // fan that is off.
  return value === undefined ? undefined : formatValue(unit, quantity, value)
}
