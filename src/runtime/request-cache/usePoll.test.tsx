/*
 * Runs `usePoll` against a fake unit that answers only when told to, so a test can look at the
 * state while a read is under way. `slowUnit` numbers the reads from 0 in the order they were
 * sent; `answer` settles one by its number, and `marks` tells which were sent as background reads
 * and, by its length, how many there were. Each test takes a random key, because the cache is
 * shared between them.
 */
import { StrictMode } from 'react'
import { expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { deferred } from '../../../testing/deferred'
import { type PollOptions, usePoll } from './usePoll'

/**
 * Strict mode runs the effects of a new component twice, so a hook that read at each run would
 * show one read too many.
 */
const STRICT = { wrapper: StrictMode }
/**
 * The next turn lies beyond the end of a test, so a second read must have another cause.
 */
const RARELY = { intervalMs: 60_000 }
const OFTEN = { intervalMs: 10 }

test.each([
  ['a poll', RARELY, true],
  ['a single read', {}, false],
])('%s reads once on mount, and its refresh is never marked', async (_, options, isMarked) => {
  const unit = slowUnit()
  const { result, act } = await unit.watch(options)
  await unit.answer(0, 'first')
  await expect.poll(() => result.current.data).toEqual(['first'])

  // `void` keeps `act` from waiting for the refresh, which cannot end before the answer given
  // below.
  await act(() => void result.current.refresh())
  expect(result.current.isRefreshing).toBe(true)
  await unit.answer(1, 'second')
  await expect.poll(() => result.current).toMatchObject({ data: ['second'], isRefreshing: false })
  expect(unit.marks()).toEqual([isMarked, false])
})

test('reads nothing without a key, and at once for each new one', async () => {
  const unit = slowUnit()
  const { result, rerender } = await renderHook(
    (name?: string) => usePoll(name ? [unit.key, name] : null, unit.read, RARELY),
    STRICT,
  )
  // Without a key a refresh still resolves, but sends nothing.
  await result.current.refresh()
  expect(unit.marks()).toEqual([])

  for (const [turn, name] of ['a', 'b'].entries()) {
    await rerender(name)
    await unit.answer(turn, name)
    await expect.poll(() => result.current).toMatchObject({ data: [name], isRefreshing: false })
  }
  // Going back to `a` shows its cached answer at once while a third read runs, which is left
  // unanswered.
  await rerender('a')
  expect(result.current).toMatchObject({ data: ['a'], isRefreshing: true })
  expect(unit.marks()).toHaveLength(3)
})

test('a unit in the key is read anew at another address, but not for a new name or mark', async () => {
  // The answer is the name in the record that the read was given, so the data tells which record
  // that was.
  const read = vi.fn(async ([, unit]: readonly [string, UnitRecord]) => unit.unit_name)
  const key = crypto.randomUUID()
  const url = 'http://10.0.0.2/xml.cgi'
  const network = { addr: '2', name: 'Cellar', ip: '10.0.0.3', online: '0' }
  const annex: UnitRecord = { unit_addr: '1', url, unit_name: 'Annex', refrig: '1', unit: network }
  const { result, act, rerender } = await renderHook(
    (unit: UnitRecord = annex) => usePoll([key, unit], read),
    STRICT,
  )
  await expect.poll(() => result.current.data).toBe('Annex')

  // Everything changes but `unit_addr` and `url`, even the nested record, so the key stays the
  // same and nothing is read. The refresh must still hand over the newest record, hence "Bakery".
  const cellar = { ...network, name: 'Cold store', online: '1' }
  const renamed = { ...annex, unit_name: 'Bakery', refrig: '2', unit: cellar }
  await rerender(renamed)
  expect(result.current).toMatchObject({ data: 'Annex', isRefreshing: false })
  await act(() => result.current.refresh())
  expect(result.current.data).toBe('Bakery')
  expect(read).toHaveBeenCalledTimes(2)

  // Another URL makes another key, and so the third read.
  await rerender({ ...renamed, url: 'http://10.0.0.9/xml.cgi' })
  await expect.poll(() => result.current.data).toBe('Bakery')
  expect(read).toHaveBeenCalledTimes(3)
})

test.each([
  [60_000, 1],
  [1, 2],
])('with answers fresh for %d ms, two visits make %d reads', async (freshForMs, reads) => {
  const unit = slowUnit()
  const first = await unit.watch({ freshForMs })
  await unit.answer(0, 'first')
  // The answer has to be more than 1 ms old before the second visit, or the case of 1 ms could
  // still find it fresh. Until there is a `readAt` the difference is `NaN`, which never passes, so
  // the check goes on waiting.
  await expect.poll(() => Date.now() - Number(first.result.current.readAt)).toBeGreaterThan(1)
  await first.unmount()

  const second = await unit.watch({ freshForMs })
  await expect.poll(() => second.result.current.isRefreshing).toBe(reads > 1)
  expect(unit.marks()).toHaveLength(reads)
})

test('a second visit reads again, and only a good answer moves the time', async () => {
  const unit = slowUnit()
  const first = await unit.watch(RARELY)
  await unit.answer(0, 'old')
  await expect.poll(() => first.result.current.readAt).toBeDefined()
  const { readAt, data } = first.result.current
  await first.unmount()

  const { result, act } = await unit.watch(RARELY)
  expect({ ...result.current }).toMatchObject({ data, readAt, isRefreshing: true })
  // A failed answer leaves both the data and its time as they were, and only adds the error.
  await unit.answer(1, new Error('away'))
  await expect.poll(() => result.current.isRefreshing).toBe(false)
  expect({ ...result.current }).toMatchObject({ data, readAt, error: new Error('away') })

  await act(() => void result.current.refresh())
  await unit.answer(2, 'old')
  await expect.poll(() => result.current.readAt).toBeGreaterThan(Number(readAt))
  expect(result.current.error).toBeUndefined()
  // The last answer is a new list with equal content, yet the caller keeps the object it had.
  expect(result.current.data).toBe(data)
})

test('polls through errors, marked also beside a reader that is not', async () => {
  const unit = slowUnit()
  // This reader sends the first read, unmarked, and the poll beside it shares that read instead of
  // sending its own. So the marks begin with one `false`, and the later turns are the poll's.
  await unit.watch({})
  const { result } = await unit.watch(OFTEN)
  const failure = new Error('away')
  for (const turn of [0, 1, 2]) await unit.answer(turn, failure)
  await unit.answer(3, 'back')
  await expect.poll(() => result.current).toMatchObject({ data: ['back'], error: undefined })
  await unit.answer(4, 'and on')
  // With turns 10 ms apart a sixth read may already be under way, so only the first five are
  // compared.
  expect(unit.marks().slice(0, 5)).toEqual([false, true, true, true, true])
})

test('when the computer finds its network again, all is read but what is read only once', async () => {
  const units: ReturnType<typeof slowUnit>[] = []
  for (const options of [{ skipsRetries: true }, {}, RARELY]) {
    const unit = slowUnit()
    const { result } = await unit.watch(options)
    await unit.answer(0, 'first')
    await expect.poll(() => result.current.data).toBeDefined()
    units.push(unit)
  }
  // Each unit has had its first answer by now, so the counts go from 1 to 2 where the event leads
  // to a new read.
  for (const event of ['offline', 'online']) dispatchEvent(new Event(event))
  await expect.poll(() => units.map((unit) => unit.marks().length)).toEqual([1, 2, 2])
})

test('a hung read that fails after a good refresh shows no failure', async () => {
  const unit = slowUnit()
  const { result, act } = await unit.watch(RARELY)
  // This starts read 1 while read 0 still hangs; the older one then fails last and must not
  // replace the good answer.
  await act(() => void result.current.refresh())
  await unit.answer(1, 'good')
  await act(() => unit.answer(0, new Error('too late')))
  expect(result.current).toMatchObject({ data: ['good'], error: undefined })
})

test('an equal answer draws nothing for a caller that does not look at the time', async () => {
  const unit = slowUnit()
  const drawn = vi.fn()
  await renderHook(() => drawn(usePoll([unit.key], unit.read, OFTEN).data), STRICT)
  await unit.answer(0, 'same')
  await expect.poll(() => drawn.mock.lastCall).toEqual([['same']])

  // Forgets the drawings up to the first answer. The next three answers are new lists with equal
  // content, and none may cause another.
  drawn.mockClear()
  for (const turn of [1, 2, 3]) await unit.answer(turn, 'same')
  expect(drawn).not.toHaveBeenCalled()
})

/** Answers each read when it is told to. */
function slowUnit() {
  const reads: (ReturnType<typeof deferred<string[]>> & { isBackground: boolean })[] = []
  const key = crypto.randomUUID()
  function read(_: unknown, isBackground: boolean) {
    const outcome = deferred<string[]>()
    reads.push({ ...outcome, isBackground })
    return outcome.promise
  }
  return {
    read,
    key,
    marks: () => reads.map(({ isBackground }) => isBackground),
    watch: (options: PollOptions) => renderHook(() => usePoll([key], read, options), STRICT),
    // Waits until the read has been sent, so a test may name a turn that is still to come. A text
    // arrives as a list with one entry, an `Error` as a rejection. The hook may not have taken the
    // answer yet when this returns, which is why callers poll for the result.
    async answer(turn: number, outcome: string | Error) {
      await expect.poll(() => reads[turn]).toBeDefined()
      if (outcome instanceof Error) reads[turn]?.reject(outcome)
      else reads[turn]?.resolve([outcome])
    },
  }
}
