// The compressors of a suction group and the fans of a condenser, running as the capacity asks.
import type { Unit } from '../state'
import { element, type Fields, type XmlElement } from '../wire/xml'
import { CONDENSER_ROLES, type Device, SUCTION_ROLES } from './layOutDevices'
import { taggedText } from './readings'
import { signalsNow } from './signals'

const COMPRESSORS = [1, 2, 3]
const FANS = [1, 2, 3, 4]
/** The first compressor runs at a third, two thirds or all of its capacity. */
const UNLOADERS = [1, 2]

/**
 * Anything but a suction group or a condenser has no machines and gives an empty list.
 */
export function machineElements(unit: Unit, device: Device) {
  if (SUCTION_ROLES.includes(device.role)) return [compressors(unit, device)]
  return CONDENSER_ROLES.includes(device.role) ? condenserParts(unit, device) : []
}

function compressors(unit: Unit, group: Device) {
  const { offlineCompressor } = group.record
  // At capacity 50 this is 1.5 of three compressors, so 1 and 2 run. An offline one is skipped and
  // the next takes its place, so at 100 with one offline just two run.
  const needed = machinesNeeded(unit, group, COMPRESSORS)
  const running = COMPRESSORS.filter((number) => number !== offlineCompressor).slice(
    0,
    Math.ceil(needed),
  )
  // The others run at full load, and the first makes up the rest.
  const firstsShare = running.includes(1) ? needed - (running.length - 1) : 0
  // At capacity 50 compressor 1 has a share of 0.5. Times 3 that is 1.5, which is above 1 but not
  // above 2, so one of its two unloaders is on.
  const unloaders = UNLOADERS.map((number) =>
    element('unld', { state: Number(firstsShare * (UNLOADERS.length + 1) > number) }),
  )
  const summary = {
    cap: taggedText(unit, group, 'running_cap'),
    dsch: taggedText(unit, group, 'pc'),
    sctntemp: taggedText(unit, group, 'to'),
  }
  return element(
    'compressors',
    summary,
    COMPRESSORS.map((number) => {
      const own = number === 1 ? unloaders : []
      const fields = machine(group, `Compressor ${number}`, number, {
        isRunning: running.includes(number),
        isOffline: number === offlineCompressor,
      })
      return element('comp', { ...fields, unloaders: own.length }, own)
    }),
  )
}

function condenserParts(unit: Unit, condenser: Device): XmlElement[] {
  const { fanInAlarm, evaporative } = condenser.record
  // A fan in alarm is left out before the list is cut: at capacity 50 with fan 2 in alarm, fans 1
  // and 3 run.
  const running = FANS.filter((number) => number !== fanInAlarm).slice(
    0,
    Math.ceil(machinesNeeded(unit, condenser, FANS)),
  )
  const fans = FANS.map((number) => {
    const fields = machine(condenser, `Fan ${number}`, number, {
      isRunning: running.includes(number),
    })
    // The alarm has to be spread last, to replace the 0 and Off that machine() gave.
    return element('fan', {
      ...fields,
      ...(number === fanInAlarm && { alarm: 1, status: 'Alarm' }),
    })
  })
  if (!evaporative) return [element('fans', {}, fans)]

  // Relays go on after the four fans: the pump has 5 and the louvers 6 and 7. The status replaces
  // the On or Off of machine().
  const louver = (number: number, isOpen: boolean) =>
    element('louver', {
      ...machine(condenser, `Louver ${number}`, FANS.length + 1 + number, { isRunning: isOpen }),
      status: isOpen ? 'Open' : 'Closed',
    })
  return [
    element('fans', {}, fans),
    element('pump', machine(condenser, 'Spray pump', FANS.length + 1, { isRunning: true })),
    louver(1, true),
    louver(2, false),
  ]
}

/** With its fraction. */
function machinesNeeded(unit: Unit, device: Device, fitted: number[]) {
  const { capacity = 0 } = signalsNow(unit, device)
  return (capacity / 100) * fitted.length
}

function machine(
  { fields, record }: Device,
  name: string,
  relay: number,
  { isRunning, isOffline }: { isRunning: boolean; isOffline?: boolean },
): Fields {
  // A machine is offline by its own flag or together with its whole device, and then it shows as
  // off even if it is among those chosen to run.
  const online = !isOffline && !record.offline
  const runs = online && isRunning
  return {
    name,
    addr: `${fields.node?.padStart(2, '0')}-1.${relay}`,
    online: Number(online),
    state: Number(runs),
    alarm: 0,
    status: runs ? 'On' : 'Off',
  }
}
