import { groupBy } from '@/lib/lists'
import type { AlarmState } from './alarms'

/** Each unit numbers its own alarms, so a site-wide reference names the unit too: "2-1043". */
const ALARM_REF_SEPARATOR = '-'

/** Site-wide references, in the order of the units. */
export type AlarmRefs = Record<AlarmState, string[]>

export function toSiteRef(unitAddress: string, ref: string): string {
  return unitAddress + ALARM_REF_SEPARATOR + ref
}

/** The units' own references under the units' addresses, in order of first appearance. */
export function groupRefsByUnit(refs: readonly string[]): Map<string, string[]> {
  const pairs = refs.map((ref) => ref.split(ALARM_REF_SEPARATOR))
  const groups = groupBy(pairs, ([address = '']) => address)
  return new Map([...groups].map(([address, own]) => [address, own.map(([, ref = '']) => ref)]))
}

export function getRefsPageByUnit(refs: readonly string[], pageIndex: number, pageSize: number) {
  return groupRefsByUnit(refs.slice(pageIndex * pageSize, (pageIndex + 1) * pageSize))
}
