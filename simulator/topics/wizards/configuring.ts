/*
 * Takes a sent list of device groups and turns it into a unit's new layout, as a job that runs on
 * the site's clock. A request is checked and read first, then answered at once, while a timer
 * later adopts the layout or, for a run set to fail, drops it. The network's isConfiguring flag
 * marks the job as running, and status requests work out progress from that flag and the
 * remembered job without moving the job on.
 */
import { XmlAction } from '@/unit/wire/vocabulary'
import { layOutDevices } from '../../plant/layOutDevices'
import { later, perUnit, type Unit } from '../../state'
import {
  type Command,
  type Handler,
  reply,
  required,
  type Topic,
  withSystemAccess,
} from '../../wire/command'
import { childrenNamed, textElements, type XmlElement } from '../../wire/xml'
import { devicesInAlarm } from '../alarms'
import { refuse } from '../menus/kinds'
import {
  hasAddress,
  knownDevices,
  networkOf,
  requireIdle,
  scanTypeOf,
  UNCONFIGURED,
} from './network'
import { durationsOf, type WizardsRecord } from './records'
import { type Layout, readHvacLayout, readRefrigerationLayout } from './sentLayout'

/**
 * A percentage used twice: a failing run stops after this share of its duration, and its status
 * then stays at this progress.
 */
const FAILS_AT = 40

interface Job {
  startedAt: number
  duration: number
  failure: WizardsRecord['configurationFails']
}

/**
 * The job is kept after it ends, so that a later status request can still tell success from
 * failure.
 */
const lastOf = perUnit((): { job?: Job } => ({}))

export const configuring: Topic = {
  [XmlAction.CONFIGURE_DEVICE]: configure((unit, command) => {
    // The groups are nested under a parent of the same name, so a suction element holds suction
    // elements.
    const group = (name: string) =>
      childrenNamed(command, name).flatMap((parent) => childrenNamed(parent, name))
    const [suction, circuits] = [group('suction'), group('circuit')]
    requireTotal(command, [...suction, ...circuits])
    return readRefrigerationLayout(unit, suction, circuits)
  }),

  [XmlAction.CONFIGURE_HVAC_DEVICES]: configure((unit, command) => {
    const sent = childrenNamed(command, 'hvac')
    requireTotal(command, sent)
    return readHvacLayout(unit, sent)
  }),

  [XmlAction.READ_CONFIGURE_STATUS]: (unit, { action }) =>
    reply({ action }, textElements({ error: 0, error2: 0, error_msg: '', ...statusOf(unit) })),
}

function configure(read: (unit: Unit, command: Command) => Layout): Handler {
  return withSystemAccess((unit, command) => {
    requireIdle(unit)
    // This comes before the flag and the timer, so a refused request leaves no job behind.
    const layout = read(unit, command)
    const failure = unit.record.configurationFails
    const duration = durationsOf(unit).configure
    const network = networkOf(unit)
    network.isConfiguring = true
    lastOf(unit).job = { startedAt: unit.site.now(), duration, failure }
    later(unit, failure ? (duration * FAILS_AT) / 100 : duration, () => {
      network.isConfiguring = false
      if (!failure) adopt(unit, layout)
    })
    return reply({ received: 1 })
  })
}

function requireTotal(command: Command, sent: XmlElement[]) {
  // Compared as text, so for two groups "2" passes and "02" is refused.
  if (required(command, 'total') !== String(sent.length)) refuse()
}

function statusOf(unit: Unit) {
  const { job } = lastOf(unit)
  if (!job) return { progress: 0 }
  if (!networkOf(unit).isConfiguring)
    return { progress: job.failure ? FAILS_AT : 100, ...job.failure }
  const share = (unit.site.now() - job.startedAt) / job.duration
  // Capped at 99, since 100 is reported once the timer has cleared the flag.
  return { progress: Math.min(99, Math.floor(share * 100)) }
}

/** Of the devices that were added by hand: nothing stands at their address. */
const imagined = new WeakSet<object>()

function adopt(unit: Unit, { changes, lists, added }: Layout) {
  // The site's alarms find their device by its first name, when they are first asked for.
  devicesInAlarm(unit)
  // Taken before the records change, because both the new layout and the search for devices left
  // out start from it.
  const former = knownDevices(unit)
  for (const [record, change] of changes) Object.assign(record, change)
  for (const record of added) imagined.add(record)
  Object.assign(unit.record, lists)
  unit.devices = layOutDevices(unit.record, unit.address, unit.site.record.seed ?? 1, former)

  // Devices are compared as objects, not by name, since names may just have changed.
  const laidOut = new Set(unit.devices)
  const leftOut = former.filter(
    (device) =>
      !laidOut.has(device) && hasAddress(scanTypeOf(device)) && !imagined.has(device.record),
  )
  for (const { record } of leftOut) record.name = UNCONFIGURED
  networkOf(unit).unconfigured = leftOut
}
