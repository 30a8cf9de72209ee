import { ComboCode, NodeType, SType, StrType } from '@/unit/devices/enumerations'
import type {
  CaseRecord,
  DeviceRecord,
  RackRecord,
  SuctionGroupRecord,
  UnitRecord,
} from '../records'
import { element, type Fields } from '../wire/xml'
import { type DeviceRole, deviceIdOf, MODELS, type Model } from './models'

export interface Device {
  role: DeviceRole
  model: Model
  /** Only cases and suction groups make use of the fields that they have more. */
  record: CaseRecord & SuctionGroupRecord
  /** The part of its record on the wire that only a write changes. */
  fields: Record<string, string>
  seed: number
}

type Placed = [role: DeviceRole, record: DeviceRecord, links?: Fields]

/** A list command names a device by `nodetype`, `stype` and `arg1` to `arg3`: no two may share all. */
// biome-ignore format: a table reads best with one row to a line
const KINDS: Record<DeviceRole, { type: StrType; stype?: string; combo: ComboCode; nodetype: NodeType }> = {
  rack: { type: StrType.STR_TYPE_RACK, stype: SType.S_TYPE_RACK, combo: ComboCode.COMBO_RACK, nodetype: NodeType.NODETYPE_GN },
  condenser: { type: StrType.STR_TYPE_COND, stype: SType.S_TYPE_COND, combo: ComboCode.COMBO_COND, nodetype: NodeType.NODETYPE_GN },
  suctionGroup: { type: StrType.STR_TYPE_RACK, stype: SType.S_TYPE_RACK, combo: ComboCode.COMBO_SUCTION, nodetype: NodeType.NODETYPE_GN },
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
}

const POINTS_ON_A_BOARD = 8

/** Numbers and links a unit's equipment, in the order that clients rely on to rebuild the trees. */
export function layOutDevices(unit: UnitRecord, host: number, seed: number): Device[] {
  const numbered = (role: DeviceRole, records: DeviceRecord[] = []) =>
    records.map<Placed>((record, index) => [role, record, { arg1: index + 1 }])
  const points = (role: DeviceRole, records: DeviceRecord[] = []) =>
    records.map<Placed>((record, index) => [role, record, { arg1: index + 1, comboindex: index }])
  const placed = [
    ...placeRacks(unit.racks ?? []),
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
  ]

  const taken = new Map<NodeType, number>()
  return placed.map(([role, record, links], index) => {
    const kind = KINDS[role]
    const model: Model = MODELS[role]
    const place = taken.get(kind.nodetype) ?? 0
    taken.set(kind.nodetype, place + 1)
    const { attributes } = element('device', {
      host,
      ...kind,
      ...networkAddress(kind.nodetype, place),
      ...links,
      modelname: model.modelname,
      ordernum: model.ordernum,
      device_id: deviceIdOf(model),
      ...record.fields,
    })
    return {
      role,
      model,
      record,
      fields: attributes,
      seed: (seed * 16 + host) * 100_003 + index * 101,
    }
  })
}

export function findDevice(devices: Device[], name: string) {
  const device = devices.find(({ record }) => record.name === name)
  if (!device) throw new Error(`The simulated unit has no device named "${name}"`)
  return device
}

/** Each rack, its condenser, then each suction group followed at once by its cases. */
function placeRacks(racks: RackRecord[]) {
  const placed: Placed[] = []
  let groups = 0
  let cases = 0
  for (const [index, rack] of racks.entries()) {
    const number = index + 1
    const condenser = rack.condenser ? number : 0
    placed.push(['rack', rack, { arg1: number, arg2: 0, arg3: 0, indent: 0 }])
    if (rack.condenser) {
      placed.push(['condenser', rack.condenser, { arg1: number, condenser, indent: 1 }])
    }
    for (const group of rack.suctionGroups ?? []) {
      groups += 1
      placed.push([
        'suctionGroup',
        group,
        { arg1: groups, arg2: number, arg3: 0, condenser, indent: 1 },
      ])
      for (const record of group.cases ?? []) {
        cases += 1
        placed.push(['case', record, { arg1: cases, arg2: number, arg3: groups, indent: 2 }])
      }
    }
  }
  return placed
}

function networkAddress(nodetype: NodeType, place: number): Fields {
  if (nodetype === NodeType.NODETYPE_NA) return { node: 0, mod: 0, point: 0, bpidx: 0, addr: '' }
  if (nodetype === NodeType.NODETYPE_GN || nodetype === NodeType.NODETYPE_EM) {
    return { node: place + 1, mod: 0, point: 0, bpidx: 1, addr: `00-${place + 1}` }
  }
  // Each kind of point has boards of its own: inputs from 1, relays from 21, and so on.
  const node = Number(nodetype) * 20 + Math.floor(place / POINTS_ON_A_BOARD) + 1
  const point = (place % POINTS_ON_A_BOARD) + 1
  const addr = `${String(node).padStart(2, '0')}-1.${point}`
  return { node, mod: 1, point, bpidx: place + 1, addr }
}
