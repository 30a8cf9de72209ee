/*
 * Walks the equipment list in a browser against simulated sites. A test enters the app with
 * `enterApp`, looks at the screen through the page objects, and changes devices or disturbs units
 * on the returned `site`. Nothing tells the page about such a change, so the new text has to
 * arrive through the page's own reads. Trouble set with `times: Infinity` stays until `recover()`
 * is called, which is what lets a test compare the list during an outage with the list after it.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { largeSite } from '../../simulator/sites/largeSite'
import { olderSite, twoUnitSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { devicePage, equipmentList, historySection } from '../pages/equipment'
import { mainLayout } from '../pages/mainLayout'
import { test } from '../support/fixtures'

const PHONE = { viewport: { width: 390, height: 800 } }

test('from the search to a live case, through its history, and back', async ({ enterApp }) => {
  const { page, site } = await enterApp('/equipment')
  const [list, history, layout] = [equipmentList(page), historySection(page), mainLayout(page)]
  await list.row('Ice cream').getByText('-15.2 °C').waitFor()
  expect(layout.route()).toBe('/equipment?device_type=refrig')
  expect(await list.headings.allTextContents()).toEqual(['Name', 'Value', 'Status', 'Setpoint'])
  // Only the simulated device changes here, with no click or reload, so -19.5 can reach the row
  // only through a later read.
  site.units[1].device('Ice cream').value = -19.5
  await list.row('Ice cream').getByText('-19.5 °C').waitFor()

  await list.search.fill('no such case')
  await list.tree.getByText(en.t916).waitFor()
  // Capitals must still find "Ice cream". The two rows above it stay in the tree as its path,
  // although neither name contains the search text.
  await list.search.fill('ICE')
  await expect
    .poll(() => list.treeRows.allTextContents())
    .toEqual(['Rack B', 'Suction LT', 'Ice cream'].map((name) => expect.stringContaining(name)))
  await list.treeRow('Ice cream').click()
  // Waits for the lines to be in the document, not for them to be visible, which Playwright would
  // ask for by default.
  await history.lines.waitFor({ state: 'attached' })
  site.units[1].device('Ice cream').value = -23.7
  await page.getByRole('main').getByText('-23.7').first().waitFor()

  // Age of the first time on the axis, in whole hours. Rounding absorbs the seconds that the test
  // itself takes: a start 7,220,000 ms ago gives 2.006, which counts as 2.
  const hoursBack = async () =>
    Math.round((Date.now() - Number((await history.axisTimes())[0])) / 3_600_000)
  // The history opens on its latest stretch, so there is nothing newer to go to. One step back
  // moves the start from 2 to 4 hours ago.
  expect([await hoursBack(), await history.newer.isDisabled()]).toEqual([2, true])
  await history.older.click()
  await expect.poll(hoursBack).toBe(4)
  await history.newer.click()
  await expect.poll(hoursBack).toBe(2)

  // The list last showed -19.5. It has to come back with the value that was set while the history
  // was open.
  await devicePage(page).backButton.click()
  await list.row('Ice cream').getByText('-23.7 °C').waitFor()
})

test('the kind lives in the address, and adds no step to go back', async ({ enterApp }) => {
  // The address asks for a type that the app does not offer. The message below names
  // Refrigeration, so that is the kind it falls back to, and this site has no such devices.
  const { page, site } = await enterApp('/equipment?device_type=freezers', {
    site: twoUnitSite({ racks: [], alarms: [], hvac: [] }, { racks: [], alarms: [] }),
  })
  const [list, layout] = [equipmentList(page), mainLayout(page)]
  await page.getByText('This site has no devices of the type Refrigeration.').waitFor()
  expect(await list.kinds.locator('[title]').allTextContents()).toEqual([
    'Lighting',
    'Energy',
    'Miscellaneous',
  ])

  // Inside `evaluate`, `history` is the browser's own session history. Its length is taken before
  // the kind changes, so an equal length afterwards means the address was replaced and no entry
  // was added.
  const steps = await page.evaluate(() => history.length)
  await list.kind('Miscellaneous').click()
  await list.row('Cold room door').waitFor()
  expect(await list.headings.allTextContents()).toEqual(['Name', 'Value', 'Status'])
  // "Sensors" is a branch of the tree and not a device, so the list has no row for it. Neither
  // selecting nor unfolding it may change the address.
  expect(await list.row('Sensors').count()).toBe(0)
  await list.treeRow('Sensors').click()
  await list.toggle('Sensors')
  await list.treeRow('Outdoor temp').waitFor()
  expect([layout.route(), await page.evaluate(() => history.length)]).toEqual([
    '/equipment?device_type=misc',
    steps,
  ])
  // If the unit had received no such command, this would be undefined and fail too.
  expect(site.units[0].commands('read_misc').at(-1)?.attributes.session_update).toBe('no')

  // The second click of a double click must not add another entry, or a single step back would not
  // reach the list. The tree row comes first, while its branch is still unfolded.
  for (const row of [list.treeRow, list.row]) {
    await row('Outdoor temp').dblclick()
    await historySection(page).header.waitFor()
    await page.goBack()
    await list.row('Cold room door').waitFor()
  }
  // Choosing the kind that is already chosen folds its tree away but leaves the list as it was.
  await list.kind('Miscellaneous').click()
  await list.tree.waitFor({ state: 'detached' })
  expect(await list.row('Cold room door').count()).toBe(1)
})

test('a long tree draws the rows in view, and the keyboard walks through all', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/equipment', { site: largeSite() })
  const list = equipmentList(page)
  await list.search.fill('rack')
  await list.treeRow('North A1 case 1').waitFor()
  // Far fewer rows are in the document than the search finds, because those out of view are not
  // drawn.
  expect(await list.treeRows.count()).toBeLessThan(30)

  // A locator is looked up anew on each use, so this follows the focus from row to row.
  const focused = list.tree.locator(':focus')
  await list.treeRow('North A1 case 1').focus()
  for (let number = 2; number <= 20; number++) {
    await page.keyboard.press('ArrowDown')
    // Waiting for the focus after each key keeps the next press from overtaking it. The 19 presses
    // lead from case 1 to case 20, through rows that may not have been drawn at the start.
    await expect.poll(() => focused.textContent()).toBe(`North A1 case ${number}`)
  }
  await page.keyboard.press('Enter')
  await page.getByTestId('device-status').getByText('North A1 case 20').first().waitFor()
})

test.for([
  { site: twoUnitSite(), leastMs: 2500 },
  { site: olderSite(), leastMs: 5000 },
])('the list is read every $leastMs ms', async ({ site: record, leastMs }, { enterApp }) => {
  const { page } = await enterApp('/equipment?device_type=hvac', { site: record })
  const list = equipmentList(page)
  await list.row('Sales floor RTU').waitFor()
  // `Date.now` ignores the request it is handed, so the result is the moment at which the request
  // was noticed.
  const nextRead = () =>
    page.waitForRequest((request) => /read_hvac/.test(request.postData() ?? '')).then(Date.now)
  async function nextPause() {
    const start = await nextRead()
    const pause = (await nextRead()) - start
    // A soft failure is recorded even if a later try succeeds, so one pause that is too short
    // fails the test, while one that is too long is tried again. For 2500 ms the bounds are about
    // 1667 and 3750.
    expect.soft(pause).toBeGreaterThan(leastMs / 1.5)
    return pause
  }
  // A busy machine can stretch one pause.
  await expect.poll(nextPause, { timeout: 40_000 }).toBeLessThan(leastMs * 1.5)
})

test('a unit goes away and comes back, while the other stays live', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/ERR_/)
  const { page, site } = await enterApp('/equipment')
  const [main, annex] = site.units
  const list = equipmentList(page)
  await list.row('Ice cream').waitFor()

  annex.trouble('closed-connection', { times: Infinity })
  await list.warning.getByText(`${en.t4100} Unit 1: Annex could not be read.`).waitFor()
  // From here on only the main unit answers. Its new value must show, yet the time stands still
  // and the annex's "Ice cream" stays listed, because the time speaks for the whole list.
  const time = await list.readTime.textContent()
  main.device('Dairy 1').value = 3.4
  await list.row('Dairy 1').getByText('3.4 °C').waitFor()
  expect([await list.readTime.textContent(), await list.row('Ice cream').count()]).toEqual([
    time,
    1,
  ])

  annex.recover()
  await list.warning.waitFor({ state: 'detached' })
  await expect.poll(() => list.readTime.textContent()).not.toBe(time)
})

test("a hung unit does not keep another's device from opening", async ({ enterApp }) => {
  const { page, site } = await enterApp('/equipment', {
    // Set before the app opens, so the very first read already hangs. Other actions of this unit
    // still get their answers.
    prepare: ({ site }) =>
      site.units[1].trouble('no-answer', { action: 'read_devices', times: Infinity }),
  })
  const list = equipmentList(page)
  await list.row('Dairy 1').waitFor()
  // No time vouches for a list that is not whole.
  expect(await list.readTime.count()).toBe(0)
  await list.warning.getByText('Unit 1: Annex could not be read').waitFor()

  await list.row('Dairy 1').click()
  await page.waitForURL(/\/status$/)
  // A reload drops what the page held in memory, so the device has to open from its address alone
  // while the other unit still hangs.
  await page.reload()
  await historySection(page).lines.waitFor({ state: 'attached' })
  site.units[0].device('Dairy 1').value = 3.4
  await page.getByRole('main').getByText('3.4').first().waitFor()
})

test.for([
  { screen: 'desktop', context: undefined, text: `${en.t914} Unit 0: Main could not be read.` },
  { screen: 'phone', context: PHONE, text: 'Unit 0: Main could not be read' },
])(
  'on a $screen a failed first read is no empty list',
  async ({ context, text }, { enterApp, allowErrors }) => {
    allowErrors(/500/)
    const { page, site } = await enterApp('/equipment?device_type=hvac', {
      context,
      prepare: ({ site }) =>
        site.units[0].trouble('http-500', { action: 'read_hvac', times: Infinity }),
    })
    await page.getByText(text).waitFor()
    // This is the text that a search without matches gives. After a failed read it would claim
    // that the site has no such devices.
    expect(await page.getByText(en.t916).count()).toBe(0)
    // There is no reload after this, so the page must fill the tree by trying again on its own.
    site.units[0].recover()
    await equipmentList(page).treeRow('Sales floor RTU').waitFor()
  },
)

test('on a phone a kind that only an absent unit has names that unit', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/ERR_/)
  const { page } = await enterApp('/equipment?device_type=hvac', {
    site: stillSupermarket(),
    context: PHONE,
    // The unit is away from the start and does not return, so the page has to name it without
    // having read any device from it.
    prepare: ({ site }) => site.units[1].restart(Infinity),
  })
  await equipmentList(page)
    .warning.getByText(/Building.* could not be read/)
    .waitFor()
})
