/*
 * Opens the status views of many kinds of device in a simulated supermarket and compares the
 * screen with what the simulator holds. The `enterView` fixture turns a device name into a route,
 * enters the app there and adds the page object `view`, which then opens further devices within
 * the same session. Tables of device names and expected texts drive the longer tests. The others
 * change devices or disturb units through the returned `site` and wait for the page to follow.
 * Trouble set with `times: Infinity` lasts until `recover()`, so loops call that before they set
 * the next one.
 */
import { describe, expect } from 'vitest'
import builtInFlags from '@/runtime/flags/feature-flags.json'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { loginPage } from '../pages/loginPage'
import { statusRoute, statusView } from '../pages/statusView'
import { type App, test as base, type EnterOptions } from '../support/fixtures'

/**
 * Turns device names into routes and serves as the default site of `enterView`. Tests make their
 * changes through the `site` they get back, not through this constant.
 */
const SITE = stillSupermarket()

const test = base.extend<{
  enterView(
    name: string,
    options?: EnterOptions,
  ): Promise<App & { view: ReturnType<typeof statusView> }>
}>({
  enterView: ({ enterApp }, use) =>
    use(async (name, options) => {
      // The options come last and could replace the site, but the route and the page object would
      // still look names up in `SITE`. A test with another site therefore needs more than an
      // option.
      const app = await enterApp(statusRoute(SITE, name), { site: SITE, ...options })
      return { ...app, view: statusView(app.page, SITE) }
    }),
})

/** How each column of the summary band begins: with the view's flag on, and with it off. */
// biome-ignore format: a table reads best with one row to a line
const SUMMARIES: [device: string, flagOn: string[], flagOff?: string[]][] = [
  ['Dairy 1', ['u17 Ther air 3.2 °C', 'u00 Ctrl. state s23', 'u23 EEV OD % 40 %'], ['Value 3.2 °C Setpoint - Status s23 Adaptive control CPT 3.2 °C']],
  ['Deli counter', ['u17 Ther air -', 'u00 Ctrl. state OffLn', 'u23'], ['Value - Setpoint - Status Offline']],
  ['Flowers', ['Value 7.6 °C Setpoint 6.0 °C Status s23', 'Control value 6.0 °C Refrigerant R744 Suction temperature -3.1 °C'], ['Value 7.6 °C Setpoint']],
  ['Suction A1 meat', ['To Suction temp. -12.4 °C', 'Control state Normal control Night setback Off', 'Pc Discharge pressure 12.9 bar'], ['Suction group 2.6 bar', 'Discharge 12.9 bar', 'Liquid -']],
  ['Suction C LT', ['To Suction temp. -31.6 °C', 'Control state', 'Po Suction pressure 12.5 bar'], ['Suction group 12.5 bar', 'Discharge 25.7 bar', 'Liquid 46.0 %']],
  ['Condenser B', ['Tc Condensing temp. 24.9 °C', 'Control state Normal control Cond running cap. 48 %', 'Sc3 Air on 15.1 °C'], ['Value 24.9 °C Setpoint 26.0 °C Status Normal control', 'Ambient temperature 15.1 °C']],
  ['HP control', ['Pgc Gas cooler pressure 67.8 bar', 'Control state Normal control Pgc Reference 68.0 bar', 'Vhp Opening degree 34 %'], ['Value 67.8 bar Setpoint 68.0 bar', 'Vhp 34 % Pgc reference 68.0 bar Ejector opening 17 %']],
  ['Receiver', ['Prec Receiver pressure 37.0 bar', 'Control state Normal control Trec Receiver temp. 3.2 °C', 'Vrec Opening degree 40 %'], ['Value 37.0 bar Setpoint 37.0 bar', 'Trec 3.2 °C Prec 37.0 bar Vrec 40 %']],
  ['Heat reclaim', ['Shr8 Tank temp. 43.9 °C', 'Control state Normal control Heat reclaim enable On', 'Shr2 Gas out 36.4 °C'], ['Value 43.9 °C Setpoint 45.0 °C', 'Shr8 heat reclaim 43.9 °C Reference 45.0 °C', 'Shr2 heat reclaim 36.4 °C']],
  ['Tap water', ['Stw8 Tank temp. 58.9 °C', 'Control state Normal control Tap water enable On', 'Stw3 Water in 47.4 °C'], ['Value 58.9 °C Setpoint 58.0 °C', 'Stw8 tap water 58.9 °C Reference 58.0 °C', 'Stw2 tap water 52.1 °C']],
  ['Offices', ['Zone temperature 21.9 °C', 'Supply air temperature 15.8 °C', 'Zone humidity 43 %'], ['Value 21.9 °C Setpoint 21.0 °C Status Cooling', 'Humidity 43.0 %', 'Ambient temperature 15.1 °C']],
  ['Stockroom heater', ['Value 16.2 °C Setpoint 16.0 °C', 'Humidity 43.0 %', 'Ambient temperature 15.1 °C']],
  ['Main incomer', ['Value 129.6 kW', 'Total active energy', 'Voltage L1 to N 228.6 V'], ['Value 129.6 kW Setpoint - Status Online']],
  ['Bakery ovens', ['Value 20.4 kW Setpoint - Status Online']],
  ['Checkouts', ['Value On', 'Setpoint - Status Auto'], ['Value On Setpoint - Status Auto']],
  ['Outside', ['Value Off', 'Setpoint - Status On schedule'], ['Value Off Setpoint - Status On schedule']],
  ['Plant room detector', ['Value 6.0 ppm'], ['Value 6.0 ppm Setpoint']],
  ['Plant room temp', ['Value 24.5 °C'], ['Value 24.5 °C Setpoint - Status OK']],
  ['Freezer room door', ['Value Off'], ['Value Off Setpoint - Status OK']],
  ['Rail heat', ['Value On'], ['Value On Setpoint - Status Auto']],
  ['Plant room fan', ['Value 44.0 %'], ['Value 44.0 % Setpoint - Status']],
  ['Supply fan drive', ['Motor frequency 37.8 Hz', 'Power 3.2 kW Analog input 53 7.6 V']],
]

/**
 * Taken from the built-in file, so a new flag that follows the pattern joins the tests without a
 * change here. At least one character must stand between "EquipmentStatus" and "View".
 */
const VIEW_FLAGS = Object.keys(builtInFlags).filter((name) => /^EquipmentStatus\w+View$/.test(name))

// Both flag settings run at a desktop and a phone width. One run opens more than twenty views in a
// row, hence the long timeout.
test.for([
  [true, 1280],
  [false, 1280],
  [true, 390],
  [false, 390],
] as const)(
  'with the flags %s, every view shows its values in their places at %i px',
  { timeout: 120_000 },
  async ([isOn, width], { enterView }) => {
    const { view } = await enterView('Pack C', {
      flags: Object.fromEntries(VIEW_FLAGS.map((name) => [name, isOn])),
      context: { viewport: { width, height: 800 } },
    })
    // Without this wait the search for cut texts could run on a page that has no values yet and
    // pass for nothing.
    await view.rackTile('HP control').getByText('67.8 bar').waitFor()
    expect(await view.findCutTexts()).toEqual([])

    // A row without a third entry expects the same texts with the flags off as with them on.
    for (const [name, flagOn, flagOff = flagOn] of SUMMARIES) {
      const expected = isOn ? flagOn : flagOff
      await view.open(name)
      // Cuts each column to the length of its expected beginning, so "u23" compares three
      // characters and leaves the rest open. The number of columns is still checked: an extra one
      // has no expected text, stays uncut and makes the arrays differ.
      const readBeginnings = async () =>
        (await view.summary()).map((text, column) => text.slice(0, expected[column]?.length))
      await expect.poll(readBeginnings, { message: name }).toEqual(expected)
      expect(await view.findCutTexts(), name).toEqual([])
      expect(await view.warning.count(), name).toBe(0)
    }
  },
)

const KINDS = ['Dairy 1', 'Supply fan drive', 'Suction A1 meat', 'Condenser B', 'Receiver']

test.for([390, 1280])(
  'no panel moves when the parameter values come, at %i px',
  async (width, { enterView }) => {
    const { view, site } = await enterView('Pack C', {
      context: { viewport: { width, height: 800 } },
    })
    for (const name of [...KINDS, 'Heat reclaim', 'Offices', 'Main incomer']) {
      // Holds back the parameter reads on every unit, so the test need not know which unit has the
      // device.
      const scope = { action: 'read_parm_info', times: Infinity }
      const releases = site.units.map((unit) => unit.hold(scope))
      // Not awaited yet, because the places must be measured while the reads are still held. They
      // are released only further down.
      const opening = view.open(name)
      await view.reading(name).waitFor()
      const places = await view.panelPlaces()
      // Two empty lists would be equal as well, and the comparison below would then prove nothing.
      expect(places).not.toEqual([])

      for (const release of releases) release()
      await opening
      expect(await view.panelPlaces(), name).toEqual(places)
      // Ends the hold, which has no limit of its own, before the next device sets a new one.
      for (const unit of site.units) unit.recover()
    }
  },
)

test('from a rack to a suction group with its machines, and on to a case', async ({
  enterView,
}) => {
  const { page, view } = await enterView('Rack B frozen')
  const steps = await page.evaluate(() => history.length)
  // A double click must count as one step, which the history length confirms below with `steps +
  // 1`.
  await view.rackTile('Suction B1 frozen').getByRole('button', { name: en.t2240 }).dblclick()

  const stopped = view.machine('Compressor 3')
  // Makes sure that the machine is drawn before its icons are counted. A count of zero would
  // otherwise also pass on an empty view.
  await stopped.getByText(en.t128).waitFor()
  expect(await page.evaluate(() => history.length)).toBe(steps + 1)
  expect(await stopped.getByTestId(/^unloaderIcon/).count()).toBe(0)
  expect(
    await view
      .machine('Compressor 1')
      .getByTestId(/^unloaderIcon/)
      .count(),
  ).toBe(2)
  await view.machine('Spray pump').getByTestId('machine-pump').waitFor()
  await view.machine('Louver 1').getByTestId('machine-louver-open').waitFor()
  await view.machine('Louver 2').getByTestId('machine-louver-closed').waitFor()

  // The suction group links to the cases it serves, so the way on does not lead through the list.
  await view.box.getByRole('link', { name: /Frozen food 2/ }).click()
  await view.icon('Case lights: On').waitFor()
  // A case with a single section shows no separate sections, unlike the island freezer below,
  // whose two have a temperature each.
  expect(await view.sections.count()).toBe(0)

  await view.open('Island freezer')
  await expect
    .poll(() => view.sections.allInnerTexts())
    .toEqual([expect.stringContaining('-20.2 °C'), expect.stringContaining('-20.7 °C')])

  await view.open('Condenser A')
  await view.machine('Fan 3').getByRole('img', { name: 'Alarm: On' }).waitFor()
  // The alarm belongs to one fan, so the icon must not appear a second time in the view.
  expect(await view.icon('Alarm: On').count()).toBe(1)

  await view.open('Offices')
  await view.icon('Refrigeration: On').waitFor()
  await view.icon('Heating: Off').waitFor()
})

describe('values follow the plant', () => {
  test('in a case, its marks, and the header', async ({ enterView }) => {
    const { view, site } = await enterView('Dairy 1')
    const [main] = site.units
    // Seen as off first, so that "On" below can only come from the change.
    await view.icon('Defrost: Off').waitFor()

    Object.assign(main.device('Dairy 1'), { value: 11.5, defrosting: true })
    await view.mainValue.getByText('11.5').waitFor()
    await view.icon('Defrost: On').waitFor()

    // A reading that is not a number becomes a dash and keeps its unit. `toContain` on an array
    // compares whole entries, so the complete column text has to match.
    main.device('Dairy 1').readsNaN = 'casetemp1'
    await expect.poll(view.summary).toContain('u17 Ther air - °C')

    main.device('Dairy 1').offline = true
    await view.icon(en.t3116).waitFor()

    // `commands` is handed over as a bare function, so it has to work without its unit as `this`.
    const polls = ['read_cs_device_value', 'read_parm_info', 'read_val'].flatMap(main.commands)
    // The set leaves one entry per distinct value. A poll without the attribute would add
    // undefined, and no polls at all would leave the set empty, so both cases fail.
    expect(new Set(polls.map(({ attributes }) => attributes.session_update))).toEqual(
      new Set(['no']),
    )
  })

  test('also where a device list had a value, and no parameter can be read', async ({
    enterView,
  }) => {
    // Unit index, device, the tag that the device list reports for it, and the value to set later.
    // "Offices" has no listed tag and must follow its value all the same.
    const listed = [
      [0, 'Flowers', 'casetemp1', 18.5],
      [0, 'Dairy 1', 'casetemp1', 12.5],
      [1, 'Supply fan drive', 'drive_mtr_hz', 45.5],
      [1, 'Offices', undefined, 24.5],
    ] as const
    const { view, site } = await enterView('Pack C', {
      prepare({ site: { units } }) {
        for (const [unit, name, listedTag] of listed) {
          // With the parameter reads failing from the start, the main value can come only from
          // another read, such as the device list.
          units[unit]?.trouble('operation-failed', { action: 'read_parm_info', times: Infinity })
          Object.assign(units[unit]?.device(name) ?? {}, { listedTag })
        }
      },
    })
    for (const [unit, name, , value] of listed) {
      await view.open(name)
      // Set after the view is open, so the number has to arrive while it is being watched.
      // "Flowers" normally shows 7.6 and must change to 18.5.
      Object.assign(site.units[unit]?.device(name) ?? {}, { value })
      await view.mainValue.getByText(String(value)).waitFor()
      expect(await view.warning.count()).toBe(0)
    }
  })

  test('on a suction schematic, and in a meter', async ({ enterView }) => {
    const { view, site } = await enterView('Suction C MT')
    const [main, annex] = site.units
    await view.box.getByTestId(en.t992).getByText('25.7 bar').waitFor()
    // The plain number 28 must appear as "28.0 bar", with one decimal like the reading before it.
    main.device('Suction C MT').value = 28
    await view.box.getByTestId(en.t992).getByText('28.0 bar').waitFor()

    await view.open('Bakery ovens')
    await view.mainValue.getByText('20.4').waitFor()
    annex.device('Bakery ovens').value = 31
    await view.mainValue.getByText('31.0').waitFor()
    annex.device('Bakery ovens').offline = true
    // Compares the whole summary: an offline meter loses its number but keeps the unit, and the
    // status says why.
    await expect.poll(view.summary).toEqual(['Value - kW Setpoint - Status Offline'])
  })

  test('at once on a second visit', async ({ enterView }) => {
    const { page, view, site } = await enterView('Dairy 1', {
      // Installed before the app loads, so that the timers of the page run on this clock and can
      // be stopped later.
      prepare: (app) => app.page.clock.install(),
    })
    await view.mainValue.getByText('3.2').waitFor()
    await view.open('Flowers')
    await view.mainValue.getByText('7.6').waitFor()

    // From here on no poll gets its turn.
    await page.clock.pauseAt(Date.now() + 60_000)
    // Changed only once the clock stands still. The 3.2 from the first visit may be kept, but 9.5
    // can come only from a read that opening the view starts by itself.
    site.units[0].device('Dairy 1').value = 9.5
    await view.open('Dairy 1')
    await view.mainValue.getByText('9.5').waitFor()
  })
})

describe('trouble', () => {
  test('a unit goes away and comes back, while the views of the other go on', async ({
    enterView,
    allowErrors,
  }) => {
    allowErrors(/Failed to load resource/)
    const { view, site } = await enterView('Main incomer')
    const [main, annex] = site.units
    await view.mainValue.getByText('129.6').waitFor()
    await view.updated.waitFor()

    annex.trouble('closed-connection', { times: Infinity })
    await view.warning.getByText(`${en.t4100} Unit 1: Building could not be read.`).waitFor()
    // Taken while the warning is up, so the time is that of the last good read.
    const lastRead = await view.updated.innerText()
    const tries = () => annex.commands('read_misc').length
    // The right-hand side is worked out once. With 7 reads so far the test waits for a ninth, so
    // further attempts have failed before the old time and value are compared.
    await expect.poll(tries).toBeGreaterThan(tries() + 1)
    expect([await view.updated.innerText(), await view.mainValue.innerText()]).toEqual([
      lastRead,
      '129.6',
    ])

    await view.open('Refrigeration plant')
    main.device('Refrigeration plant').value = 55
    await view.mainValue.getByText('55.0').waitFor()
    // This device belongs to the unit that still answers, so the other unit's outage must not put
    // a warning here.
    expect(await view.warning.count()).toBe(0)

    await view.open('Main incomer')
    // The annex is still away, so its view has to warn again on return and must not pass its kept
    // value off as fresh.
    await view.warning.waitFor()
    annex.device('Main incomer').value = 99
    annex.recover()
    await view.mainValue.getByText('99.0').waitFor()
    await view.warning.waitFor({ state: 'detached' })
  })

  test('parameter values and rack tiles that fail alone do not pass for live', async ({
    enterView,
    allowErrors,
  }) => {
    allowErrors(/Failed to load resource/)
    const { view, site } = await enterView('Dairy 1')
    const [main] = site.units
    await view.mainValue.getByText('3.2').waitFor()
    // Only this action fails while the unit's other reads go on, so a warning that waited for the
    // whole unit to fail would not appear. The last value stays beside the warning.
    main.trouble('http-500', { action: 'read_val', times: Infinity })
    await view.warning.getByText(en.t4100).waitFor()
    expect(await view.mainValue.innerText()).toBe('3.2')

    main.recover()
    // Set before the rack is first opened, so its tile has had no value at all and shows a text of
    // its own.
    main.trouble('http-500', { action: 'read_status', times: Infinity })
    await view.open('Pack C')
    const tile = view.rackTile('Tap water')
    await tile.getByText(en.t66).waitFor()
    main.recover()
    await tile.getByText('58.9 °C').waitFor()
    // The same failure after a good read is a different case: now the tile keeps 58.9 °C and adds
    // the warning.
    main.trouble('http-500', { action: 'read_status', times: Infinity })
    await tile.getByText(en.t4100).waitFor()
    expect(await tile.innerText()).toContain('58.9 °C')
  })

  test('a lost session ends on the login page', async ({ enterView }) => {
    const { page, view, site } = await enterView('Condenser A')
    await view.updated.waitFor()
    // The refusal comes as the answer to an ordinary device read, so a poll in the background is
    // enough to end the session.
    site.units[0].trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'read_devices' })
    await page.getByText(en.t2100).waitFor()
    await loginPage(page).form.waitFor()
  })

  const DEVICES = ['Suction B1 frozen', 'Condenser B', 'Island freezer', 'Receiver', 'Offices']

  test('fields that come twice or with attributes change nothing', async ({ enterView }) => {
    const { view, site } = await enterView('Checkouts')
    const seen: string[][] = []
    // The round without a bend comes first and provides the texts that the other two are measured
    // against. Whole summaries are compared, so the site's values must not move between rounds.
    for (const bend of [undefined, 'twice', 'attributes'] as const) {
      for (const unit of site.units) {
        // Clears the bend of the round before, which would otherwise stay in force.
        unit.recover()
        if (bend) unit.trouble({ bend }, { times: Infinity })
      }
      const summaries: string[] = []
      for (const name of DEVICES) {
        await view.open(name)
        summaries.push((await view.summary()).join())
      }
      seen.push(summaries)
    }
    expect(seen).toEqual([seen[0], seen[0], seen[0]])
  })

  test('readings that are missing leave dashes, and none of the listed ones', async ({
    enterView,
  }) => {
    // With the flags off, the summaries begin with the general "Value" column that the listed
    // fields feed.
    const { view, site } = await enterView('Checkouts', {
      flags: Object.fromEntries(VIEW_FLAGS.map((name) => [name, false])),
    })
    const fields = ['value', 'status', 'ctrl_val', 'setpoint', 'state', 'addr', 'tag', 'dsch']
    for (const name of DEVICES) {
      // Lets the device open with complete readings. The fields vanish only afterwards, so the
      // dash has to replace a value that was already known.
      for (const unit of site.units) unit.recover()
      await view.open(name)
      for (const unit of site.units) unit.trouble({ bend: 'missing', fields }, { times: Infinity })
      await expect.poll(() => view.mainValue.innerText(), { message: name }).toBe('-')
    }
  })
})
