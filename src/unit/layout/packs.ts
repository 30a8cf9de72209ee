import type { Translate } from '@/lib/text'
import { layoutDeviceTypeName } from './deviceNames'
import {
  DEVICE_ONLINE,
  LayoutDeviceCategory,
  LayoutDeviceType,
  SuctionGroupLimit,
} from './enumerations'
import {
  type DiscoveryTableRow,
  isCircuitRow,
  isPackRow,
  type LayoutConstraints,
  maxDeviceId,
  toCount,
} from './layoutRow'
import {
  changeRow,
  changeRows,
  connectionAs,
  copyOf,
  findModelEntry,
  isInUse,
  isOnlineController,
  NEW_ROW,
  NO_ADDRESS,
  type Rows,
} from './rowEdits'
import {
  addFirstSuctionGroup,
  FREED_CASE,
  isSuctionOfPack,
  letterOf,
  nextSuctionNumber,
  removeRackSuctionGroups,
  suctionGroupsLeft,
} from './suctionGroups'

const { RACK, NO_COMP, GEN_PACK } = LayoutDeviceType

/** The first two entries of the packs' model list; the others are controllers. */
const KIND_AT = [RACK, NO_COMP]

/** The entry of the model list that stands for the pack. */
export function packListName(pack: DiscoveryTableRow, names: readonly string[], t: Translate) {
  if (pack.listname) return pack.listname
  if (pack.deviceType === GEN_PACK) return findModelEntry(pack, names)
  return t(pack.deviceType === RACK ? 't511' : 't480')
}

export function isPackNameLocked({ deviceType }: DiscoveryTableRow): boolean {
  return deviceType === RACK
}

/** Only a controller that is not there yet has an address to choose. */
export function isPackAddressLocked(pack: DiscoveryTableRow): boolean {
  return pack.deviceType !== GEN_PACK || isOnlineController(pack)
}

export const isPackModelLocked = isOnlineController

/** A pack without suction groups goes no further, so it must be able to get one. */
export function isSuctionCountLocked({ deviceType, online, num_sg }: DiscoveryTableRow): boolean {
  return deviceType === GEN_PACK && online !== DEVICE_ONLINE && num_sg > 0
}

/** Its suction groups are on the same controller. */
export function changePackAddress(pack: DiscoveryTableRow, address: string, rows: Rows) {
  const isMeant = (row: DiscoveryTableRow) =>
    row.deviceId === pack.deviceId || isSuctionOfPack(row, pack)
  return changeRows(rows, isMeant, { address })
}

/** A pack of another kind starts again with one suction group. */
export function changePackModel(
  names: readonly string[],
  position: number,
  pack: DiscoveryTableRow,
  rows: Rows,
  t: Translate,
): DiscoveryTableRow[] {
  const listname = names[position]
  // A scanned rack shows our word for its kind, which need not be the word in the unit's list.
  const isShown = KIND_AT[position] === pack.deviceType || listname === packListName(pack, names, t)
  if (listname === undefined || isShown) return [...rows]

  const deviceType = KIND_AT[position] ?? GEN_PACK
  const changed: DiscoveryTableRow = {
    ...pack,
    ...{ deviceType, listname },
    type: layoutDeviceTypeName(deviceType, t),
    name: packName(deviceType, pack.rk, t),
    ...connectionAs(deviceType, pack),
    max_sg: maxSuctionGroupsOf(deviceType),
    version: '',
    device: '',
    model: deviceType === GEN_PACK ? (listname.split(' ')[0] ?? '') : listname,
    file: '',
    model_idx: deviceType === RACK ? 0 : position + 1,
  }
  if (deviceType === pack.deviceType) return changeRow(rows, pack.deviceId, changed)

  const bare = removeRackSuctionGroups(pack.rk, rows)
  return addFirstSuctionGroup(changed, changeRow(bare, pack.deviceId, { ...changed, num_sg: 1 }), t)
}

/** As many copies as the unit's limits leave room for, each with one suction group. */
export function copyPacks(
  count: number,
  source: DiscoveryTableRow,
  rows: Rows,
  limits: LayoutConstraints,
  t: Translate,
): DiscoveryTableRow[] {
  let changed = [...rows]
  for (let made = 0; made < count && hasRoomForPack(changed, limits); made++) {
    const numbers = changed.filter(isPackRow).map(({ rk }) => rk)
    const rk = Math.max(0, ...numbers.filter(isInUse)) + 1
    const copy = copyOf(source, maxDeviceId(changed) + 1)
    const name = packName(source.deviceType, rk, t)
    changed = appendPack({ ...copy, rk, name, max_sg: source.max_sg }, changed, t)
  }
  return changed
}

export function addFirstPack(
  rows: Rows,
  names: readonly string[],
  limits: LayoutConstraints,
  t: Translate,
): DiscoveryTableRow[] {
  if (!hasRoomForPack(rows, limits)) return [...rows]
  const model = names[KIND_AT.indexOf(NO_COMP)] ?? ''
  const pack: DiscoveryTableRow = {
    ...NEW_ROW,
    deviceId: maxDeviceId(rows) + 1,
    deviceType: NO_COMP,
    type: layoutDeviceTypeName(NO_COMP, t),
    name: t('t135'),
    model,
    listname: model,
    category: LayoutDeviceCategory.PACK,
    rk: 1,
    address: NO_ADDRESS,
    max_sg: maxSuctionGroupsOf(NO_COMP),
  }
  return appendPack(pack, rows, t)
}

/** Its suction groups go with it, its cases are freed, and the other packs are numbered anew. */
export function removePackFromLayout(pack: DiscoveryTableRow, rows: Rows): DiscoveryTableRow[] {
  const packs = rows.filter((row) => isPackRow(row) && row.deviceId !== pack.deviceId)
  const numbers = [...new Set(packs.map(({ rk }) => rk))].sort((a, b) => a - b)
  const others = rows.filter(({ deviceId }) => deviceId !== pack.deviceId)

  const inPacks = numbers.flatMap((number, position) =>
    others.filter(({ rk }) => rk === number).map((row) => renumbered(row, position + 1)),
  )
  const loose = others.flatMap((row) => {
    if (numbers.includes(row.rk)) return []
    if (isCircuitRow(row)) return { ...row, ...(isInUse(row.rk) && FREED_CASE), rk: 0 }
    return packs.length > 0 && !isInUse(row.rk) ? { ...row, rk: 0 } : []
  })
  return [...inPacks, ...loose]
}

function renumbered(row: DiscoveryTableRow, rk: number): DiscoveryTableRow {
  return { ...row, rk, ...(row.deviceType === GEN_PACK && { dim1: String(rk) }) }
}

function appendPack(newPack: DiscoveryTableRow, rows: Rows, t: Translate) {
  const pack = { ...newPack, sg: nextSuctionNumber(rows), num_sg: 1 }
  // A case may still carry the number of a pack that the scan did not find.
  const cleared = changeRows(rows, (row) => isCircuitRow(row) && row.rk === pack.rk, { rk: 0 })
  return addFirstSuctionGroup(pack, [...cleared, pack], t)
}

function hasRoomForPack(rows: Rows, limits: LayoutConstraints) {
  return countPacks(rows) < toCount(limits.max_rk) && suctionGroupsLeft(rows, limits) > 0
}

/** A drive takes a pack number too. */
function countPacks(rows: Rows) {
  return new Set(rows.map(({ rk }) => rk).filter(isInUse)).size
}

function packName(kind: LayoutDeviceType, rk: number, t: Translate) {
  return `${layoutDeviceTypeName(kind, t)} ${kind === GEN_PACK ? rk : letterOf(rk)}`
}

function maxSuctionGroupsOf(kind: LayoutDeviceType): number {
  if (kind === GEN_PACK) return SuctionGroupLimit.MAX_SG_PACK
  return kind === RACK ? SuctionGroupLimit.MAX_SG_RACK : SuctionGroupLimit.MAX_SG_NOCOMP
}
