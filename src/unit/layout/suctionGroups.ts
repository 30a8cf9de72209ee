/*
 * Keeps the suction groups of packs in a flat list of rows, where nothing but numbers and
 * addresses ties a group to its pack or a case to its group. A change of count is first clamped to
 * the limits, then groups are removed from the end or added one by one, and last the new count is
 * written back to the pack and its groups. Each step takes the list that the step before returned,
 * because new numbers and ids are derived from the rows present.
 */
import type { Translate } from '@/lib/text'
import { layoutDeviceTypeName } from './deviceNames'
import { GEN_SUCTION_NAME_SUFFIXES, LayoutDeviceCategory, LayoutDeviceType } from './enumerations'
import {
  type DiscoveryTableRow,
  isCircuitRow,
  isPackRow,
  isSuctionRow,
  type LayoutConstraints,
  maxDeviceId,
  toCount,
  UNASSIGNED,
} from './layoutRow'
import { changeRows, isInUse, NEW_ROW, NO_ADDRESS, type Rows } from './rowEdits'

const { RACK, GEN_PACK, RACKSUCT, NO_COMP_SUCT, GEN_SUCT, CIRCUIT } = LayoutDeviceType

export function isSuctionOfPack(group: DiscoveryTableRow, pack: DiscoveryTableRow): boolean {
  if (!isSuctionRow(group) || group.rk !== pack.rk) return false
  // A NO_COMP_SUCT group belongs by pack number alone; the other kinds must also carry the pack's
  // address, so both have to change together.
  return group.deviceType === NO_COMP_SUCT || group.address === pack.address
}

export function isCaseOfSuction(row: DiscoveryTableRow, group: DiscoveryTableRow): boolean {
  return isCircuitRow(row) && row.rk === group.rk && row.sg === group.sg
}

/** By their numbers: the unit may list them in any order. */
export function suctionGroupsOf(pack: DiscoveryTableRow, rows: Rows): DiscoveryTableRow[] {
  return rows.filter((row) => isSuctionOfPack(row, pack)).sort((a, b) => a.sg - b.sg)
}

/** How many more suction groups the unit takes, over all packs. Below 0 when it has too many. */
export function suctionGroupsLeft(rows: Rows, limits: LayoutConstraints): number {
  // Only pack rows are summed, since the groups repeat the same num_sg and would be counted again.
  return toCount(limits.max_sg) - sumSuctionGroups(rows.filter(isPackRow))
}

function sumSuctionGroups(packs: Rows) {
  return packs.reduce((sum, { num_sg }) => sum + num_sg, 0)
}

export function nextSuctionNumber(rows: Rows): number {
  // Gaps are not filled: 1, 2 and 4 in use give 5. With none in use the result is 1.
  return Math.max(0, ...rows.map(({ sg }) => sg).filter(isInUse)) + 1
}

/** A for 1. */
export function letterOf(number: number): string {
  return String.fromCharCode(64 + number)
}

/** For a pack that is new, or of a new kind. The group shares the highest number in use. */
export function addFirstSuctionGroup(pack: DiscoveryTableRow, rows: Rows, t: Translate) {
  const name = firstPrefix(pack, t) + suffixAt(0, pack)
  return addSuctionGroup(pack, name, Math.max(1, nextSuctionNumber(rows) - 1), rows, t)
}

/** Adds or removes the pack's last groups, as far as its own limit and the unit's allow. */
export function changeSuctionGroupCount(
  pack: DiscoveryTableRow,
  wanted: number,
  rows: Rows,
  limits: LayoutConstraints,
  t: Translate,
): DiscoveryTableRow[] {
  const present = pack.num_sg
  const left = suctionGroupsLeft(rows, limits)
  const least = pack.deviceType === RACK ? 0 : 1
  // With 2 groups present, 5 wanted, a max_sg of 4 and room for 1 more, this gives min(4, 2 + 1) =
  // 3.
  const count = Math.min(Math.max(least, Math.min(wanted, pack.max_sg)), present + left)
  // A negative `left` would pull the count below what is present and delete groups nobody asked to
  // remove.
  if (left < 0 || count === present) return [...rows]

  const groups = suctionGroupsOf(pack, rows)
  // The groups are sorted by sg, so those with the highest numbers go; when the count grows, the
  // slice is empty.
  let changed = removeSuctionGroups(groups.slice(count), rows)
  const [first, suffix] = [groups[0]?.name ?? '', suffixAt(0, pack)]
  // A name of the user's own is no pattern for the next: "Meat" would be followed by "MeaB".
  const prefix = first.endsWith(suffix) ? first.slice(0, -suffix.length) : firstPrefix(pack, t)
  for (let position = groups.length; position < count; position++) {
    const name = prefix + suffixAt(position, pack)
    changed = addSuctionGroup(pack, name, nextSuctionNumber(changed), changed, t)
  }
  // A group is added with a num_sg of 1, so the count has to be written after the loop.
  return setRackSuctionCount(pack.rk, count, changed)
}

function setRackSuctionCount(rk: number, num_sg: number, rows: Rows) {
  const carriesCount = (row: DiscoveryTableRow) => isPackRow(row) || isSuctionRow(row)
  return changeRows(rows, (row) => row.rk === rk && carriesCount(row), { num_sg })
}

/** What becomes of a case whose suction group is removed. */
export const FREED_CASE = { assigned: false, rk: UNASSIGNED, sg: UNASSIGNED, cfg: '0' }

export function removeRackSuctionGroups(rk: number, rows: Rows): DiscoveryTableRow[] {
  const groups = rows.filter((row) => isSuctionRow(row) && row.rk === rk)
  return removeSuctionGroups(groups, rows)
}

function removeSuctionGroups(groups: Rows, rows: Rows): DiscoveryTableRow[] {
  const kept = rows.filter((row) => !groups.some(({ deviceId }) => deviceId === row.deviceId))
  // Cases stay in the list without a place. They are matched through the removed group rows, which
  // still hold the rk and sg.
  return changeRows(kept, (row) => groups.some((group) => isCaseOfSuction(row, group)), FREED_CASE)
}

function addSuctionGroup(
  pack: DiscoveryTableRow,
  name: string,
  sg: number,
  rows: Rows,
  t: Translate,
) {
  const isGeneric = pack.deviceType === GEN_PACK
  const deviceType = isGeneric ? GEN_SUCT : pack.deviceType === RACK ? RACKSUCT : NO_COMP_SUCT
  const group: DiscoveryTableRow = {
    ...NEW_ROW,
    ...{ deviceType, name, sg },
    deviceId: maxDeviceId(rows) + 1,
    type: layoutDeviceTypeName(deviceType, t),
    category: LayoutDeviceCategory.PACK,
    model: '',
    rk: pack.rk,
    num_sg: 1,
    address: isGeneric ? pack.address : NO_ADDRESS,
  }
  const last = rows.findLastIndex(
    (row) =>
      row.rk === pack.rk && (isPackRow(row) || isSuctionRow(row) || row.deviceType === CIRCUIT),
  )
  // The group goes behind the last row of its pack, or to the front of the list if there is none.
  return rows.toSpliced(last + 1, 0, group)
}

function firstPrefix({ deviceType, rk }: DiscoveryTableRow, t: Translate) {
  // Pack 2 of a kind other than GEN_PACK gives a prefix ending in "B", so its first groups end in
  // "BA" and "BB".
  return `${t('t402')} ${deviceType === GEN_PACK ? '' : letterOf(rk)}`
}

function suffixAt(position: number, { deviceType }: DiscoveryTableRow): string {
  if (deviceType !== GEN_PACK) return letterOf(position + 1)
  return GEN_SUCTION_NAME_SUFFIXES[position] ?? ''
}
