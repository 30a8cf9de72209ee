/*
 * Answers reads of the current value of inputs, relays, sensors, variable outputs and meters. The
 * children of a command each ask for one point, and those that match a device of the right role
 * are answered in the order asked. Meters are found by their place and the others by their
 * address, but both kinds get their number from `bareValue`.
 */
import { XmlAction, XmlTag } from '@/unit/wire/vocabulary'
import type { Device } from '../plant/layOutDevices'
import type { DeviceRole } from '../plant/models'
import { displayNumber } from '../plant/quantities'
import { mainValueText } from '../plant/readings'
import { signalsNow } from '../plant/signals'
import type { Unit } from '../state'
import { type Handler, reply, type Topic } from '../wire/command'
import { childrenNamed, element } from '../wire/xml'

/** A child that names no point is passed over. */
export const pointValues: Topic = {
  [XmlAction.READ_INPUT]: valuesOf(XmlTag.INPUT, 'input'),
  [XmlAction.READ_RELAY]: valuesOf(XmlTag.RELAY, 'relay'),
  [XmlAction.READ_SENSOR]: valuesOf(XmlTag.SENSOR, 'sensor'),
  [XmlAction.READ_VAR_OUT]: valuesOf(XmlTag.VAR_OUTPUT, 'variableOutput'),

  [XmlAction.READ_METER]: (unit, command) => {
    const meters = unit.devices.filter(({ role }) => role === 'meter')
    const answers = childrenNamed(command, XmlTag.METER).flatMap(({ attributes: { id } }) => {
      // Ids count from 1 among the meters alone, so id 2 is `meters[1]`. A missing or non-numeric
      // id gives NaN and finds no meter.
      const meter = meters[Number(id) - 1]
      if (!meter) return []
      const { fields, record } = meter
      const kw = bareValue(unit, meter)
      return element(XmlTag.METER, { id, node: fields.node, name: record.name, kw })
    })
    return reply({}, answers)
  },
}

function valuesOf(tag: XmlTag, role: DeviceRole): Handler {
  return (unit, command) => {
    const points = unit.devices.filter((device) => device.role === role)
    const answers = childrenNamed(command, tag).flatMap(({ attributes: { node, mod, point } }) => {
      // All three parts of the address must match, and as text: a node asked for as '01' would not
      // find '1'.
      const device = points.find(
        ({ fields }) => fields.node === node && fields.mod === mod && fields.point === point,
      )
      if (!device) return []
      const fields = { node, mod, point, name: device.record.name, parval: bareValue(unit, device) }
      return element(tag, fields, mainValueText(unit, device))
    })
    return reply({}, answers)
  }
}

function bareValue(unit: Unit, device: Device) {
  // An offline device has no number, whereas an online one without a signal value counts as 0.
  if (device.record.offline) return undefined
  return displayNumber(unit, device.model.quantity, signalsNow(unit, device).value ?? 0)
}
