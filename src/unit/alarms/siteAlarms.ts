import { chunkArray } from '@/lib/lists'
import { mapFewAtOnce } from '@/lib/mapFewAtOnce'
import type { LoginUser } from '../session/user'
import { askEveryUnit, throwIfSessionLost } from '../site/askEveryUnit'
import { endsIdleLogin } from '../site/storedUnits'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { bindToLogin } from '../wire/loginNumber'
import { TimeLimitError } from '../wire/timeLimit'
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

interface ActiveAlarmReport {
  alarms: AlarmRecord[]
  /** The addresses of the units whose alarms are missing from the list. */
  failedUnits: string[]
}

const ALL_STATES = Object.values(AlarmState)
const DETAILS_PAGE_SIZE = 14
/** Fewer than may be under way to a unit, so that the poll of the references gets through. */
export const COMMANDS_AT_ONCE = 4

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

/**
 * Never fails. A unit that does neither passes for one without alarms nor hides the others'. The
 * details of `known` alarms are not read again.
 */
export async function fetchActiveAlarmReport(
  key: SiteKey,
  known: readonly AlarmRecord[] = [],
): Promise<ActiveAlarmReport> {
  const [url, user, units, isPoll] = key
  const { answers, failures } = await askEveryUnit(units, async (unit) => {
    const { active } = await readUnitRefs(url, unit, [AlarmState.ACTIVE], user, isPoll)
    const own = known.filter(({ unitNumber }) => unitNumber === unit.unit_addr)
    const byRef = new Map(own.map((alarm) => [alarm.ref, alarm]))
    const newRefs = active.filter((ref) => !byRef.has(ref))
    const read = await fetchActiveAlarmDetails(url, toSiteRefs(unit, newRefs), user, [unit], isPoll)
    return [...read, ...active.flatMap((ref) => byRef.get(ref) ?? [])]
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
  const pages = chunkArray(refs, DETAILS_PAGE_SIZE)
  const records = await mapFewAtOnce(pages, COMMANDS_AT_ONCE, (page, pageIndex) =>
    readPage([url, user, units, isPoll], groupRefsByUnit(page), pageIndex, ALL_STATES),
  )
  return records.flat()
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
  const isSameLogin = bindToLogin()
  const shares = units.map((unit) => {
    let isSilent = false
    return mapFewAtOnce(refsByUnit.get(unit.unit_addr) ?? [], COMMANDS_AT_ONCE, async (ref) => {
      if (isSilent || !isSameLogin()) return []
      try {
        await ackUnitAlarm(url, unit, { ref }, user)
        return [toSiteRef(unit.unit_addr, ref)]
      } catch (error) {
        // Each of the others would keep the user waiting just as long.
        if (error instanceof TimeLimitError) isSilent = true
        return []
      }
    })
  })
  return (await Promise.all(shares)).flat(2)
}

export function toSiteRefs({ unit_addr }: UnitRecord, refs: readonly string[]): string[] {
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
        ? readAlarmDetails(getUnitUrl(url, unit), refs, user, isPoll && endsIdleLogin(unit))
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
    return units.flatMap(({ unit_addr: unitNumber }, index) =>
      (shares[index] ?? []).map((alarm) => ({ ...alarm, unitNumber, pageIndex })),
    )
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
  return readAlarmRefsByKind(getUnitUrl(url, unit), states, user, isPoll && endsIdleLogin(unit))
}
