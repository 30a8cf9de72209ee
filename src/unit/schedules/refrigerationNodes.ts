import { isJsonEqual } from '@/lib/equality'
import type { Translate } from '@/lib/text'
import type { DeviceRecord, IoDefrostSchedule } from '../devices/deviceRecord'
import { StrType } from '../devices/enumerations'
import { hasType } from '../devices/predicates'
import { groupRefrigDevices } from '../devices/refrigerationTree'
import { SchedType, ScheduleName, type ScheduleTreeNode } from './vocabulary'

// The device list says which schedule ids each case follows, and the schedule list what each id
// means. These nodes hold the first half, and carry the ids in their own.

interface SuctionGroup extends DeviceRecord {
  items?: DeviceRecord[]
}

interface SchedulePack {
  name?: string
  items: SuctionGroup[]
  /** The kinds of schedule that anything in the pack follows. */
  kinds: ScheduleName[]
}

export interface SuctionScheduleNode extends ScheduleTreeNode {
  /** Those that follow a schedule of this kind. */
  cases: DeviceRecord[]
  /** One for each case that follows a schedule of the unit, so with repeats. */
  scheduleIds: string[]
  /** The distinct defrost schedules that I/O-module cases carry themselves. */
  rzioDefrostSchedules: IoDefrostSchedule[]
}

export interface ScheduleKindNode extends ScheduleTreeNode {
  items: (ScheduleTreeNode & { items: SuctionScheduleNode[] })[]
}

// biome-ignore format: a table reads best with one row to a line
const REFRIGERATION_KINDS = [
  { name: ScheduleName.DEFROST, label: 't403', glyph: 'DEFROST', idField: 'defrost_sch_id', types: [SchedType.SCHED_DEFROST, SchedType.SCHED_COORD_DEFROST, SchedType.SCHED_ADAPTIVE_DEFROST] },
  { name: ScheduleName.CASE_LIGHTS, label: 't412', glyph: 'LIGHTING', idField: 'case_light_sch_id', types: [SchedType.SCHED_CASE_LIGHTS] },
  { name: ScheduleName.SHUTDOWN, label: 't391', glyph: 'NO_ACCESS', idField: 'shutdown_sch_id', types: [SchedType.SCHED_SHUTDOWN] },
  { name: ScheduleName.NIGHT_SETBACK, label: 't411', glyph: 'NIGHT_SETBACK', idField: 'night_setback_sch_id', types: [SchedType.SCHED_NIGHTSB] },
] as const

export type RefrigerationKind = (typeof REFRIGERATION_KINDS)[number]

export function getRefrigerationKind(itemId: string): RefrigerationKind | undefined {
  return REFRIGERATION_KINDS.find(({ name }) => name === itemId.split('-')[0])
}

export function annotateRefrigerationPacks(devices: readonly DeviceRecord[]): SchedulePack[] {
  return groupRefrigDevices('refrig', devices).map(({ name, items = [] }) => ({
    name,
    items: items.filter((item) => !holdsNoCases(item)),
    kinds: REFRIGERATION_KINDS.filter((kind) => items.some((item) => usesKind(item, kind))).map(
      (kind) => kind.name,
    ),
  }))
}

/** Kind, pack, suction group. A kind that no pack follows is left out. */
export function buildRefrigerationScheduleNodes(
  packs: readonly SchedulePack[],
  translate: Translate,
): ScheduleKindNode[] {
  return REFRIGERATION_KINDS.map((kind) => ({
    id: kind.name,
    name: translate(kind.label),
    glyph: kind.glyph,
    items: packs
      .filter(({ kinds }) => kinds.includes(kind.name))
      .map((pack, position) => {
        const items = pack.items.map((group, place) =>
          toSuctionNode(group, kind, `suction${position}${place}`),
        )
        const scheduleIds = items.flatMap((item) => item.scheduleIds)
        const id = [kind.name, `pack${position}${position + 1}`, ...scheduleIds].join('-')
        return { id, name: pack.name, items }
      }),
  })).filter(({ items }) => items.length > 0)
}

function toSuctionNode(
  { name, items = [] }: SuctionGroup,
  kind: RefrigerationKind,
  place: string,
): SuctionScheduleNode {
  const ownSchedule = ({ schedules }: DeviceRecord) =>
    kind.name === ScheduleName.DEFROST && isSet(schedules?.num_scheds) ? schedules : undefined
  const cases = items.filter((item) => isSet(item[kind.idField]) || ownSchedule(item))
  const scheduleIds = cases.map((item) => item[kind.idField]).filter(isSet)
  const rzioDefrostSchedules = cases
    .flatMap((item) => ownSchedule(item) ?? [])
    .filter((own, place, all) => all.findIndex((other) => isJsonEqual(own, other)) === place)
  const ownCount = rzioDefrostSchedules.reduce((sum, own) => sum + Number(own.num_scheds), 0)

  return {
    id: [kind.name, place, ...scheduleIds].join('-'),
    name,
    cases,
    scheduleIds,
    rzioDefrostSchedules,
    totalCase: cases.length,
    totalSchedules: new Set(scheduleIds).size + ownCount,
  }
}

function usesKind(group: SuctionGroup, { name, idField }: RefrigerationKind): boolean {
  if (name === ScheduleName.NIGHT_SETBACK && isSet(group.night_setback_sch_id)) return true
  return (group.items ?? []).some((item) => isSet(item[idField]) || carriesOwn(item, name))
}

function carriesOwn(item: DeviceRecord, kind: ScheduleName): boolean {
  if (item.type !== StrType.STR_TYPE_EVAPIO) return false
  if (kind === ScheduleName.DEFROST) {
    return item.defrost_type !== '0' && isSet(item.schedules?.num_scheds)
  }
  return (
    kind === ScheduleName.SHUTDOWN &&
    item.shutdown_schedules !== undefined &&
    isSet(item.shutdown_sched_cnt)
  )
}

const holdsNoCases = hasType(
  StrType.STR_TYPE_COND,
  StrType.STR_TYPE_DRIVE,
  StrType.STR_TYPE_VITALIS,
)

function isSet(number: string | undefined): number is string {
  return Boolean(Number(number))
}
