import { SWRConfig } from 'swr'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { nextTask } from '@/lib/pause'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { LoadState } from '@/unit/site/unitsState'
import { deferred } from '../../../testing/deferred'
import { UnitsDispatchContext, UnitsStateContext } from './UnitProvider'
import { useUnitPolls } from './useUnitPolls'

vi.mock('@/lib/pause', { spy: true })
afterEach(() => vi.mocked(nextTask).mockClear())

const UNITS = Array.from({ length: 60 }, (_, place) => ({ unit_addr: `${place}` }) as UnitRecord)
const SITE = {
  units: UNITS,
  loadState: LoadState.DONE,
  failedNetworks: [],
  unauthorizedNetworks: [],
}

/** Gives what is drawn, and the calls that change the key and pause. */
async function poll(read: (purpose: string, address: string) => Promise<object>) {
  const shown = { answerCount: 0, refreshers: new Set<() => Promise<void>>() }
  function Reader({ purpose, isPaused }: { purpose: string; isPaused: boolean }) {
    const { answers, pollers, refresh } = useUnitPolls(
      [purpose],
      ([purpose, { unit_addr }]) => read(purpose, unit_addr),
      { intervalMs: 50, isPaused },
    )
    shown.answerCount = answers.size
    shown.refreshers.add(refresh)
    return pollers
  }
  const cache = new Map()
  const draw = (purpose: string, isPaused = false) => (
    <SWRConfig value={{ provider: () => cache }}>
      <UnitsDispatchContext value={() => {}}>
        <UnitsStateContext value={SITE}>
          <Reader purpose={purpose} isPaused={isPaused} />
        </UnitsStateContext>
      </UnitsDispatchContext>
    </SWRConfig>
  )
  const { rerender } = await render(draw('first'))
  return {
    shown,
    change: (purpose: string) => rerender(draw(purpose)),
    pause: (isPaused: boolean) => rerender(draw('first', isPaused)),
  }
}

test('sixty units that answer at once break off no update, and are all polled on', async () => {
  const onError = vi.fn((event: Event) => event.preventDefault())
  addEventListener('unhandledrejection', onError)
  onTestFinished(() => removeEventListener('unhandledrejection', onError))

  const reads = new Map(UNITS.map(({ unit_addr }) => [unit_addr, 0]))
  const { shown } = await poll(async (_, address) => {
    const count = (reads.get(address) ?? 0) + 1
    reads.set(address, count)
    return { count }
  })
  await expect.poll(() => Math.min(...reads.values()), { timeout: 10_000 }).toBeGreaterThan(9)
  expect(shown.answerCount).toBe(UNITS.length)
  expect(onError).not.toHaveBeenCalled()
})

test('an answer that is still to be drawn when the key changes is not shown for the new one', async () => {
  const [drawing, secondAnswer] = [deferred(), deferred<object>()]
  vi.mocked(nextTask).mockReturnValueOnce(drawing.promise)
  const { shown, change } = await poll(async (purpose, address) => {
    if (purpose === 'first') return {}
    return address === '0' ? secondAnswer.promise : new Promise(() => {})
  })
  await expect.poll(() => nextTask).toHaveBeenCalled()
  await change('second')
  drawing.resolve()
  secondAnswer.resolve({})
  await expect.poll(() => shown.answerCount).toBe(1)
})

test('a pause changes nothing that a caller holds, or each would keep the memory of the one before', async () => {
  const { shown, pause } = await poll(async () => ({}))
  for (const isPaused of [true, false]) {
    await expect.poll(() => shown.answerCount).toBe(UNITS.length)
    await pause(isPaused)
  }
  await expect.poll(() => shown.answerCount).toBe(UNITS.length)
  expect(shown.refreshers.size).toBe(1)
})
