/*
 * Drives the configuration lists in a browser against a simulated site and checks which rows are
 * drawn, where a write lands, and how a list behaves while its reads are late or failing. A test
 * enters the app at a list's address, acts through the page object of the list, and compares the
 * screen with what the simulated unit holds or was sent. A read is stopped with hold and let go by
 * the function it returns; trouble set with an infinite count lasts until recover. Both must be
 * set before the action whose request they are to catch.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { longAuditTrail, longList, searchablePages } from '../../simulator/sites/longMenus'
import { menuSite } from '../../simulator/sites/smallSites'
import type { RunningUnit } from '../../simulator/startSite'
import { configurationPage } from '../pages/configuration'
import { configurationList } from '../pages/configurationList'
import { test } from '../support/fixtures'

/**
 * The last pair of a path names the list itself: 20085-0 is the list that the unit is asked for
 * with tableaddress 20085 and index 0.
 */
const SUCTION = '/configuration/20091-5/20083-1/20059-0'
const STORE = '/configuration/20091-2/20085-0'
const CONTROLLERS = '/configuration/20091-7/20001-1'

/**
 * Taken from the commands that the unit received, so a write counts here whether or not the unit
 * accepted it.
 */
const writesOf = (unit: RunningUnit) =>
  unit.commands('write_list').map(({ attributes }) => attributes)

test.for([
  { place: 0, first: 'Suction MT', second: 'Suction MT 2' },
  { place: 1, first: 'Suction LT', second: 'Suction LT 2' },
])(
  'the rows of $first cannot be written while those of $second are on their way',
  async ({ place, first, second }, { enterApp }) => {
    const { page, site } = await enterApp(SUCTION, { site: menuSite() })
    const list = configurationList(page)
    const unit = site.units[place] as RunningUnit
    // Looks the row up anew at each call, so the same helper gives the text before the write and
    // after it.
    const setpointOf = (device: string) => unit.row('20059-0', 'Setpoint', { device })
    const [before, textOfSecond] = [setpointOf(first).text, setpointOf(second).text]
    // The app opens on the first unit in both cases. For Annex the test first waits for that
    // unit's own device, so that the change of unit starts from a list that is already there.
    if (place > 0) {
      await list.device.shows('Suction MT')
      await configurationPage(page).chooseUnit('Annex')
    }
    await list.device.shows(first)
    await list.row('Setpoint').getByText(before).waitFor()

    // With a count of Infinity a later read cannot slip through and unlock the list before the
    // test has tried to write.
    const release = unit.hold({ action: 'read_list', tableaddress: 20059, times: Infinity })
    await list.device.choose(second)
    // A plain click would wait until the row can be used; force clicks it as it is. Had an editor
    // opened, the 9 and the line break typed next would be written.
    await list.staleRows.getByText(before).click({ force: true })
    await page.keyboard.type('9\n')
    await list.spinner.waitFor()
    expect(await list.liveRows.count()).toBe(0)

    release()
    await list.row('Setpoint').getByText(textOfSecond).waitFor()
    await list.editor('Setpoint').enter('1.75')
    await expect.poll(() => setpointOf(second).text).toBe('1.75 bar')
    expect(setpointOf(first).text).toBe(before)
    // Counts the writes of both units together: the 1.75 is the only one, so the 9 typed on the
    // stale row reached neither the old device nor the new one.
    expect(site.units.flatMap(writesOf)).toHaveLength(1)
  },
)

test('a late reply for the device shown before is dropped', async ({ enterApp }) => {
  const { page, site } = await enterApp(SUCTION, { site: menuSite() })
  const list = configurationList(page)
  const [main] = site.units
  const textOf = (device: string) => main.row('20059-0', 'Setpoint', { device }).text
  await list.row('Setpoint').waitFor()

  // Two reads are held, so the one for Suction MT 2 is still unanswered when the device is changed
  // back.
  const release = main.hold({ action: 'read_list', tableaddress: 20059, times: 2 })
  await list.device.choose('Suction MT 2')
  // The request for the second device must have left before the device is changed back, otherwise
  // there would be no late reply to drop.
  await expect.poll(() => main.commands('read_list').at(-1)?.attributes.arg1).toBe('2')
  await list.device.choose('Suction MT')
  // The wait is set up before the release and awaited after it, or the reply could pass unnoticed.
  // The body is decoded first because the quotes around the 2 may be escaped in it.
  const late = page.waitForResponse((reply) =>
    /arg1="2"/.test(decodeURIComponent(reply.request().postData() ?? '')),
  )
  release()
  await late

  await list.row('Setpoint').getByText(textOf('Suction MT')).waitFor()
  expect(await list.rows.getByText(textOf('Suction MT 2')).count()).toBe(0)
})

test('a list that is not polled unlocks also when it was left and entered during its read', async ({
  enterApp,
}) => {
  const sensors = '#/configuration/20091-6/20079-1/20071-1'
  const { page, site } = await enterApp(STORE, { site: menuSite() })
  const list = configurationList(page)
  await list.row('City').waitFor()

  const release = site.units[0].hold({
    tableaddress: 20071,
    attributes: { session_update: 'no' },
    times: Infinity,
  })
  // The list is left while its read is held and entered again before any answer, so the second
  // visit meets a read that is already on its way.
  await page.goto(sensors)
  await list.staleRows.getByText('Sort by').waitFor()
  await page.goto(`#${STORE}`)
  await list.row('City').waitFor()
  await page.goto(sensors)
  await list.staleRows.getByText('Sort by').waitFor()
  release()
  await list.row('Bd-Pt').first().waitFor()
})

test('group, sub-group, page and food group each lead to their own rows', async ({ enterApp }) => {
  const { page, site } = await enterApp(SUCTION, { site: menuSite() })
  const list = configurationList(page)
  const [main] = site.units

  await list.group.choose('Emergency operation')
  await list.subgroup.choose('Safety')
  await list.page.choose('2')
  await list.editor('Starts per hour').enter('12')
  // Pages are counted from 1 on the screen and from 0 on the wire: choosing page 2 is written as
  // page 1.
  await expect.poll(() => writesOf(main)).toMatchObject([{ group: '1', page: '1', ival: '12' }])

  await list.device.choose('Suction MT 2')
  await list.row('Setpoint').waitFor()
  // Another device starts from the beginning again; the group, sub-group and page chosen for the
  // first one must not be carried into its read.
  expect(main.commands('read_list').at(-1)?.attributes).toMatchObject({
    group: '0',
    subgroup: '0',
    page: '0',
  })

  await page.goto('#/configuration/20091-5/20083-6')
  await list.row('Food type').getByText('Fresh meat').waitFor()
  await list.foodGroup.choose('CPT 3')
  await list.row('Food type').getByText('Fish').waitFor()
  await list.editor('Product weighting').enter('40')
  // CPT 3 is addressed by arg1 3, so the 40 must be found under that food group and not under the
  // one first shown.
  await expect.poll(() => main.row('20083-6', 'Product weighting', { arg1: 3 }).value).toBe(40)
})

test('on a live site the device stays through a change of tab', async ({ enterApp }) => {
  const { page, site } = await enterApp(SUCTION, { site: { ...menuSite(), live: true } })
  const list = configurationList(page)
  await list.device.choose('Suction MT 2')
  await list.row('Setpoint').waitFor()

  // Ten minutes pass on the site between choosing the device and changing the tab.
  site.advanceClock(10 * 60_000)
  await configurationPage(page).tab('Sensitivity').click()
  await list.row('Step up delay').waitFor()
  await configurationPage(page).tab('Control').click()
  // The expected text is asked of the unit after the clock has moved, as a value noted earlier
  // might no longer be the current one.
  await list
    .row('Setpoint')
    .getByText(site.units[0].row('20059-0', 'Setpoint', { device: 'Suction MT 2' }).text)
    .waitFor()
  await list.device.shows('Suction MT 2')
})

test('a row that a search has found is written to its own page, and changes alone', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(CONTROLLERS, {
    site: menuSite({ menus: { 20001: { 1: searchablePages(3) } } }),
  })
  const list = configurationList(page)
  const [main] = site.units
  await list.row('Case 1').waitFor()

  await list.searchBox.fill('no such case')
  await page.getByText(en.t3341).waitFor()
  expect(await list.page.box.count()).toBe(0)

  // Cases 10 and 106 have the same place on the first and the third page.
  await list.searchBox.fill(' CASE 10')
  // Neither the capitals nor the leading space matter to the search. It matches Case 10 and then
  // Case 100 onwards, so counted from 0 the match at index 7 is Case 106.
  await list.row('Case 106').waitFor()
  const rates = list.row('Sample rate')
  await list.editor('Sample rate', 7).choose('1 h')
  await expect
    .poll(() => main.row('20001-1', 'Sample rate', { under: 'Case 106' }).text)
    .toBe('1 h')
  // Page 2, counted from 0, is the third page, on which Case 106 lies, though the search shows
  // rows of several pages in one list.
  expect(writesOf(main)).toMatchObject([
    { page: '2', audit1: 'Controllers', audit2: 'Case 106', audit3: ' Sample rate' },
  ])
  // Once the select is enabled again, exactly one match may show the new rate. A second one would
  // mean that Case 10, in the same place on its page, had changed too.
  await rates.nth(7).getByRole('combobox', { disabled: false }).waitFor()
  expect(await rates.filter({ hasText: '1 h' }).count()).toBe(1)

  await list.searchBox.clear()
  await list.row('Case 2').waitFor()
  await list.page.shows('1')
  expect(await rates.filter({ hasText: '1 h' }).count()).toBe(0)
})

test('a search with an unread page warns, does not deny, and completes itself', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(CONTROLLERS, {
    site: menuSite({ menus: { 20001: { 1: searchablePages(3) } } }),
  })
  const list = configurationList(page)
  await list.row('Case 1').waitFor()

  // Counted from 0, this is the third page, the one that holds Case 130, so the search cannot find
  // it yet.
  site.units[0].trouble('http-500', { attributes: { page: '2' }, times: Infinity })
  await list.searchBox.fill('case 130')
  await list.staleWarning.waitFor()
  // A count does not wait, so it says something only after the warning has appeared.
  expect(await page.getByText(en.t3341).count()).toBe(0)

  site.units[0].recover()
  // The search text is not typed again; the list has to read the page that failed by itself.
  await list.row('Case 130').waitFor()
  await list.staleWarning.waitFor({ state: 'detached' })

  // The next list is polled, not searched.
  await page.goto(`#${STORE}`)
  await list.row('City').waitFor()
  site.units[0].row('20085-0', 'City').value = 'Leeds'
  await list.row('City').getByText('Leeds').waitFor()
})

test('placeholders, a failed first read, and an edit that outlasts failed polls', async ({
  enterApp,
}) => {
  // Replaced in prepare, which runs before the app asks for the list, so that the very first read
  // is held.
  let release = () => {}
  const poll = { tableaddress: 20085, attributes: { index: '0', session_update: 'no' } }
  const { page, site } = await enterApp(STORE, {
    site: menuSite(),
    prepare: ({ site }) => {
      release = site.units[0].hold(poll)
    },
  })
  const list = configurationList(page)
  const [main] = site.units
  await expect.poll(() => list.staleRows.filter({ hasText: 'Loading...' }).count()).toBe(7)
  release()

  const { input } = list.editor('City')
  await list.editor('City').fill('Lee')
  main.trouble('http-500', { ...poll, times: Infinity })
  await list.staleWarning.waitFor()
  // Changed while the polls fail: once it appears on the screen, a poll has succeeded during the
  // edit of City.
  main.row('20085-0', 'Street').value = 'Canal Road'
  main.recover()
  await list.row('Street').getByText('Canal Road').waitFor()
  await list.staleWarning.waitFor({ state: 'detached' })
  // Typed to whatever has the focus. Only if field, text and caret outlasted the failures does Lee
  // become Leeds.
  await page.keyboard.type('ds')
  expect(await input.inputValue()).toBe('Leeds')
  await input.press('Enter')
  await expect.poll(() => main.row('20085-0', 'City').value).toBe('Leeds')

  // This list is read only once a minute, so nothing but the retry can fill it.
  main.trouble('http-500', {
    attributes: { tableaddress: '20091', index: '1', session_update: 'no' },
  })
  await page.goto('#/configuration/20091-1')
  await page.getByText(en.t66, { exact: true }).waitFor()
  // After a failed first read the placeholders must be gone too, not just the values.
  expect(await list.rows.count()).toBe(0)
  await list.retryButton.click()
  await list.liveRows.first().waitFor()
})

test('long lists draw only the rows in view, and the one being edited', async ({ enterApp }) => {
  const menus = {
    20091: { 12: longList(500), 13: { label: 'Info', opens: 20105 } },
    20105: { 5: longAuditTrail(10_000) },
  }
  const { page, site } = await enterApp('/configuration/20091-12', { site: menuSite({ menus }) })
  const list = configurationList(page)

  await list.editor('Setting 2').fill('7')
  await list.scroller.evaluate((box) => box.scrollTo(0, box.scrollHeight))
  await list.row('Setting 500').waitFor()
  expect(await list.rows.count()).toBeLessThan(40)
  // Setting 2 is far out of view by now, yet it still has the focus: the 1 follows the 7, and 71
  // is written.
  await page.keyboard.type('1\n')
  await expect.poll(() => site.units[0].row('20091-12', 'Setting 2').value).toBe(71)

  await page.goto('#/configuration/20091-13/20105-5')
  const lines = page.getByTestId('audit-trail-content').locator('[aria-rowindex]')
  const newest = lines.filter({ hasText: '10000' })
  await newest.waitFor()
  expect(await newest.getByRole('cell').allInnerTexts()).toEqual([
    '10000',
    '05/03/24 11:55',
    'Supervisor',
    'Control > Setpoint: 0 bar',
  ])
  // Of ten thousand lines at most forty may be in the page.
  expect(await lines.count()).toBeLessThanOrEqual(40)
})
