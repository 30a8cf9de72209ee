import { chunkArray } from '@/lib/lists'
import type { LoginUser } from '../session/user'
import { askEveryUnit, throwIfSessionLost } from '../site/askEveryUnit'
import { isSelectedUnit } from '../site/storedUnits'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import {
  type AlarmRecord,
  AlarmState,
  ackUnitAlarm,
  readAlarmDetails,
  readAlarmRefs,
  readAlarmRefsByKind,
} from './alarms'
import { type AlarmRefs, getRefsPageByUnit, groupRefsByUnit, toSiteRef } from './siteRefs'

type User = LoginUser | null
type Units = readonly UnitRecord[]
type SiteKey = readonly [url: string, user: User, units: Units, isPoll?: boolean]

export interface ActiveAlarmReport {
  alarms: AlarmRecord[]
  /** The addresses of the units whose alarms are missing from the list. */
  failedUnits: string[]
}

const ALL_STATES = Object.values(AlarmState)
const DETAILS_PAGE_SIZE = 14

/** A unit that fails is left out, unless it says that the session is lost. */
export async function fetchAlarmRefs([url, state, user, units, isPoll]: readonly [
  url: string,
  state: AlarmState,
  user: User,
  units: Units,
  isPoll?: boolean,
]): Promise<string[]> {
  const site = await askEveryUnit(units, (unit) =>
    readAlarmRefs(getUnitUrl(url, unit), state, user, isPoll),
  )
  throwIfSessionLost(site)
  return [...site.answers].flatMap(([unit, refs]) => toSiteRefs(unit, refs))
}

/** Never fails: a unit that does is left out. */
export async function fetchAllAlarmRefs([url, user, units, isPoll]: SiteKey): Promise<AlarmRefs> {
  const { answers } = await askEveryUnit(units, (unit) =>
    readUnitRefs(url, unit, ALL_STATES, user, isPoll),
  )
  const join = (state: AlarmState) =>
    [...answers].flatMap(([unit, refs]) => toSiteRefs(unit, refs[state]))
  return {
    active: join(AlarmState.ACTIVE),
    acked: join(AlarmState.ACKED),
    cleared: join(AlarmState.CLEARED),
  }
}

/** For counting only: the references are the units' own. One failed unit fails the read. */
export async function fetchActiveAndAckedAlarmRefs([url, user, units, states, isPoll]: readonly [
  url: string,
  user: User,
  units: Units,
  states: readonly AlarmState[],
  isPoll?: boolean,
]): Promise<{ active: string[]; acked: string[] }> {
  const answers: Partial<AlarmRefs>[] = await Promise.all(
    units.map((unit) => readUnitRefs(url, unit, states, user, isPoll)),
  )
  return {
    active: answers.flatMap(({ active = [] }) => active),
    acked: answers.flatMap(({ acked = [] }) => acked),
  }
}

/** Leaves out a unit that gives no references, but fails with one that gives no details. */
export async function fetchActiveAlarms(key: SiteKey): Promise<AlarmRecord[]> {
  const [url, user, units, isPoll] = key
  const { active } = await fetchAllAlarmRefs(key)
  return fetchActiveAlarmDetails(url, active, user, units, isPoll)
}

/** Never fails. A unit that does neither passes for one without alarms nor hides the others'. */
export async function fetchActiveAlarmReport(key: SiteKey): Promise<ActiveAlarmReport> {
  const [url, user, units, isPoll] = key
  const { answers, failures } = await askEveryUnit(units, async (unit) => {
    const { active } = await readUnitRefs(url, unit, [AlarmState.ACTIVE], user, isPoll)
    return fetchActiveAlarmDetails(url, toSiteRefs(unit, active), user, [unit], isPoll)
  })
  return {
    alarms: [...answers.values()].flat(),
    failedUnits: [...failures.keys()].map(({ unit_addr }) => unit_addr),
  }
}

/** Serves references of any state: the export asks for cleared alarms this way too. */
export async function fetchActiveAlarmDetails(
  url: string,
  refs: readonly string[],
  user: User,
  units: Units,
  isPoll?: boolean,
): Promise<AlarmRecord[]> {
  const pages = chunkArray(refs, DETAILS_PAGE_SIZE).map((page, pageIndex) =>
    readPage([url, user, units, isPoll], groupRefsByUnit(page), pageIndex, ALL_STATES),
  )
  return (await Promise.all(pages)).flat()
}

export function fetchAlarmDetailsPage(
  key: readonly [
    url: string,
    state: AlarmState,
    refs: readonly string[],
    pageIndex: number,
    pageSize: number,
    user: User,
    units: Units,
    isPoll?: boolean,
  ],
): Promise<AlarmRecord[]> {
  const [url, state, refs, pageIndex, pageSize, user, units, isPoll] = key
  const refsByUnit = getRefsPageByUnit(refs, pageIndex, pageSize)
  return readPage([url, user, units, isPoll], refsByUnit, pageIndex, [state])
}

/** Gives the references that were acknowledged; never fails. */
export async function acknowledgeAlarms(
  url: string,
  refs: readonly string[],
  user: User,
  units: Units,
): Promise<string[]> {
  const refsByUnit = groupRefsByUnit(refs)
  const attempts = units.flatMap((unit) =>
    (refsByUnit.get(unit.unit_addr) ?? []).map((ref) =>
      ackUnitAlarm(url, unit, { ref }, user).then(
        () => [toSiteRef(unit.unit_addr, ref)],
        () => [],
      ),
    ),
  )
  return (await Promise.all(attempts)).flat()
}

function toSiteRefs({ unit_addr }: UnitRecord, refs: readonly string[]): string[] {
  return refs.map((ref) => toSiteRef(unit_addr, ref))
}

async function readPage(
  [url, user, units, isPoll]: SiteKey,
  refsByUnit: Map<string, string[]>,
  pageIndex: number,
  states: readonly AlarmState[],
): Promise<AlarmRecord[]> {
  async function readUnitShare(unit: UnitRecord) {
    const read = async (refs: string[] = []) =>
      refs.length > 0
        ? readAlarmDetails(getUnitUrl(url, unit), refs, user, isPoll && isSelectedUnit(unit))
        : []
    const refs = refsByUnit.get(unit.unit_addr)
    try {
      return await read(refs)
    } catch {
      // The page's number means nothing in one unit's list: ask again for what it still lists.
      const listed = Object.values(await readUnitRefs(url, unit, states, user, isPoll)).flat()
      return read(refs?.filter((ref) => listed.includes(ref)))
    }
  }

  try {
    const shares = await Promise.all(units.map(readUnitShare))
    return shares.flat().map((alarm) => ({ ...alarm, pageIndex }))
  } catch (cause) {
    // Not the unit's own error, which would raise a notice at every poll.
    throw new Error('', { cause })
  }
}

function readUnitRefs<State extends AlarmState>(
  url: string,
  unit: UnitRecord,
  states: readonly State[],
  user: User,
  isPoll: boolean | undefined,
) {
  return readAlarmRefsByKind(getUnitUrl(url, unit), states, user, isPoll && isSelectedUnit(unit))
}
