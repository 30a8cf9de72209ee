/*
 * Renders the history plot in a browser while fetch is replaced by fixed XML answers. The
 * providers supply a backend address, a user and one unit, and each request is recorded as decoded
 * text, from which the tests tell what was read.
 */
import { SWRConfig } from 'swr'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { sessionStore } from '@/lib/stores'
import { AppStateProvider } from '@/runtime/session/AppStateProvider'
import { AuthProvider } from '@/runtime/session/AuthProvider'
import { UnitProvider } from '@/runtime/site/UnitProvider'
import { EquipmentHistoryPlot } from './EquipmentHistoryPlot'

const USER = { user: 'Supervisor', password: 'secret', authtype: '4194303', language: 'English' }
/**
 * Its addr 0 is also the host of DEVICE. The plot looks its unit up by that address and draws
 * nothing without one.
 */
const UNIT = `<resp error="0" unit_addr="0" software="G09.000.141">
  <unit addr="0" ip="127.0.0.1" port="80"/><unit_internet addr="0" ip="0" port="0"/></resp>`
/**
 * The vid 2737 of the first test belongs to hist_index 5, so a read of index 4 would be one of the
 * wrong point.
 */
const LOGGED = `<resp error="0" total_points="2">
  <history_cfg hist_index="4" vid="2532" name="Island: Air A"/>
  <history_cfg hist_index="5" vid="2737" name="Island: Air B"/></resp>`
const SAMPLES = `<resp error="0" unit="K" real_sample_rate="120" current_time="1240">
  <starttime epoch="1000"/><data><y>2</y><y>4</y></data></resp>`
const DEVICE = { host: '0', name: 'Island', online: '1' }

afterEach(() => {
  vi.restoreAllMocks()
  sessionStore.clear()
})

test("a graphic view's small panel draws its one parameter, once", async () => {
  const commands = answerAsUnit(LOGGED)
  await draw(
    <EquipmentHistoryPlot device={DEVICE} isSmall param={{ vid: '2737', name: 'Air B' }} />,
  )
  // Commands without an index yield an empty array, which flatMap drops, so the list holds just
  // the indexes read, in order.
  const reads = () => commands.flatMap((command) => /hist_index="(\d+)"/.exec(command)?.[1] ?? [])
  // The probe, the main read, and that of section B.
  await expect.poll(reads).toEqual(['5', '5', '5'])
  await expect.element(page.getByText('Air B Unit:K')).toBeVisible()
  // The icon of a full-size chart measures 48 pixels by itself, so a narrower button proves the
  // compact size.
  expect(page.getByRole('button', { name: 'Back' }).element().clientWidth).toBeLessThan(48)
})

test('a record that logs nothing and stands in no tree has no section', async () => {
  const commands = answerAsUnit('<resp error="0" total_points="0"/>')
  const { container } = await draw(<EquipmentHistoryPlot device={DEVICE} />)
  // The container is also empty before the units are known, so the test first waits until the
  // configuration has been asked for.
  await expect.poll(() => commands.join()).toMatch('read_device_history_cfg')
  await expect.element(container).toBeEmptyDOMElement()
})

/** The simulated site runs in Node only; the reads themselves are tested against it there. */
function answerAsUnit(logged: string) {
  const commands: string[] = []
  vi.spyOn(window, 'fetch').mockImplementation(async (_, request) => {
    const command = decodeURIComponent(String(request?.body))
    commands.push(command)
    if (command.includes('read_units')) return new Response(UNIT)
    // A response body can be read only once, so each request gets a new Response.
    return new Response(command.includes('history_cfg') ? logged : SAMPLES)
  })
  return commands
}

/**
 * The new Map gives each render an empty request cache, so that no test is served the answers of
 * another.
 */
function draw(plot: React.ReactNode) {
  return render(
    <SWRConfig value={{ provider: () => new Map() }}>
      <AppStateProvider presetState={{ xmlBackendIp: '127.0.0.1' }}>
        <AuthProvider user={USER}>
          <UnitProvider>{plot}</UnitProvider>
        </AuthProvider>
      </AppStateProvider>
    </SWRConfig>,
  )
}
