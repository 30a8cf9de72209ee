/*
 * Runs the device's settings view in a real browser against a simulated unit that replaces
 * window.fetch. Each test calls answerAsUnit() before it renders DevicePage, then works the page
 * as a user would and checks both the screen and the log of commands sent. The unit object is
 * shared with the running page: a test changes its groups, held reply or refused action midway,
 * and the next answers follow. Values on screen encode what was asked for, so a wrong node, group
 * or page shows up as a wrong number.
 */
import { useState } from 'react'
import { MemoryRouter, useLocation } from 'react-router'
import { SWRConfig } from 'swr'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ThemeProvider } from '@/design/foundation/theme/ThemeProvider'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { sessionStore } from '@/lib/stores'
import { EquipmentProvider } from '@/runtime/equipment/EquipmentProvider'
import en from '@/runtime/messages/en.json'
import { AppStateProvider } from '@/runtime/session/AppStateProvider'
import { AuthProvider } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { UnitProvider, useUnit } from '@/runtime/site/UnitProvider'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { deferred } from '../../../testing/deferred'
import { FixedFlags } from '../../../testing/FixedFlags'
import { DeviceConfigurationView } from './DeviceConfigurationView'

const USER = { user: 'Supervisor', password: 'secret', authtype: '4194303', language: 'eng' }
const DEVICE = {
  host: '0',
  deviceType: 'misc',
  type: 'SI',
  comboindex: 0,
  nodetype: '2',
  node: '7',
  mod: '1',
  point: '1',
  bpidx: '5',
  combo: '17',
}

// Puts the real fetch back and empties the session store, so that no test starts with the unit or
// session of another.
afterEach(() => {
  vi.restoreAllMocks()
  sessionStore.clear()
})

/**
 * Gives one string for each tab strip, so two columns yield two entries and a single column yields
 * one.
 */
const tabNames = () =>
  page
    .getByRole('tablist')
    .all()
    .map((strip) =>
      strip
        .getByRole('tab')
        .elements()
        .map((tab) => tab.textContent)
        .join(),
    )
/**
 * Looks for a button, so it also tells whether a row can be edited: a row shown as plain text is
 * not found.
 */
const liveRow = (name: string) => page.getByRole('button', { name, exact: true })

/**
 * Selects the old text first, so that typing replaces it instead of adding to it.
 */
async function enterValue(name: string, text: string) {
  await liveRow(name).click()
  await userEvent.keyboard(`{Control>}a{/Control}${text}{Enter}`)
}

test('the status stands beside the other tabs, and joins them on a narrow screen', async () => {
  const unit = answerAsUnit()
  await render(<DevicePage />)
  await expect.element(liveRow('Offset')).toBeVisible()
  expect(tabNames()).toEqual(['Status', 'Settings,Service'])
  // The device has bpidx 5 and the command carries 4: the unit is sent an index one lower.
  expect(unit.sent('read_status')[0]).toMatchObject({ bpidx: '4', node: '7', mod: '1' })

  // The status tab is not editable, and is read with the combo of the settings too.
  await expect.element(page.getByText('combo 5')).toBeVisible()
  expect(liveRow('Reading').query()).toBeNull()
  // Keeps the dialog box command and whatever is sent for tab 1, the settings. The first of these
  // must be the dialog box, since the list may be read only after it.
  const steps = unit.log.filter(({ action, index }) => action === 'set_dialogbox' || index === '1')
  expect(steps[0]?.action).toBe('set_dialogbox')

  await page.viewport(992, 800)
  await expect.poll(tabNames).toEqual(['Status,Settings,Service'])
})

test('a write names the device, group and page shown, and has the groups read again', async () => {
  const unit = answerAsUnit()
  await render(<DevicePage />)
  // Picks the second group and then the second page, each through the selector found by its label.
  for (const [label, option] of [
    [en.t949, 'Night'],
    [en.t282, '2'],
  ]) {
    await page.getByText(label ?? '', { exact: true }).click({ force: true })
    await page.getByRole('option', { name: option }).click()
  }
  // Node 7, group 1 and page 1: groups and pages count from 0, so "Night" and page "2" are both 1.
  await expect.element(liveRow('Offset')).toHaveTextContent('711')

  // Changed only after the first read, so "Evening" can appear only if the write causes another
  // one.
  unit.groups = ['Day', 'Evening']
  await enterValue('Offset', '3')
  await expect.element(page.getByText('Evening')).toBeVisible()
  expect(unit.sent('write_list')).toMatchObject([
    {
      tableaddress: '20018',
      index: '1',
      bpidx: '4',
      group: '1',
      page: '1',
      ival: '3',
      audit1: 'Settings',
    },
  ])

  // This tab has no second page.
  await page.getByRole('tab', { name: 'Service' }).click()
  await expect.element(page.getByText('Model')).toBeVisible()
  // Page 1 is still chosen from the settings tab, but the answer for this tab has no multipage, so
  // it has to be read with page 0.
  expect(unit.sent('read_list').filter(({ index, page }) => index === '2' && page !== '0')).toEqual(
    [],
  )
})

test("a new reading leaves an edit alone; another device's rows lock until they have come", async () => {
  const unit = answerAsUnit()
  const screen = await render(<DevicePage />)
  await liveRow('Offset').click()
  // No Enter yet: the edit must still be open when the new reading arrives.
  await userEvent.keyboard('{Control>}a{/Control}4')
  // Only the value and online state differ, so this is the same device. Had the field been reset,
  // the "2" typed next would not complete "42".
  await screen.rerender(<DevicePage device={{ ...DEVICE, value: '3.2 °C', online: '1' }} />)
  await userEvent.keyboard('2{Enter}')
  await expect.poll(() => unit.sent('write_list')).toMatchObject([{ ival: '42' }])

  const reply = deferred()
  // Holds back the answer to each command from here on, which keeps the page in its waiting state
  // until resolve().
  unit.held = reply.promise
  await screen.rerender(<DevicePage device={{ ...DEVICE, node: '8' }} />)
  const lockedRows = () =>
    page
      .getByTestId('configuration-row')
      .elements()
      .map((row) => row.hasAttribute('inert'))
  // One row of the status column and three of the settings column, all still those of node 7.
  await expect.poll(lockedRows).toEqual([true, true, true, true])
  reply.resolve()
  // Node 8 with group 0 and page 0, so the rows are now those of the new device.
  await expect.element(liveRow('Offset')).toHaveTextContent('800')
})

test('a new name has the list of devices read again', async () => {
  const unit = answerAsUnit()
  await render(<DevicePage />)
  await expect.element(liveRow('Name')).toBeVisible()
  // Makes sure that the one read counted below comes from the rename and not from opening the
  // page.
  expect(unit.sent('read_misc')).toEqual([])

  await enterValue('Name', 'Gate')
  await expect.poll(() => unit.sent('read_misc')).toHaveLength(1)
})

test('without the flag nothing can be edited', async () => {
  answerAsUnit()
  await render(<DevicePage canWrite={false} />)
  // The value of node 7, group 0 and page 0 is still shown, so the missing button means read-only
  // and not an empty list.
  await expect.element(page.getByText('700')).toBeVisible()
  expect(liveRow('Offset').query()).toBeNull()
})

test('tabs that cannot be read say so, and the retry reads them', async () => {
  const unit = answerAsUnit()
  unit.refuses = 'read_status'
  await render(<DevicePage />)
  await expect.element(page.getByText(en.t66)).toBeVisible()

  // Lifted before the click, so that the retry is answered.
  unit.refuses = undefined
  await page.getByTestId('contentError-retry-button').click()
  await expect.element(liveRow('Offset')).toBeVisible()
})

// In the first path, 9 and 4 are the node and point that the simulated read_misc returns, in place
// of the 7 and 1 the page started from. The second type leads to the list of devices instead.
test.each([
  { iotype: '20', path: '/equipment/misc_0-2-9-0-5-1-4/settings?isbdPtSelected=true' },
  { iotype: '22', path: '/equipment?device_type=misc' },
])('a new address of type $iotype leads to $path', async ({ iotype, path }) => {
  const unit = answerAsUnit()
  unit.iotype = iotype
  await render(<DevicePage />)
  await liveRow('Bd-Pt').click()
  await expect.element(page.getByTestId('path')).toHaveTextContent(path)
})

/** The simulated site runs in Node only. A setting's value spells its node, group and page. */
function answerAsUnit() {
  // Answers are built when a command comes in, so a test can change these members at any time
  // after rendering.
  const unit = {
    log: [] as Record<string, string>[],
    sent: (name: string) => unit.log.filter(({ action }) => action === name),
    groups: ['Day', 'Night'],
    iotype: '20',
    held: undefined as Promise<void> | undefined,
    refuses: undefined as string | undefined,
  }
  const number = 'ef="0" eda="1" token="6|{Number}" authtype="64" min="0" max="999" ind="0"'

  // Returns the inside of the response. Commands without a case here, writes among them, get an
  // empty one that still reports no error.
  function answer({ action, index, node, group, page, combo }: Record<string, string>) {
    if (action === 'read_units') {
      return '<unit_addr>0</unit_addr><software>G09.000.141</software><miscsi>1</miscsi><unit addr="0" ip="127.0.0.1" port="80"/><unit_internet addr="0" ip="0" port="0"/>'
    }
    if (action === 'read_misc')
      return '<device host="0" type="SI" comboindex="0" node="9" mod="1" point="4"/>'
    if (action === 'read_status') {
      // Only the status tab has combo 0. The status list echoes the combo it was asked with, so
      // "combo 5" on screen proves that the settings' combo was used.
      const tabs = ['Status', 'Settings', 'Service'].map(
        (label, at) =>
          `<tabitem index="${at}" label="${label}" authtype="0" editable="0" combo="${at ? 5 : 0}"/>`,
      )
      return `<tableaddress>20018</tableaddress><items>${tabs.join('')}</items>`
    }
    if (action !== 'read_list') return ''
    if (index === '0')
      return `<items><l li="0" name="Reading" value="combo ${combo}" ${number}/></items>`
    if (index === '2') return '<items><l li="0" name="Model" value="I/O" ef="0" eda="0"/></items>'

    const value = `${node}${group}${page}`
    const groups = unit.groups.map((name) => `<groupname>${name}</groupname>`)
    return `<multipage>2</multipage><groupnames>${groups.join('')}</groupnames><items>
      <l li="0" name="Offset" pnum="1" value="${value}" iVal="${value}" ${number}/>
      <l li="1" name="Name" value="Door" token="0|{Name}" type="0" ef="0" eda="1" size="20" authtype="64"/>
      <l li="2" name="Bd-Pt" token="8|{Bd_Pt}" ef="5" eda="0" authtype="64" iotype="${unit.iotype}"/></items>`
  }

  vi.spyOn(window, 'fetch').mockImplementation(async (_, request) => {
    const text = decodeURIComponent(String(request?.body))
    // Collects each name="value" pair of the decoded body into one flat object. If a name occurs
    // twice, the later value wins.
    const command = Object.fromEntries(
      [...text.matchAll(/(\w+)="([^"]*)"/g)].map(([, ...pair]) => pair),
    )
    // Logged before the wait, so a test can see a command whose answer is still held.
    unit.log.push(command)
    await unit.held
    if (command.action === unit.refuses) return new Response('', { status: 500 })
    return new Response(`<resp error="0">${answer(command)}</resp>`)
  })
  return unit
}

/**
 * Each mounted SWRConfig calls the provider once for a Map of its own, so no test finds replies
 * cached by another, while a rerender keeps its cache.
 */
const CACHE = { provider: () => new Map() }

function DevicePage({
  device = DEVICE,
  canWrite = true,
}: {
  device?: DeviceRecord
  canWrite?: boolean
}) {
  return (
    <FixedFlags flags={{ DeviceConfigurationWrite: canWrite }}>
      <ThemeProvider theme={defaultTheme}>
        <SWRConfig value={CACHE}>
          <AppStateProvider presetState={{ xmlBackendIp: '127.0.0.1' }}>
            <AuthProvider user={USER}>
              <MemoryRouter initialEntries={['/equipment/misc_0-2-7-0-5-1-1/settings']}>
                <UnitProvider>
                  <EquipmentProvider>
                    <Settings device={device} />
                  </EquipmentProvider>
                </UnitProvider>
              </MemoryRouter>
            </AuthProvider>
          </AppStateProvider>
        </SWRConfig>
      </ThemeProvider>
    </FixedFlags>
  )
}

/**
 * Plays the part of the page around the view: it holds group and sub-group, gives the view a
 * parent with a fixed height, and prints the address for the test of the paths.
 */
function Settings({ device }: { device: DeviceRecord }) {
  const [group, setGroup] = useState('0')
  const [subgroup, setSubgroup] = useState('0')
  const { pathname, search } = useLocation()
  return (
    <div style={{ height: 600 }}>
      <DeviceConfigurationView
        xmlBackendUrl={useXmlUrl().url}
        units={useUnit().units}
        user={USER}
        device={device}
        selectedGroup={group}
        handleDeviceGroupChange={setGroup}
        selectedSubGroup={subgroup}
        handleDeviceSubGroupChange={setSubgroup}
      />
      <p data-testid="path">{pathname + search}</p>
    </div>
  )
}
