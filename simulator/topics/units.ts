/*
 * Answers what a unit says about itself and its neighbours, and restarts it on command. The unit
 * list joins device counts and identity as attributes with one element per unit of the site, once
 * for the network and once for the internet. Values are layered throughout: computed defaults come
 * first and the unit's record is spread over them, so a site can replace any of them. The
 * identity, metadata and network functions are exported for use elsewhere and change nothing.
 */
import { SwUpgradeCmd, XmlAction } from '@/unit/wire/vocabulary'
import { displayOf } from '../display'
import { LOOPBACK } from '../http/listen'
import { REFRIGERATION_ROLES } from '../plant/layOutDevices'
import type { DeviceRole } from '../plant/models'
import { isAway, type Unit } from '../state'
import { orderRestart } from '../updates/restarts'
import { versionsOf } from '../updates/versions'
import { reply, type Topic, withSystemAccess } from '../wire/command'
import { element } from '../wire/xml'

/**
 * One handler serves both restart commands, so they share the demand for system access.
 */
const restartUnit = withSystemAccess((unit) => {
  orderRestart(unit)
  return reply({ return_code: 0 })
})

export const units: Topic = {
  [XmlAction.READ_UNITS]: (unit) =>
    reply({ ...deviceCounts(unit), ...identityOf(unit) }, [
      ...listUnits(unit, 'unit', 'network'),
      ...listUnits(unit, 'unit_internet', 'internet'),
    ]),
  [XmlAction.READ_POLLING_SUSPENSION]: ({ record }) =>
    reply({ enabled: record.pollingSuspended ? 1 : 0 }),
  [XmlAction.FORCE_RESET]: restartUnit,
  [SwUpgradeCmd.RESTART_APP]: restartUnit,
}

/**
 * The setting listsItself has three effects on the asking unit's own entry: false removes it,
 * undefined leaves it like the others, and an object lays its fields over the entry. The other
 * units are unaffected.
 */
function listUnits(unit: Unit, tag: string, overrides: 'network' | 'internet') {
  const { listsItself } = unit.record
  return unit.site.units
    .filter((each) => each !== unit || listsItself !== false)
    .map((each) => {
      const own = each === unit && listsItself
      return element(tag, networkOf(each, { ...each.record[overrides], ...(own || undefined) }))
    })
}

export function identityOf(unit: Unit) {
  const { record, site, address } = unit
  // Order decides here: the display settings replace earlier fields of the same name, and the
  // record's own fields replace both.
  return {
    unit_addr: address,
    unit_name: record.name,
    store_name: site.record.storeName ?? 'Demo store',
    street: '14 Harbour Road',
    city: 'Northfield',
    software: versionsOf(unit).software,
    sys_model_name: isOlderUnit(unit) ? 'RZ-HM60' : 'RZ-HM60A',
    macAddr: macAddressOf(address),
    domain_name: '',
    domain: '',
    external_internet: 0,
    total: site.units.length,
    ...displayOf(unit),
    ...record.fields,
  }
}

export function macAddressOf(address: number) {
  // The last byte is the address plus one in hexadecimal, so address 0 ends in 01 and address 9 in
  // 0A. It keeps two digits up to address 254.
  return `00:00:5E:00:53:${(address + 1).toString(16).padStart(2, '0').toUpperCase()}`
}

/** G03 or G08. */
export function isOlderUnit({ record: { software } }: Unit) {
  // Compares text, not numbers: 'G08.1' sorts before 'G09', while 'G09.000.150' is longer and
  // sorts after it. A record without software counts as newer.
  return software !== undefined && software < 'G09'
}

export function metadataOf(unit: Unit) {
  const { security, asksForSecurityLevel } = unit.record
  if (!security) return undefined
  return {
    mode: { security, SecurityPopUpShown: asksForSecurityLevel ? 'True' : 'False' },
    build_number: '12',
    Installation_version: versionsOf(unit).package,
  }
}

export function networkOf(unit: Unit, overrides?: Record<string, string>) {
  // The overrides come last and can replace any field, even the address or the online state.
  return {
    addr: unit.address,
    name: unit.record.name,
    ip: LOOPBACK,
    ip1: 0,
    ip2: 0,
    port: unit.port,
    online: isAway(unit) ? 0 : 1,
    ...overrides,
  }
}

/**
 * Reported as 0 for every unit, so the attributes are present in the answer all the same.
 */
const UNUSED_COUNTERS = 'rail ovrs ecfans scheds wqts calcs monitoring'.split(' ')

function deviceCounts({ devices }: Unit) {
  const count = (...roles: DeviceRole[]) =>
    devices.filter(({ role }) => roles.includes(role)).length
  // These four counts go out twice, under their short names and again with misc in front.
  const [oi, ro, si, vo] = [
    count('input'),
    count('relay'),
    count('sensor'),
    count('variableOutput'),
  ]
  return {
    refrig: count(...REFRIGERATION_ROLES),
    hvac: count('hvac'),
    lights: count('zone', 'light'),
    meters: count('meter'),
    leaks: count('leakDetector'),
    drives: count('drive'),
    ...{ oi, ro, si, vo, miscoi: oi, miscro: ro, miscsi: si, miscvo: vo },
    ...Object.fromEntries(UNUSED_COUNTERS.map((name) => [name, 0])),
  }
}
