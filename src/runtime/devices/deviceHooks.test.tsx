import type { ReactNode } from 'react'
import { SWRConfig } from 'swr'
import { afterEach, expect, test, vi } from 'vitest'
import { render, renderHook } from 'vitest-browser-react'
import { sessionStore } from '@/lib/stores'
import { ComboCode } from '@/unit/devices/enumerations'
import { AppStateProvider } from '../session/AppStateProvider'
import { AuthProvider } from '../session/AuthProvider'
import { UnitProvider, useUnit } from '../site/UnitProvider'
import { useDevicesByCombo } from './useDevicesByCombo'
import { useDevicesByType, useUnitDevices } from './useDevicesByType'

const USER = { user: 'Supervisor', password: 'secret', authtype: '4194303', language: 'English' }
const UNIT = `<resp error="0" unit_addr="0" software="G09.000.141" miscro="1">
  <unit addr="0" ip="127.0.0.1" port="80"/><unit_internet addr="0" ip="0" port="0"/></resp>`
const POINTS = `<resp error="0">
  <device host="0" name="Door" type="RO" nodetype="1" node="3" addr="03-1.1"/>
  <device host="0" name="Spare" type="SI" nodetype="2" node="0" addr="00-0.0"/></resp>`

afterEach(() => {
  vi.restoreAllMocks()
  sessionStore.clear()
})

test('the tree leaves out unaddressed points, and stays the same object for the same data', async () => {
  const unit = answerAsUnit()
  const result = {} as { current: ReturnType<typeof useDevicesByType> }
  function Reader() {
    result.current = useDevicesByType('misc', { intervalMs: 60_000 })
    return result.current.pollers
  }
  await render(<Reader />, { wrapper: Site })
  async function refetch() {
    await result.current.refetchDevices()
    await expect.poll(() => result.current.poll.isRefreshing).toBe(false)
  }
  await expect
    .poll(() => result.current.devicesByType.map(({ name }) => name))
    .toEqual(['Relays', 'Door'])
  const { groupedDevices, devicesByType } = result.current
  expect(devicesByType[0]).not.toHaveProperty('items')

  await refetch()
  expect(result.current.groupedDevices).toBe(groupedDevices)
  expect(unit.reads.map((read) => read.includes('session_update="no"'))).toEqual([true, false])

  unit.points = POINTS.replace('Door', 'Gate')
  await refetch()
  await expect.poll(() => result.current.devicesByType[1]?.name).toBe('Gate')
})

test('a selector reads only for a combo that has devices', async () => {
  const unit = answerAsUnit()
  const { result, rerender } = await renderHook(
    (combo: string = ComboCode.COMBO_UNITS) => {
      const [unit] = useUnit().units
      return { unit, ...useDevicesByCombo({ unit, combo }) }
    },
    { wrapper: Site },
  )
  await expect.poll(() => result.current.unit).toBeDefined()
  expect(result.current).toMatchObject({ devices: [], isLoading: false })

  await rerender(ComboCode.COMBO_MIS_RO)
  await expect.poll(() => result.current.devices).toMatchObject([{ name: 'Door', comboindex: 0 }])
  expect(unit.reads).toHaveLength(1)
})

test("a unit's devices stay while it is read again for another number of them", async () => {
  const unit = answerAsUnit()
  const { result, rerender } = await renderHook(
    (miscro: string = '1') => {
      const [unit] = useUnit().units
      return useUnitDevices('misc', unit && { ...unit, miscro })
    },
    { wrapper: Site },
  )
  await expect.poll(() => result.current.poll.data).toHaveLength(2)
  const { groupedDevices } = result.current

  await rerender('2')
  expect(result.current.poll.data).toBeUndefined()
  expect(result.current.groupedDevices).toBe(groupedDevices)
  await expect.poll(() => result.current.poll.data).toHaveLength(2)
  expect(unit.reads).toHaveLength(2)
})

/** The simulated site runs in Node only; the reads themselves are tested against it there. */
function answerAsUnit() {
  const unit = { points: POINTS, reads: [] as string[] }
  vi.spyOn(window, 'fetch').mockImplementation(async (_, request) => {
    // It has no metadata.
    if (!request?.body) return new Response(null, { status: 404 })
    const command = decodeURIComponent(String(request.body))
    if (command.includes('read_units')) return new Response(UNIT)
    unit.reads.push(command)
    return new Response(unit.points)
  })
  return unit
}

function Site({ children }: { children: ReactNode }) {
  return (
    <SWRConfig value={{ provider: () => new Map() }}>
      <AppStateProvider presetState={{ xmlBackendIp: '127.0.0.1' }}>
        <AuthProvider user={USER}>
          <UnitProvider>{children}</UnitProvider>
        </AuthProvider>
      </AppStateProvider>
    </SWRConfig>
  )
}
