/*
 * Mounts the configuration body under the providers it needs, with `fetch` replaced by a small
 * unit that answers in XML. A test first calls `open`, which draws the screen and returns the ids
 * of the lists asked for, and then clicks through the menu and checks the path and the list shown.
 * The answers follow from the id alone, so the expected paths can be worked out from `answerFor`.
 */
import { Link, MemoryRouter, useLocation } from 'react-router'
import { SWRConfig } from 'swr'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ThemeProvider } from '@/design/foundation/theme/ThemeProvider'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { sessionStore } from '@/lib/stores'
import { EquipmentProvider } from '@/runtime/equipment/EquipmentProvider'
import { AppStateProvider } from '@/runtime/session/AppStateProvider'
import { AuthProvider } from '@/runtime/session/AuthProvider'
import { UnitProvider } from '@/runtime/site/UnitProvider'
import { useSelectedUnit } from '@/runtime/site/useSelectedUnit'
import { ConfigurationBody, type ConfigurationBodyProps } from './ConfigurationBody'

// The configuration page has its flows. These are the other roots that the body serves.

afterEach(() => {
  // Puts the real `fetch` back and empties the session store, so that no test starts with what
  // another left.
  vi.restoreAllMocks()
  sessionStore.clear()
})

const entry = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * A memory router leaves the browser's address alone, so the path is read from the paragraph that
 * `Screen` draws.
 */
const path = () => page.getByTestId('path').element().textContent

test('the alarm status names its root in the path, and returns to its entry', async () => {
  await open({ route: '/alarms/status', rootMenuId: '20027' })
  await expect.element(page.getByText('List 20027-0')).toBeVisible()
  await expect.poll(path).toBe('/alarms/status/20027/20027-0')

  // The second entry, 20027-1, opens table 20030, whose second link is 20030-1.
  await entry('Second').click()
  await page.getByRole('link', { name: 'Second' }).click()
  await expect.element(page.getByText('List 20030-1')).toBeVisible()
  expect(path()).toBe('/alarms/status/20027/20027-1/20030-1')

  // The link names no entry. The alarm status then takes the last one, 20027-1, instead of the
  // first, and goes down to its first tab, 20030-0.
  await page.getByRole('link', { name: 'Start' }).click()
  await expect.poll(path).toBe('/alarms/status/20027/20027-1/20030-0')
})

test('the information tells when its list was read, and asks no list of its own pane', async () => {
  const updateTime = vi.fn()
  // The date is built from local parts, so the expected clock time holds in any time zone.
  const asked = await open({
    route: '/info/unit',
    rootMenuId: '20105',
    ownPanes: new Map([['20105-2', ({ unit }) => `Pane of ${unit.software}`]]),
    updateTimeByMenuId: { '20105-0': new Date(2024, 2, 5, 9, 8, 7).getTime() },
    updateTime,
  })
  await expect.element(page.getByText(/^Updated: 09:08:07/)).toBeVisible()
  await expect.poll(() => updateTime.mock.lastCall).toEqual(['20105-0', expect.any(Number)])

  await entry('Third').click()
  await expect.element(page.getByText('Pane of G09.000.141')).toBeVisible()
  // `asked` is the very array that the mock goes on filling, so it includes requests made after
  // `open` returned.
  expect(asked).not.toContain('20105-2')
})

type Inputs = Omit<ConfigurationBodyProps, 'unit' | 'onUnitSelection' | 'writeAccess'>

/** Gives the ids of the lists that the unit is asked for. */
async function open(inputs: Inputs & { route: string }) {
  const asked: string[] = []
  vi.spyOn(window, 'fetch').mockImplementation(async (_, request) => {
    // The space before the name keeps it from matching the end of a longer attribute name.
    const text = decodeURIComponent(String(request?.body))
    const field = (name: string) => text.match(` ${name}="(.*?)"`)?.[1]
    // Table 20027 with index 1 gives '20027-1'; an empty or absent index is dropped and gives
    // '20027'. A request with neither gives '', and is answered with the unit.
    const id = [field('tableaddress'), field('index')].filter(Boolean).join('-')
    asked.push(id)
    return new Response(`<resp error="0">${id ? answerFor(id) : UNIT}</resp>`)
  })
  // Each call gets a new cache map, so no answer is reused from an earlier test.
  await render(
    <ThemeProvider theme={defaultTheme}>
      <SWRConfig value={{ provider: () => new Map() }}>
        <AppStateProvider presetState={{ xmlBackendIp: '127.0.0.1' }}>
          <AuthProvider user={{ user: 'Supervisor', password: 'secret', authtype: '64' }}>
            <MemoryRouter initialEntries={[inputs.route]}>
              <UnitProvider>
                <Screen {...inputs} />
              </UnitProvider>
            </MemoryRouter>
          </AuthProvider>
        </AppStateProvider>
      </SWRConfig>
    </ThemeProvider>,
  )
  return asked
}

/**
 * A component of its own, because its hooks need the providers above it. The fixed height gives
 * the body's height of 100% something to refer to.
 */
function Screen(inputs: Inputs & { route: string }) {
  const [unit, selectUnit] = useSelectedUnit()
  return (
    <EquipmentProvider>
      <Link to={inputs.route}>Start</Link>
      <p data-testid="path">{useLocation().pathname}</p>
      <div style={{ height: 600 }}>
        <ConfigurationBody {...inputs} unit={unit} onUnitSelection={selectUnit} writeAccess />
      </div>
    </EquipmentProvider>
  )
}

const UNIT = `<unit_addr>0</unit_addr><software>G09.000.141</software>
  <unit addr="0" ip="127.0.0.1" port="80"/><unit_internet addr="0" ip="0" port="0"/>`

/** Every table has the same three entries, and the alarm status' second opens another. */
function answerFor(id: string) {
  // '20027' has no hyphen and gives three tabs; '20027-1' is swapped for '20030' and gives three
  // more; '20030-1' keeps its hyphen and gives a list with one row.
  const table = id === '20027-1' ? '20030' : id
  if (table.includes('-')) return `<items><l li="0" name="List ${id}" ef="0" eda="0"/></items>`
  const tabs = ['First', 'Second', 'Third'].map(
    (label, index) => `<tabitem index="${index}" label="${label}" combo="0" configuretype="0"/>`,
  )
  return `<tableaddress>${table}</tableaddress><items>${tabs.join('')}</items>`
}
