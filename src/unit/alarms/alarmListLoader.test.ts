import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { UnitRecord } from '../site/unitRecord'
import { ALARM_PATIENCE_MS, createAlarmListLoader } from './alarmListLoader'
import type { AlarmRecord } from './alarms'

const MAIN = { unit_addr: '0' } as UnitRecord
const ANNEX = { unit_addr: '1' } as UnitRecord

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => String(first + index))
const describeAll = async (refs: string[]) => refs.map((ref) => ({ ref, name: `Alarm ${ref}` }))

/** With pages of two rows. */
function setUp(answer: (refs: string[], unit: UnitRecord) => Promise<AlarmRecord[]> = describeAll) {
  const asked: string[] = []
  const loader = createAlarmListLoader((unit, refs) => {
    asked.push(refs.join(' '))
    return answer(refs, unit)
  })
  return {
    loader,
    rows: () =>
      loader
        .getState()
        .alarms.map(({ ref }) => ref)
        .join(' '),
    /** Gives the pages that this asks for. */
    async show(main: string[], annex: string[] = [], page = 0) {
      asked.length = 0
      const refsByUnit = new Map([[MAIN, main]]).set(ANNEX, annex)
      loader.show({ refsByUnit, pageSize: 2, page })
      await vi.advanceTimersByTimeAsync(0)
      return [...asked]
    },
  }
}

test("only the rows within reach are read, once, and every unit's newest are among them", async () => {
  const { show, rows } = setUp()
  const [main, annex] = [range(1, 9), range(81, 99)]
  expect(await show(main, annex)).toEqual(['9 8', '99 98', '97 96', '95 94', '93 92'])
  expect(rows()).toBe('99 98 97 96 95 94 93 92 9 8')
  expect(await show(main, annex)).toEqual([])
  expect(await show(main, annex, 2)).toEqual(['91 90', '89 88'])
})

test('a changed list of the same length loses the old alarm and gains the new, also far down', async () => {
  const { show, rows } = setUp()
  await show([...range(1, 2), ...range(4, 14)], [], 9)
  const asked = await show(range(1, 13))
  expect(rows()).toBe(range(1, 13).reverse().join(' '))
  expect(asked).toEqual(['13 12', '11 10', '9 8', '7 6', '3'])
})

test.each([
  ['fails', 0, () => Promise.reject(new Error('Away'))],
  ['hangs', ALARM_PATIENCE_MS, () => new Promise<never>((_, fail) => setTimeout(fail, 30_000))],
])('a unit that %s is named, gives its place to the others, and returns', async (_, wait, fail) => {
  let isAway = true
  const { loader, show, rows } = setUp((refs, unit) =>
    unit === ANNEX && isAway ? fail() : describeAll(refs),
  )
  await show(range(1, 5), range(81, 99))
  expect(rows()).toMatch(/^5 4/)

  await vi.advanceTimersByTimeAsync(wait)
  expect(rows()).toBe('5 4 3 2 1')
  expect(loader.getState()).toMatchObject({
    failingUnits: [ANNEX],
    isLoading: false,
    reachableCount: 5,
  })

  isAway = false
  await vi.advanceTimersByTimeAsync(40_000)
  expect(rows()).toMatch(/^99 .* 92 5 /)
  expect(loader.getState()).toMatchObject({ failingUnits: [], reachableCount: 24 })
})

test('a list that is closed stops trying', async () => {
  const read = vi.fn(() => Promise.reject(new Error('Away')))
  const { loader, show } = setUp(read)
  await show(['1'])
  loader.pause()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(read).toHaveBeenCalledOnce()
})

test('an alarm that its unit does not describe has a row all the same', async () => {
  const { loader, show } = setUp(async () => [])
  expect(await show([], ['7'])).toEqual(['7'])
  expect(loader.getState().alarms).toEqual([{ ref: '7', unitNumber: '1' }])
})
