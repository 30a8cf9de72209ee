import { XmlAction } from '@/unit/wire/vocabulary'
import { type Device, makeDevices, SUCTION_ROLES } from '../../plant/layOutDevices'
import { deviceIdOf } from '../../plant/models'
import type { RackRecord } from '../../records'
import { addToSupermarket } from '../../sites/shares'
import { later, type Unit } from '../../state'
import { reply, type Topic } from '../../wire/command'
import { element, type Fields } from '../../wire/xml'
import {
  controllersOf,
  hasAddress,
  knownDevices,
  networkOf,
  requireIdle,
  scanTypeOf,
  UNCONFIGURED,
} from './network'
import { durationsOf, limitsOf } from './records'

const CASE_TYPES = ['Multi-deck', 'Island', 'Serve-over', 'Cold room']
const Bus = { MODBUS: 3, GATEWAY: 4, RZ2_IP: 6 }
const Category = { CASE: 1, PACK: 2, HVAC: 8 }
const ScanStatus = { FINISHED: 255, VERIFYING_FROM: 1000 }

addToSupermarket(({ units: [refrigeration, building] }) => {
  refrigeration.undiscovered = [
    { role: 'rack', node: 100, ordernum: '990Q0121' },
    { role: 'case', node: 101 },
    { role: 'case', node: 102 },
    // Its switches are set to the address of Dairy 1.
    { role: 'case', node: 12, ordernum: '990Q0404' },
    { role: 'gateway', node: 110, ip: '192.168.1.30' },
  ]
  if (building) building.undiscovered = [{ role: 'hvac', node: 100 }]
})

export const scans: Topic = {
  [XmlAction.READ_REFRIG_SCAN]: (unit) =>
    reply({}, [
      element('devices', limitsOf(unit), scanned(unit, 'refrigeration')),
      element(
        'casetypes',
        {},
        CASE_TYPES.map((name) => element('type', { name })),
      ),
    ]),

  [XmlAction.READ_HVAC_SCAN]: (unit) =>
    reply({}, [element('devices', limitsOf(unit), scanned(unit, 'hvac'))]),

  [XmlAction.NETWORK_RESCAN]: (unit) => {
    const network = networkOf(unit)
    // Asked again meanwhile, it goes on with the scan that is running.
    if (network.scanningSince === undefined) {
      requireIdle(unit)
      const { scan, verify } = durationsOf(unit)
      network.scanningSince = unit.site.now()
      later(unit, scan + verify, () => endScan(unit))
    }
    return reply({ scanning: 1 })
  },

  [XmlAction.NETWORK_SCAN_STATUS]: (unit) =>
    reply({ scan_status: scanStatus(unit), max_nodes: limitsOf(unit).max_naddr }),
}

export function scanned(unit: Unit, kind: 'refrigeration' | 'hvac') {
  const { unconfigured, gateways } = networkOf(unit)
  const indexes = new Map(controllersOf(unit).map((device, place) => [device, place + 1]))
  const entry = (device: Device, place: Fields) =>
    element('d', { ...describe(unit, device), bpidx: indexes.get(device), ...place })
  const isHvac = kind === 'hvac'
  const found = unconfigured
    .filter(({ role }) => (role === 'hvac') === isHvac)
    .map((device) => {
      const nowhere = isHvac ? { ah: 0 } : { rk: 0, sg: 0, num_sg: 0 }
      return entry(device, { cfg: 0, ...nowhere, ...dimensions() })
    })
  if (isHvac) {
    const laidOut = unit.devices.filter(({ role }) => role === 'hvac')
    return [
      ...laidOut.map((device, place) => entry(device, { ah: place + 1, ...dimensions(place + 1) })),
      ...found,
    ]
  }
  return [
    ...placesInLayout(unit).map(([device, place]) => entry(device, place)),
    ...found,
    ...gateways.map(({ node, ip }) => {
      const gateway = { type: 'pi', name: UNCONFIGURED, mdl: 'GW-A', addr: node, ip }
      return element('d', { ...gateway, bus: Bus.GATEWAY, onln: 1, cfg: 0, rk: 0, sg: 0 })
    }),
  ]
}

function placesInLayout({ devices }: Unit) {
  const places: [Device, Fields][] = []
  const last = { rk: 0, sg: 0, case: 0, section: 0 }
  for (const device of devices) {
    const { role, record, rack } = device
    const num_sg = rack[0]?.record.suctionGroups?.length ?? 0
    if (role === 'rack' || role === 'pack') {
      last.rk += 1
      places.push([device, { rk: last.rk, sg: last.sg + 1, num_sg, ...dimensions() }])
      // A pack without groups uses up a number of theirs.
      if (num_sg === 0) last.sg += 1
    } else if (SUCTION_ROLES.includes(role)) {
      last.sg += 1
      last.case = 0
      places.push([device, { rk: last.rk, sg: last.sg, num_sg, ...dimensions(last.sg) }])
    } else if (role === 'case') {
      const isSection = record.isSection && last.case > 0
      last.section = isSection ? last.section + 1 : 1
      if (!isSection) last.case += 1
      places.push([
        device,
        { rk: last.rk, sg: last.sg, ...dimensions(last.sg, last.case, last.section) },
      ])
    }
  }
  return places
}

function dimensions(dim1 = 0, dim2 = 0, dim3 = 0) {
  return { dim1, dim2, dim3 }
}

function describe(unit: Unit, device: Device): Fields {
  const { role, record, rack } = device
  const type = scanTypeOf(device)
  // The groups of a generic pack are parts of its controller.
  const controller = type === 'gen_suction' ? (rack[0] ?? device) : device
  return {
    type,
    name: record.name,
    onln: controller.record.offline ? 0 : 1,
    cfg: 1,
    cat1: Category.PACK,
    cat2: record.threeSections ? 1 : 0,
    mx_naddr: limitsOf(unit).max_naddr,
    ...(hasAddress(scanTypeOf(controller)) && busFields(controller)),
    ...((role === 'rack' || role === 'pack') && { max_sg: type === 'gen_pack' ? 2 : 5 }),
    ...(role === 'case' && {
      cat1: Category.CASE,
      case_type: CASE_TYPES[0],
      subcool: Number(record.circuit === 'Subcooler'),
      is_monitor: Number(record.circuit === 'Monitoring'),
    }),
    ...(role === 'hvac' && { cat1: Category.HVAC, hvac_type: record.isRooftop ? 1 : 0 }),
  }
}

function busFields({ model, fields, record }: Device) {
  return {
    addr: fields.node,
    mdl: model.modelname,
    dev: model.ordernum,
    ver: model.modelname?.slice(-4),
    fil: `${deviceIdOf(model)}.edf`,
    bus: record.isRZ2 ? Bus.RZ2_IP : Bus.MODBUS,
  }
}

function scanStatus(unit: Unit) {
  const { scanningSince } = networkOf(unit)
  if (scanningSince === undefined) return ScanStatus.FINISHED
  const { scan, verify } = durationsOf(unit)
  const { max_naddr } = limitsOf(unit)
  const node = (share: number) => Math.min(max_naddr, Math.floor(share * max_naddr) + 1)
  const elapsed = unit.site.now() - scanningSince
  if (elapsed < scan) return node(elapsed / scan)
  return ScanStatus.VERIFYING_FROM + node((elapsed - scan) / verify)
}

function endScan(unit: Unit) {
  const network = networkOf(unit)
  network.scanningSince = undefined
  for (const found of unit.record.undiscovered ?? []) {
    if (found.role === 'gateway') {
      network.gateways.push(found)
      continue
    }
    const { role, node, ordernum } = found
    const record: RackRecord = { name: UNCONFIGURED, node, ordernum }
    if (role === 'rack') record.packType = 'gen_pack'
    const made = makeDevices([[role, record]], unit.record, unit.address, 0, knownDevices(unit))
    network.unconfigured.push(...made)
  }
  unit.record.undiscovered = []
}
