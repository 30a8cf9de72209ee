import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { unstable_serialize } from 'swr'
import { nextTask } from '@/lib/pause'
import { isLoginUnit } from '@/unit/site/storedUnits'
import { getDeviceCounts, isSameAddress, type UnitRecord } from '@/unit/site/unitRecord'
import { listUnreadUnits } from '@/unit/site/unitsState'
import { isUserRefused } from '@/unit/wire/xmlError'
import { useHasLasted } from '../hooks/useHasLasted'
import { useSteady } from '../hooks/useSteady'
import { type Poll, type PollOptions, usePoll } from '../request-cache/usePoll'
import { useUnit } from './UnitProvider'

export interface UnitPollOptions
  extends Pick<PollOptions, 'intervalMs' | 'pollsWhenHidden' | 'readsOnFocus' | 'freshForMs'> {
  /** Nothing is read, and all stays as it was. */
  isPaused?: boolean
  /** Gives `readAt`, at the price of a drawing for every answer. */
  tellsReadAt?: boolean
  /** A unit that lets a read wait this long counts as unread until it answers. */
  patienceMs?: number
  /** The units whose address is not among these are neither asked nor missed. */
  hosts?: readonly (string | undefined)[]
  /**
   * What the cache holds from before is never given, for it would pass for live. A unit's last answer
   * and failure stay through a change of key, until it has a new one.
   */
  isLive?: boolean
}

export interface UnitPolls<Answer> {
  /** Draw this anywhere: it shows nothing, and does the polling. */
  pollers: ReactNode
  /** Each unit's last good answer, in the order of the units: a unit's silence ends no alarm. */
  answers: ReadonlyMap<UnitRecord, Answer>
  /** The labels of the units that failed their last read, or are not loaded. */
  unreadUnits: readonly string[]
  /** The addresses of the units that failed their last read. */
  failedHosts: readonly string[]
  /** Some unit failed its last read. */
  isFailing: boolean
  /** Some unit has neither answered nor failed yet, so an empty result proves nothing. */
  isWaiting: boolean
  /** A unit that is known to be unread is not waited for. */
  isRefreshing: boolean
  /** Of the oldest answer. */
  readAt: number | undefined
  refresh: () => Promise<void>
}

/**
 * `usePoll` for each unit of the site, with the unit as the key's last part. Each has its own turns
 * and its own cache entry, so that one that hangs or fails never holds up the answer of another. A
 * unit that counts other devices than before is read again at once.
 */
export function useUnitPolls<const Key extends readonly unknown[], Answer extends object>(
  key: Key | null | undefined | false,
  fetcher: (key: readonly [...Key, UnitRecord], isBackground: boolean) => Promise<Answer>,
  options: UnitPollOptions,
): UnitPolls<Answer> {
  const site = useUnit()
  const isWanted = (address: string) =>
    options.hosts?.some((host) => isSameAddress(host, address)) ?? true
  const units = site.units.filter(({ unit_addr }) => isWanted(unit_addr))
  const unreadNetworks = site.unreadNetworks.filter(({ addr }) => isWanted(addr))
  const id = unstable_serialize(key)
  const [held, hold] = useState({ id, byUnit: new Map<string, UnitState<Answer>>() })
  const { isLive } = options
  if (held.id !== id) hold({ id, byUnit: isLive ? held.byUnit : new Map() })
  const keptStates = [...held.byUnit].filter(([address]) => isWanted(address))
  if (isLive && keptStates.length < held.byUnit.size) hold({ id, byUnit: new Map(keptStates) })
  const report = useMemo(() => {
    const news = new Map<string, UnitState<Answer>>()
    function draw() {
      const reported = [...news]
      news.clear()
      hold((held) => {
        if (held.id !== id) return held
        const byUnit = new Map(held.byUnit)
        for (const [address, state] of reported) {
          const data = isLive ? (state.data ?? byUnit.get(address)?.data) : state.data
          byUnit.set(address, { ...state, data })
        }
        return { id, byUnit }
      })
    }
    // Drawn one by one, the first answers of 20 units are more updates in a row than React allows.
    return (address: string, state: UnitState<Answer>) => {
      if (news.size === 0) void nextTask().then(draw)
      news.set(address, state)
    }
  }, [id, isLive])

  const states = units.map((unit) => ({ unit, ...held.byUnit.get(unit.unit_addr) }))
  const failed = states.filter(({ isFailing }) => isFailing).map(({ unit }) => unit)
  const others = states.filter(({ isFailing }) => !isFailing)
  const times = states.flatMap(({ readAt }) => readAt ?? [])
  const answered = useSteady(
    states.flatMap(({ unit, data }) => (data ? [[unit, data] as const] : [])),
  )
  const latest = useRef(states)
  useEffect(() => {
    latest.current = states
  })

  const pollers =
    key &&
    !options.isPaused &&
    units.map((unit) => (
      <UnitPoller
        key={`${id} ${unit.unit_addr}`}
        pollKey={[...key, unit] as const}
        address={unit.unit_addr}
        deviceCounts={getDeviceCounts(unit)}
        {...{ fetcher, options, report }}
      />
    ))

  return {
    pollers,
    answers: useMemo(() => new Map(answered), [answered]),
    unreadUnits: useSteady(listUnreadUnits(failed, unreadNetworks)),
    failedHosts: useSteady(failed.map(({ unit_addr }) => unit_addr)),
    isFailing: failed.length > 0,
    isWaiting: others.some(({ data }) => !data),
    isRefreshing: others.some(({ isRefreshing }) => isRefreshing),
    readAt: times.length > 0 ? Math.min(...times) : undefined,
    // One for the caller's whole life: its fetcher may hold the former one, and that the one before.
    refresh: useCallback(async () => {
      await Promise.all(latest.current.map(({ refresh }) => refresh?.()))
    }, []),
  }
}

interface UnitState<Answer>
  extends Pick<Poll<Answer>, 'data' | 'isRefreshing' | 'readAt' | 'refresh'> {
  isFailing: boolean
}

/** A component, since a hook cannot be called for each entry of a list. */
function UnitPoller<Key extends readonly unknown[], Answer>(props: {
  pollKey: Key
  address: string
  deviceCounts: string
  fetcher: (key: Key, isBackground: boolean) => Promise<Answer>
  options: UnitPollOptions
  report: (address: string, state: UnitState<Answer>) => void
}) {
  const { pollKey, address, deviceCounts, fetcher, options, report } = props
  const [isReading, setReading] = useState(false)
  function read(_: unknown, isBackground: boolean) {
    const answer = fetcher(pollKey, isBackground).catch((cause: unknown) => {
      // It is told as unread. The notice of a refusal names no unit, and would come with every poll.
      const isToldByName = isUserRefused(cause) && !isLoginUnit({ unit_addr: address })
      throw isToldByName ? new Error('The unit refused the user', { cause }) : cause
    })
    // Watching a read costs two drawings.
    if (options.patienceMs === undefined) return answer
    setReading(true)
    return answer.finally(() => setReading(false))
  }
  const poll = usePoll([...pollKey, deviceCounts], read, { ...options, keepsPreviousData: true })
  const { isRefreshing, refresh } = poll
  // A read that an earlier screen has sent shows only in what is still missing.
  const isLate = useHasLasted(isReading || isRefreshing || !poll.data, options.patienceMs)
  const isFailing = Boolean(poll.error) || isLate
  const readAt = options.tellsReadAt ? poll.readAt : undefined
  const isAwaited = isRefreshing || (!poll.data && !poll.error)
  const data = options.isLive && (isAwaited || poll.error) ? undefined : poll.data
  const hasNews = !(options.isLive && isAwaited) || isLate

  useEffect(() => {
    if (hasNews) report(address, { data, isFailing, isRefreshing, readAt, refresh })
  }, [report, address, hasNews, data, isFailing, isRefreshing, readAt, refresh])
  return null
}
