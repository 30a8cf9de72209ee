import { chunkArray } from '@/lib/lists'
import { pause } from '@/lib/pause'
import { createReducerStore } from '@/lib/reducerStore'
import type { UnitRecord } from '../site/unitRecord'
import { byRefDescending } from './alarmOrder'
import type { AlarmRecord } from './alarms'
import { COMMANDS_AT_ONCE } from './siteAlarms'

/** What a list wants to show. */
interface AlarmListRequest {
  /** The units' own references. A list that has not changed keeps its identity. */
  refsByUnit: ReadonlyMap<UnitRecord, readonly string[]>
  pageSize: number
  /** The last page that the user has come near. */
  page: number
}

interface LoadedAlarms {
  /** The highest reference first. */
  alarms: readonly AlarmRecord[]
  /** The rows that the table can come to have: a failing unit has only its loaded ones. */
  reachableCount: number
  /** A failing unit is not waited for. */
  isLoading: boolean
  /** They failed their last read of details, or let it wait. They are asked again and again. */
  failingUnits: readonly UnitRecord[]
}

/** After this, a silent unit is named, and nothing waits for it any longer. */
export const ALARM_PATIENCE_MS = 5000
const RETRY_MS = 3000
const PAGES_AHEAD = 3

/** One unit's part of the list. */
interface Share {
  unit: UnitRecord
  given: readonly string[]
  /** The highest first. */
  refs: string[]
  records: Map<string, AlarmRecord>
  /** The references that need not be read again. */
  fresh: Set<string>
  isReading: boolean
  isFailing: boolean
}

/**
 * Holds the details of the top of a long list, and reads what it lacks. Each unit goes at its own
 * pace, so one that hangs holds up no row of another. Details are kept by reference and not by page:
 * when an alarm comes or goes, the other rows stay, and only those of the first pages are read again.
 */
export function createAlarmListLoader(
  readPage: (unit: UnitRecord, refs: string[]) => Promise<AlarmRecord[]>,
) {
  const store = createReducerStore((_: LoadedAlarms, next: LoadedAlarms) => next, NOTHING_LOADED)
  let request: AlarmListRequest | undefined
  let shares: Share[] = []
  let order: { ref: string; share: Share }[] = []

  function show(next: AlarmListRequest) {
    request = next
    shares = [...next.refsByUnit].map(([unit, refs]) => {
      const held = shares.find((share) => share.unit.unit_addr === unit.unit_addr)
      const share = Object.assign(held ?? createShare(unit), { unit })
      if (share.given !== refs) takeRefs(share, refs, next.pageSize * (1 + PAGES_AHEAD))
      return share
    })
    order = shares.flatMap((share) => share.refs.map((ref) => ({ ref, share })))
    order.sort(byRefDescending)
    proceed()
  }

  function proceed() {
    for (const share of shares) if (!share.isReading) void readNextPages(share)
    store.dispatch({
      alarms: order.flatMap(({ ref, share }) => share.records.get(ref) ?? []),
      reachableCount: shares.reduce(
        (sum, { isFailing, records, refs }) => sum + (isFailing ? records.size : refs.length),
        0,
      ),
      isLoading: shares.some(({ isReading, isFailing }) => isReading && !isFailing),
      failingUnits: shares.filter(({ isFailing }) => isFailing).map(({ unit }) => unit),
    })
  }

  /** A unit's first page is always wanted: its newest alarms may have the lowest references. */
  function listWantedPages(share: Share): string[][] {
    if (!request) return []
    const { page, pageSize } = request
    const inReach = order
      .filter((entry) => entry.share === share || !entry.share.isFailing)
      .slice(0, (page + 1 + PAGES_AHEAD) * pageSize)
      .filter((entry) => entry.share === share)
    const reach = Math.max(pageSize, inReach.length)
    // Beyond the reach, only a gap among the loaded rows is filled.
    const lastLoaded = share.refs.findLastIndex((ref) => share.records.has(ref))
    const wanted = share.refs.filter((ref, index) =>
      index < reach ? !share.fresh.has(ref) : index < lastLoaded && !share.records.has(ref),
    )
    return chunkArray(wanted, pageSize)
  }

  /** Never fails. */
  async function readNextPages(share: Share) {
    const pages = listWantedPages(share).slice(0, share.isFailing ? 1 : COMMANDS_AT_ONCE)
    if (pages.length === 0) {
      share.isFailing = false
      return
    }

    function fail() {
      share.isFailing = true
      proceed()
    }
    share.isReading = true
    const patience = setTimeout(fail, ALARM_PATIENCE_MS)
    const outcomes = await Promise.allSettled(
      pages.map(async (refs) => takeRecords(share, refs, await readPage(share.unit, refs))),
    )
    clearTimeout(patience)
    if (outcomes.every(({ status }) => status === 'fulfilled')) share.isFailing = false
    else {
      fail()
      await pause(RETRY_MS)
    }
    share.isReading = false
    proceed()
  }

  return {
    subscribe: store.subscribe,
    getState: store.getState,
    show,
    /** Every row is read again when it is next wanted, and stays until then. */
    outdate() {
      for (const share of shares) share.fresh.clear()
    },
    /** Nothing more is asked for until the next `show`. */
    pause() {
      request = undefined
    },
  }
}

const NOTHING_LOADED: LoadedAlarms = {
  alarms: [],
  reachableCount: 0,
  isLoading: false,
  failingUnits: [],
}

function createShare(unit: UnitRecord): Share {
  const empty = { given: [], refs: [], records: new Map(), fresh: new Set<string>() }
  return { unit, ...empty, isReading: false, isFailing: false }
}

function takeRefs(share: Share, given: readonly string[], outdatedCount: number) {
  const refs = given.toSorted((a, b) => byRefDescending({ ref: a }, { ref: b }))
  const listed = new Set(refs)
  Object.assign(share, {
    given,
    refs,
    records: new Map([...share.records].filter(([ref]) => listed.has(ref))),
    fresh: new Set(refs.slice(outdatedCount).filter((ref) => share.fresh.has(ref))),
  })
}

/** An alarm that the unit lists but does not describe still gets its row. */
function takeRecords(share: Share, refs: readonly string[], records: readonly AlarmRecord[]) {
  for (const ref of refs.filter((ref) => share.refs.includes(ref))) {
    const record = records.find((each) => each.ref === ref) ?? share.records.get(ref)
    share.records.set(ref, { ...record, ref, unitNumber: share.unit.unit_addr })
    share.fresh.add(ref)
  }
}
