// A layout arrives without ids: this works out which of its elements are devices that the unit has.
import { type Device, SUCTION_ROLES } from '../../plant/layOutDevices'
import { type ListedRole, MODEL_LISTS } from '../../plant/modelLists'
import type { UnitRecord } from '../../records'
import type { Unit } from '../../state'
import type { XmlElement } from '../../wire/xml'
import { numberIn, refuse } from '../menus/kinds'
import { GROUP_TYPE_IN, hasAddress, knownDevices, scanTypeOf } from './network'
import { limitsOf } from './records'

type AnyRecord = Device['record']
type Sent = XmlElement['attributes']
type Likeness = (sent: Sent, device: Device) => boolean

/** Nothing of the unit has changed yet: the configuration may still fail. */
export interface Layout {
  lists: Pick<UnitRecord, 'racks' | 'packs' | 'hvac'>
  changes: Map<AnyRecord, Partial<AnyRecord>>
  added: AnyRecord[]
}

const ROLE_OF: Record<string, ListedRole> = {
  gen_pack: 'rack',
  gen_circuit: 'case',
  gen_hvac: 'hvac',
}
const PACK_TYPES = ['rack', 'nocomp', 'gen_pack'] as const
const SPECIAL_CIRCUITS = ['Subcooler', 'Monitoring'] as const

const sameName: Likeness = ({ name }, { record }) => name === record.name

export function readRefrigerationLayout(
  unit: Unit,
  suction: XmlElement[],
  circuit: XmlElement[],
): Layout {
  const { recognise, ...layout } = startLayout(unit)
  const sent = suction.map(({ attributes }) => attributes)
  const packs = sent.filter(({ type }) => PACK_TYPES.some((each) => each === type))
  const circuits = ofTypes(circuit, 'circuit', 'gen_circuit')
  const packRecordOf = recognise(packs, knownDevices(unit))

  const groups = packs.flatMap((pack) => {
    const packType = PACK_TYPES.find((each) => each === pack.type) ?? 'rack'
    const own = sent.filter(({ type, rk }) => rk === pack.rk && type === GROUP_TYPE_IN[packType])
    const head = unit.devices.find(({ record }) => record === packRecordOf(pack))
    // What is left over on both sides was renamed.
    const former = head?.rack.filter(({ role }) => SUCTION_ROLES.includes(role)) ?? []
    const recordOf = recognise(own, former, () => true)
    const records = own.map(recordOf)
    layout.changes.set(packRecordOf(pack), { name: pack.name, packType, suctionGroups: records })
    return own.map((group) => ({ sent: group, record: recordOf(group) }))
  })
  if (packs.length + groups.length !== sent.length) refuse()

  const groupOf = ({ rk, sg }: Sent) =>
    groups.find(({ sent }) => sent.rk === rk && sent.sg === sg)?.record ?? refuse()
  const caseRecordOf = recognise(circuits, knownDevices(unit), (each, { record }) =>
    Boolean(groupOf(each).cases?.includes(record)),
  )
  for (const each of circuits) {
    groupOf(each)
    const entry = MODEL_LISTS.case[Number(each.index) - 1]
    layout.changes.set(caseRecordOf(each), {
      name: each.name,
      isSection: Number(each.arg3) > 1,
      circuit: SPECIAL_CIRCUITS.find((kind) => kind === entry),
    })
  }
  for (const { sent, record } of groups) {
    const cases = circuits
      .filter((each) => groupOf(each) === record)
      .sort((a, b) => Number(a.arg2) - Number(b.arg2) || Number(a.arg3) - Number(b.arg3))
    layout.changes.set(record, { name: sent.name, cases: cases.map(caseRecordOf) })
  }
  // One list for both kinds, so that they keep the order in which they were sent.
  return { ...layout, lists: { racks: packs.map(packRecordOf), packs: [] } }
}

export function readHvacLayout(unit: Unit, elements: XmlElement[]): Layout {
  const { recognise, ...layout } = startLayout(unit)
  const sent = ofTypes(elements, 'hvac', 'gen_hvac')
  const recordOf = recognise(sent, knownDevices(unit), ({ ah }, { fields }) => ah === fields.arg1)
  for (const each of sent) {
    layout.changes.set(recordOf(each), { name: each.name, isRooftop: each.model === 'RTU' })
  }
  return { ...layout, lists: { hvac: sent.map(recordOf) } }
}

function startLayout(unit: Unit) {
  const added: AnyRecord[] = []

  /**
   * A controller is known by address and model, anything else by its name, or else by `isRenamed`.
   * Names go first throughout, since the sections of one controller share an address.
   */
  function recognise(all: Sent[], candidates: Device[], isRenamed: Likeness = () => false) {
    const records = new Map<Sent, AnyRecord>()
    const free = new Set(candidates)
    const isUnderOtherName: Likeness = (sent, device) =>
      hasAddress(sent.type) || isRenamed(sent, device)
    for (const isAlike of [sameName, isUnderOtherName]) {
      for (const sent of all.filter((each) => !records.has(each))) {
        const device = [...free].find((each) => couldBe(sent, each) && isAlike(sent, each))
        if (!device) continue
        free.delete(device)
        records.set(sent, device.record)
      }
    }
    return (sent: Sent) => {
      const record = records.get(sent) ?? newRecord(unit, sent)
      if (!records.has(sent)) added.push(record)
      records.set(sent, record)
      return record
    }
  }

  return { recognise, added, changes: new Map<AnyRecord, Partial<AnyRecord>>() }
}

function couldBe(sent: Sent, device: Device) {
  if (scanTypeOf(device) !== sent.type) return false
  return (
    !hasAddress(sent.type) || (device.fields.node === sent.addr && device.model === modelOf(sent))
  )
}

function newRecord(unit: Unit, sent: Sent): AnyRecord {
  const { name = '', type, addr } = sent
  if (!hasAddress(type)) return { name, withoutModel: type === 'circuit' || type === 'hvac' }
  const node = numberIn({ max: limitsOf(unit).max_naddr }, addr)
  return { name, node, ordernum: modelOf(sent).ordernum, offline: true }
}

/** A scanned model comes with its code and version, a chosen one with its place in the list. */
function modelOf({ type = '', model, device, version, index }: Sent) {
  const list = MODEL_LISTS[ROLE_OF[type] ?? refuse()]
  const namesakes = list.flatMap((entry) =>
    typeof entry !== 'string' && entry.modelname === model ? entry : [],
  )
  return (
    namesakes.find(({ ordernum }) => version && ordernum === device) ??
    namesakes.find((entry) => entry === list[Number(index) - 1]) ??
    namesakes[0] ??
    refuse()
  )
}

function ofTypes(elements: XmlElement[], ...types: string[]) {
  return elements.map(({ attributes }) =>
    types.includes(attributes.type ?? '') ? attributes : refuse(),
  )
}
