import { SWRConfig } from 'swr'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { sessionStore } from '@/lib/stores'
import { ModalProvider } from '@/runtime/modals/ModalProvider'
import { useModal } from '@/runtime/modals/useModal'
import { AppStateProvider } from '@/runtime/session/AppStateProvider'
import { AuthProvider } from '@/runtime/session/AuthProvider'
import { UnitProvider } from '@/runtime/site/UnitProvider'
import { useGraphicValues } from './useGraphicValues'

const USER = { user: 'Supervisor', password: 'secret', authtype: '4194303', language: 'English' }
const [A, B, C] = ['misc_0-2-1-0-0-0-0', 'misc_0-2-2-0-0-0-0', 'misc_0-2-3-0-0-0-0']
const LONGEST_TURN = 7500

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  sessionStore.clear()
})

test('a poll replaces only what changed, and a failed one nothing', async () => {
  const { unit, result, shown, turnUntil } = await watch([A, B])
  await expect.poll(shown).toEqual(['1.0 alarm', '2.0'])
  const before = result.current

  const reads = unit.valueReads
  await turnUntil(() => unit.valueReads > reads + 1)
  expect(result.current.parametersData).toBe(before.parametersData)
  expect(result.current.answeredIds).toBe(before.answeredIds)

  unit.values[2] = '2.5'
  await turnUntil(() => shown()[1] === '2.5')
  expect(result.current.parametersData[0]).toBe(before.parametersData[0])

  for (const action of ['read_sensor', 'alarm_summary']) {
    unit.failing = action
    await turnUntil(() => result.current.unreadUnits.length)
    expect(shown()).toEqual(['1.0 alarm', '2.5'])
    unit.failing = ''
    await turnUntil(() => !result.current.unreadUnits.length)
  }
})

test('under a dialog nothing is read, and values and warning stay', async () => {
  const { unit, result, rerender, shown, turnUntil } = await watch([A, B])
  await expect.poll(shown).toEqual(['1.0 alarm', '2.0'])
  unit.failing = 'read_sensor'
  await turnUntil(() => result.current.unreadUnits.length)

  result.current.openModal()
  await rerender([A, B])
  const reads = unit.valueReads
  Object.assign(unit, { failing: '', values: { 1: '7.0' } })
  await vi.advanceTimersByTimeAsync(3 * LONGEST_TURN)
  expect(unit.valueReads).toBe(reads)
  expect(shown()).toEqual(['1.0 alarm', '2.0'])
  expect(result.current.unreadUnits).toHaveLength(1)

  result.current.closeModal()
  await expect.poll(shown).toEqual(['7.0 alarm'])
  expect(result.current.unreadUnits).toEqual([])
})

test('with other ids the remaining points keep their values, and no cached one comes back', async () => {
  const { unit, result, rerender, shown } = await watch([A, B])
  await expect.poll(shown).toEqual(['1.0 alarm', '2.0'])

  let release = unit.hold()
  await rerender([B, C])
  expect(shown()).toEqual(['2.0'])
  expect(result.current.answeredIds.has(C)).toBe(false)
  release()
  await expect.poll(() => result.current.answeredIds.has(C)).toBe(true)
  expect(shown()).toEqual(['2.0'])

  release = unit.hold()
  unit.values[1] = '9.0'
  await rerender([A, B])
  expect(shown()).toEqual(['2.0'])
  release()
  await expect.poll(shown).toEqual(['9.0 alarm', '2.0'])

  // Nor after a time in which the view had no point of this unit.
  await rerender([])
  unit.hold()
  await rerender([A, B])
  expect(shown()).toEqual([])
})

test('a unit that takes 25 s for a read is awaited, and one that hangs is named', async () => {
  const { unit, result, shown, turnUntil } = await watch([A, B])
  const release = unit.hold()
  await turnUntil(() => unit.valueReads)
  await vi.advanceTimersByTimeAsync(25_000)
  expect([result.current.answeredIds.size, result.current.unreadUnits]).toEqual([0, []])
  release()
  await expect.poll(shown).toEqual(['1.0 alarm', '2.0'])

  unit.hold()
  await turnUntil(() => result.current.unreadUnits.length)
  expect(result.current.staleIds).toEqual(new Set([A, B]))
})

async function watch(firstIds: string[]) {
  const unit = answerAsUnit()
  const cache = new Map()
  const result = {} as { current: ReturnType<typeof useWatched> }
  function useWatched(ids: string[]) {
    const [openModal, closeModal] = useModal(() => null)
    return { ...useGraphicValues([...ids], true), openModal, closeModal }
  }
  function Watcher({ ids }: { ids: string[] }) {
    result.current = useWatched(ids)
    return result.current.pollers
  }
  const draw = (ids: string[]) => (
    <SWRConfig value={{ provider: () => cache }}>
      <AppStateProvider presetState={{ xmlBackendIp: '127.0.0.1' }}>
        <AuthProvider user={USER}>
          <UnitProvider>
            <ModalProvider>
              <Watcher ids={ids} />
            </ModalProvider>
          </UnitProvider>
        </AuthProvider>
      </AppStateProvider>
    </SWRConfig>
  )
  const screen = await render(draw(firstIds))
  const rerender = (ids: string[]) => screen.rerender(draw(ids))
  const shown = () => {
    const { parametersData, alarms } = result.current
    return parametersData.map(({ id, value }) => (id && alarms.has(id) ? `${value} alarm` : value))
  }
  const turnUntil = (isSo: () => unknown) =>
    expect.poll(async () => isSo() || !(await vi.advanceTimersByTimeAsync(1000))).toBeTruthy()
  return { result, rerender, unit, shown, turnUntil }
}

/** The simulated site runs in Node only; the reads themselves are tested against it there. */
function answerAsUnit() {
  let held = Promise.resolve()
  const unit = {
    /** By node. */
    values: { 1: '1.0', 2: '2.0' } as Record<string, string>,
    valueReads: 0,
    failing: '',
    hold() {
      let release = () => {}
      held = new Promise((resolve) => {
        release = resolve
      })
      return release
    },
  }
  const answers: Record<string, string> = {
    read_units: `<unit_addr>0</unit_addr><software>G09.000.141</software>
      <unit addr="0" ip="127.0.0.1" port="80"/><unit_internet addr="0" ip="0" port="0"/>`,
    alarm_summary: '<active><ref>1</ref></active>',
    alarm_detail_group: '<alm ref="1" unitNumber="0" nodetype="2" node="1" mod="0" point="0"/>',
  }
  vi.spyOn(window, 'fetch').mockImplementation(async (_, request) => {
    const command = decodeURIComponent(String(request?.body))
    const action = /action="(\w+)"/.exec(command)?.[1] ?? 'none'
    if (action === 'read_sensor') {
      unit.valueReads += 1
      await held
    }
    if (action === unit.failing) throw new TypeError('Failed to fetch')
    const sensors = Object.entries(unit.values)
      .filter(([node]) => command.includes(`node="${node}"`))
      .map(([node, value]) => `<sensor node="${node}" parval="${value}"/>`)
    return new Response(`<resp error="0">${answers[action] ?? sensors.join('')}</resp>`)
  })
  return unit
}
