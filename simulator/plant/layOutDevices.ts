/*
 * Turns a unit's configuration records into a flat list of linked devices. layOutDevices first
 * builds an ordered list of role, record and links; makeDevices then gives an entry its model,
 * address, seed and wire fields, or reuses the device that already stands for the same record
 * object. Position carries meaning: node numbers and seeds follow it, and a rack's members are the
 * refrigeration entries between it and the next rack or pack. A later layout needs the former
 * devices, or addresses and seeds could shift.
 */
import { ComboCode, NodeType, SType, StrType } from '@/unit/devices/enumerations'
import type {
  CaseRecord,
  CondenserRecord,
  DeviceRecord,
  HvacRecord,
  PackRecord,
  RackRecord,
  ScheduleRecord,
  SuctionGroupRecord,
  UnitRecord,
  ZoneRecord,
} from '../records'
import { element, type Fields } from '../wire/xml'
import { type DeviceRole, deviceIdOf, type Model, modelOf } from './models'
import { defrostStartsOf } from './schedules'

export interface Device {
  role: DeviceRole
  model: Model
  /** Each kind makes use of its own fields only. */
  record: CaseRecord & RackRecord & SuctionGroupRecord & CondenserRecord & HvacRecord & ZoneRecord
  /** The part of its record on the wire that only a write changes. */
  fields: Record<string, string>
  /**
   * Starts at (seed * 16 + host) * 100003 and grows by 101 for each place in the layout: with seed
   * 1 and host 2 the first device gets 1800054 and the third 1800256. Hosts below 16 thus have
   * ranges of their own, as long as a unit has no more than 991 devices.
   */
  seed: number
  /** Its rack or pack with all that belongs to it. Empty for any other device. */
  rack: Device[]
  /** The unit's schedules that it follows. */
  schedules: ScheduleRecord[]
  defrostStarts: number[]
}

export const SUCTION_ROLES: DeviceRole[] = ['suctionGroup', 'packSuctionGroup', 'boosterGroup']
export const CONDENSER_ROLES: DeviceRole[] = ['condenser', 'gasCooler']
const PACK_FUNCTIONS = ['hpControl', 'receiver', 'heatReclaim', 'tapWater'] as const
/** What a rack or pack has directly under it. */
export const MEMBER_ROLES: DeviceRole[] = [...CONDENSER_ROLES, ...PACK_FUNCTIONS, ...SUCTION_ROLES]
export const REFRIGERATION_ROLES: DeviceRole[] = ['rack', 'pack', ...MEMBER_ROLES, 'case']

type Placed = [role: DeviceRole, record: DeviceRecord, links?: Fields]

/** A list command names a device by `nodetype`, `stype` and `arg1` to `arg3`: no two may share all. */
// biome-ignore format: a table reads best with one row to a line
const KINDS: Record<DeviceRole, { type: StrType; stype?: string; combo: ComboCode; nodetype: NodeType }> = {
  rack: { type: StrType.STR_TYPE_RACK, stype: SType.S_TYPE_RACK, combo: ComboCode.COMBO_RACK, nodetype: NodeType.NODETYPE_GN },
  condenser: { type: StrType.STR_TYPE_COND, stype: SType.S_TYPE_COND, combo: ComboCode.COMBO_COND, nodetype: NodeType.NODETYPE_GN },
  suctionGroup: { type: StrType.STR_TYPE_RACK, stype: SType.S_TYPE_RACK, combo: ComboCode.COMBO_SUCTION, nodetype: NodeType.NODETYPE_GN },
  pack: { type: StrType.STR_TYPE_PACK, stype: SType.S_TYPE_PACK, combo: ComboCode.COMBO_RACK, nodetype: NodeType.NODETYPE_NA },
  gasCooler: { type: StrType.STR_TYPE_COND, stype: SType.S_TYPE_COND, combo: ComboCode.COMBO_COND, nodetype: NodeType.NODETYPE_GN },
  hpControl: { type: StrType.STR_TYPE_HPCO, stype: SType.S_TYPE_HPCO, combo: ComboCode.COMBO_NONE, nodetype: NodeType.NODETYPE_GN },
  receiver: { type: StrType.STR_TYPE_RECE, stype: SType.S_TYPE_RECE, combo: ComboCode.COMBO_NONE, nodetype: NodeType.NODETYPE_GN },
  heatReclaim: { type: StrType.STR_TYPE_HEAR, stype: SType.S_TYPE_HEAR, combo: ComboCode.COMBO_NONE, nodetype: NodeType.NODETYPE_GN },
  tapWater: { type: StrType.STR_TYPE_HTWA, stype: SType.S_TYPE_HTWA, combo: ComboCode.COMBO_NONE, nodetype: NodeType.NODETYPE_GN },
  packSuctionGroup: { type: StrType.STR_TYPE_PACK, stype: SType.S_TYPE_PACK, combo: ComboCode.COMBO_SUCTION, nodetype: NodeType.NODETYPE_GN },
  boosterGroup: { type: StrType.STR_TYPE_PACK, stype: SType.S_TYPE_PACK, combo: ComboCode.COMBO_SUCTION, nodetype: NodeType.NODETYPE_GN },
  case: { type: StrType.STR_TYPE_EVAP, stype: SType.S_TYPE_EVAP, combo: ComboCode.COMBO_EVAPS, nodetype: NodeType.NODETYPE_GN },
  hvac: { type: StrType.STR_TYPE_HVAC, combo: ComboCode.COMBO_HVAC, nodetype: NodeType.NODETYPE_GN },
  zone: { type: StrType.STR_TYPE_ZONE, combo: ComboCode.COMBO_LIGHTS, nodetype: NodeType.NODETYPE_NA },
  light: { type: StrType.STR_TYPE_LIGHTING, combo: ComboCode.COMBO_LIGHTS, nodetype: NodeType.NODETYPE_GN },
  meter: { type: StrType.STR_TYPE_METER, stype: SType.S_TYPE_METER, combo: ComboCode.COMBO_ENERGY, nodetype: NodeType.NODETYPE_EM },
  relay: { type: StrType.STR_TYPE_RO, combo: ComboCode.COMBO_MISC, nodetype: NodeType.NODETYPE_RO },
  input: { type: StrType.STR_TYPE_OI, combo: ComboCode.COMBO_MISC, nodetype: NodeType.NODETYPE_OI },
  sensor: { type: StrType.STR_TYPE_SI, combo: ComboCode.COMBO_MISC, nodetype: NodeType.NODETYPE_SI },
  variableOutput: { type: StrType.STR_TYPE_VO, combo: ComboCode.COMBO_MISC, nodetype: NodeType.NODETYPE_VO },
  leakDetector: { type: StrType.STR_TYPE_LEAK, stype: '13', combo: ComboCode.COMBO_LEAK, nodetype: NodeType.NODETYPE_GN },
  drive: { type: StrType.STR_TYPE_DRIVE, stype: '24', combo: ComboCode.COMBO_DRIVES, nodetype: NodeType.NODETYPE_GN },
}

const POINTS_ON_A_BOARD = 8

/** The suction pressure, in bar, below which a group serves frozen goods. */
const FROZEN_BELOW = { rack: 1.5, pack: 18 }

/** Above every address that a controller can be given. */
const FIRST_SPARE_NODE = 300

/**
 * Numbers and links a unit's equipment, in the order that clients rely on to rebuild the trees.
 * With `former` it is laid out anew: those devices only get new links, and all else stays theirs.
 */
export function layOutDevices(unit: UnitRecord, host: number, seed: number, former?: Device[]) {
  const numbered = (role: DeviceRole, records: DeviceRecord[] = []) =>
    records.map<Placed>((record, index) => [role, record, { arg1: index + 1 }])
  const points = (role: DeviceRole, records: DeviceRecord[] = []) =>
    records.map<Placed>((record, index) => [role, record, { arg1: index + 1, comboindex: index }])
  const placed = [
    ...placeRacks(unit),
    ...numbered('hvac', unit.hvac),
    ...(unit.lightingZones ?? []).flatMap<Placed>((zone, index) => [
      ['zone', zone, { arg1: index + 1, indent: 0 }],
      ...(zone.lights ?? []).map<Placed>((light, place) => [
        'light',
        light,
        { arg1: index + 1, arg2: place + 1, indent: 1 },
      ]),
    ]),
    ...numbered('meter', unit.meters),
    ...points('relay', unit.relays),
    ...points('input', unit.inputs),
    ...points('sensor', unit.sensors),
    ...points('variableOutput', unit.variableOutputs),
    ...points('leakDetector', unit.leakDetectors),
    ...points('drive', unit.drives),
  ]

  return makeDevices(placed, unit, host, seed, former)
}

export function makeDevices(
  placed: Placed[],
  unit: UnitRecord,
  host: number,
  seed: number,
  former?: Device[],
) {
  const known = new Map<DeviceRecord, Device>(former?.map((device) => [device.record, device]))
  // How many addresses of each node type are used so far. Racks, cases, lights and drives are all
  // NODETYPE_GN, so they draw from one count.
  const taken = new Map<NodeType, number>()
  // New devices among old ones start at node 300, or one above the highest node in use if that is
  // higher. The count is set to 299 because networkAddress adds 1.
  if (former) {
    const nodes = former.map(({ fields }) => Number(fields.node))
    taken.set(NodeType.NODETYPE_GN, Math.max(FIRST_SPARE_NODE - 1, ...nodes))
  }
  // A new device's seed lies at least 101 above the highest former one, so it can't repeat the
  // seed of a device that stays.
  const firstSeed = Math.max(
    (seed * 16 + host) * 100_003,
    ...(former ?? []).map((device) => device.seed + 101),
  )

  function create([role, record]: Placed, index: number): Device {
    const kind = KINDS[role]
    const model = modelOf(role, record)
    const place = taken.get(kind.nodetype) ?? 0
    // The count goes up even where the record fixes its own node, so that fixing one doesn't move
    // the devices after it. A case whose record has node 12 passes place 11, which becomes node 12
    // again.
    taken.set(kind.nodetype, place + 1)
    const { attributes } = element('device', {
      host,
      ...kind,
      ...networkAddress(kind.nodetype, record.node === undefined ? place : record.node - 1),
      modelname: model.modelname,
      ordernum: model.ordernum,
      device_id: deviceIdOf(model),
    })
    const schedules = (unit.schedules ?? []).filter(({ cases }) => cases.includes(record.name))
    return {
      role,
      model,
      record,
      fields: attributes,
      seed: firstSeed + index * 101,
      rack: [],
      schedules,
      defrostStarts: defrostStartsOf(record, schedules),
    }
  }

  // Members hold this same array, not copies, so a device placed early still sees those pushed
  // after it. A rack or pack must get a fresh array before it is pushed, which makes it element 0.
  let rack: Device[] = []
  return placed.map((entry, index) => {
    const [role, record, links] = entry
    const device = known.get(record) ?? create(entry, index)
    // Runs for reused devices too, so that renumbered links reach them. The record's own fields
    // come last and win over the links and over the address from create.
    Object.assign(device.fields, element('device', { ...links, ...record.fields }).attributes)
    if (role === 'rack' || role === 'pack') rack = []
    if (REFRIGERATION_ROLES.includes(role)) {
      device.rack = rack
      rack.push(device)
    }
    return device
  })
}

export function findDevice(devices: Device[], name: string) {
  const device = devices.find(({ record }) => record.name === name)
  if (!device) throw new Error(`The simulated unit has no device named "${name}"`)
  return device
}

/**
 * Gives undefined for a device outside any rack, and the first in layout order where several share
 * the role, as suction groups can.
 */
export function rackMate({ rack }: Device, role: DeviceRole) {
  return rack.find((device) => device.role === role)
}

/**
 * Relies on the rack or pack being element 0. A device with an empty array falls through to R448A.
 */
export function refrigerantOf({ rack }: Device) {
  return rack[0]?.role === 'pack' ? 'R744' : 'R448A'
}

/** Each rack, its condenser and the like, then each suction group followed at once by its cases. */
function placeRacks({ racks = [], packs = [], sensors = [] }: UnitRecord) {
  const placed: Placed[] = []
  // Groups and cases are counted through the whole unit, not anew for each rack. If rack 1 has two
  // groups with five cases in all, the first case of rack 2 gets arg1 6, arg2 2 and arg3 3.
  let groups = 0
  let cases = 0
  for (const [index, rack] of [...racks, ...packs].entries()) {
    // Packs go on from the racks' numbers: after two racks the first pack is number 3.
    const number = index + 1
    const isPack = 'gasCooler' in rack
    const condenser = isPack || rack.condenser ? number : 0
    placed.push(...(isPack ? placePack(rack, number, sensors) : placeRack(rack, number)))
    for (const group of rack.suctionGroups ?? []) {
      groups += 1
      // A group without a setpoint counts as not frozen. In a rack 1.2 bar is frozen and gets
      // suction 2, while 26 bar in a pack is not and gets 1.
      const isFrozen = (group.setpoint ?? Infinity) < FROZEN_BELOW[isPack ? 'pack' : 'rack']
      const roleInPack = isFrozen ? 'boosterGroup' : 'packSuctionGroup'
      placed.push([
        isPack ? roleInPack : 'suctionGroup',
        group,
        { arg1: groups, arg2: number, arg3: 0, condenser, suction: isFrozen ? 2 : 1, indent: 1 },
      ])
      for (const record of group.cases ?? []) {
        cases += 1
        const links = { arg1: cases, arg2: number, arg3: groups, indent: 2 }
        const type = record.withoutModel ? StrType.STR_TYPE_EVAPIO : StrType.STR_TYPE_EVAP
        placed.push(['case', record, { ...links, type }])
      }
    }
  }
  return placed
}

function placeRack(rack: RackRecord, arg1: number): Placed[] {
  // The zero in arg2 keeps a rack apart from a suction group, which has the same nodetype and
  // stype: rack 1 has 1, 0, 0 and its first group 1, 1, 0.
  const head: Placed = ['rack', rack, { arg1, arg2: 0, arg3: 0, indent: 0 }]
  if (!rack.condenser) return [head]
  return [head, ['condenser', rack.condenser, { arg1, condenser: arg1, cntlByTemp: 1, indent: 1 }]]
}

function placePack(pack: PackRecord, arg1: number, sensors: DeviceRecord[]): Placed[] {
  // findIndex gives -1 for a missing sensor, so 0 means none and the level fields are left out.
  // Otherwise it is the sensor's place counted from 1, as in bpidx.
  const rec_bpidx = sensors.findIndex(({ name }) => name === pack.levelSensor) + 1
  const level = rec_bpidx > 0 ? { rec_type: 1, rec_bpidx } : {}
  return [
    ['pack', pack, { arg1, arg2: 0, arg3: 0, indent: 0, ...level }],
    ['gasCooler', pack.gasCooler, { arg1, condenser: arg1, cntlByTemp: 0, indent: 1 }],
    ...PACK_FUNCTIONS.flatMap<Placed>((role) => {
      const record = pack[role]
      return record ? [[role, record, { arg1, indent: 1 }]] : []
    }),
  ]
}

function networkAddress(nodetype: NodeType, place: number): Fields {
  if (nodetype === NodeType.NODETYPE_NA) return { node: 0, mod: 0, point: 0, bpidx: 0, addr: '' }
  if (nodetype === NodeType.NODETYPE_GN || nodetype === NodeType.NODETYPE_EM) {
    return { node: place + 1, mod: 0, point: 0, bpidx: 1, addr: `00-${place + 1}` }
  }
  // Each kind of point has boards of its own: inputs from 1, relays from 21, and so on.
  const node = Number(nodetype) * 20 + Math.floor(place / POINTS_ON_A_BOARD) + 1
  // For a relay at place 9, 20 + 1 + 1 makes node 22 and the point is 2, so addr is 22-1.2 and
  // bpidx 10. The 20 boards of a kind hold 160 points before its nodes would run into those of the
  // next kind.
  const point = (place % POINTS_ON_A_BOARD) + 1
  const addr = `${String(node).padStart(2, '0')}-1.${point}`
  return { node, mod: 1, point, bpidx: place + 1, addr }
}
