/*
 * Tests the discovery step and the Finish of the layout wizard, for refrigeration and HVAC, with
 * the simulated unit made to fail, hang, restart or lose an answer. A test enters the app, often
 * through the shared STORE options, opens the wizard and checks both the notices on the page and
 * the commands that the unit has received. Time runs on two clocks, one in the browser and one in
 * the simulated site, and a test may have to move both. A trouble has to be set before the click
 * whose request it should hit.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { emptySite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { USERS } from '../../simulator/sites/users'
import { ask } from '../../simulator/testClient'
import { configurationPage } from '../pages/configuration'
import { editedRows, suctionGroupsStep } from '../pages/layoutSteps'
import { loginPage } from '../pages/loginPage'
import { layoutWizard, QUICK_SETUP } from '../pages/wizards'
import { type App, type EnterOptions, test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

const STORE: EnterOptions = {
  site: stillSupermarket(),
  // Without the installed clock, the fastForward calls below could not move the page's timers.
  prepare: ({ page }) => page.clock.install(),
}
const LONG = { timeout: 120_000 }
const SCAN = { action: 'read_refrig_cfg_scan' }

/**
 * Opens the wizard at step 1 and goes on four times to step 5. Waiting for the rack makes sure
 * that the tree is there before a caller presses Next, which sends the layout from this step.
 */
async function goToLastStep(app: App) {
  const wizard = layoutWizard(app)
  await wizard.open()
  await wizard.goOn(4)
  await suctionGroupsStep(app.page).node('Rack A chilled').waitFor()
  return wizard
}

test('the discovery shows what the unit has now', LONG, async ({ enterApp, allowErrors }) => {
  allowErrors(/500/)
  const app = await enterApp(QUICK_SETUP, STORE)
  const [unit] = app.site.units
  const wizard = layoutWizard(app)
  const table = wizard.discoveryTable
  // Picks the numbers out of the text in their order, and gives undefined while it holds none, so
  // a poll can start before the counts are there.
  const counts = async () => (await wizard.counts.innerText()).match(/\d+/g)?.map(Number)
  await wizard.open()

  // Set between open and goOn, because the devices are read on entering the discovery. Without a
  // list there is nothing to go on with, so Next must be disabled until the retry succeeds.
  unit.trouble('http-500', SCAN)
  await wizard.goOn()
  await app.page.getByText(en.t3349).waitFor()
  expect(await wizard.next.isDisabled()).toBe(true)
  await wizard.retry.click()
  await table.getByText('Deli counter').waitFor()
  expect(await counts()).toEqual([32, 0, 2])

  await wizard.offlineBox.click()
  await table.getByText('Deli counter').waitFor({ state: 'detached' })
  // The first of two that the browser has sent.
  await ask(unit, 'start_network_scan')
  // The wizard's own request is told that a scan is running already. It must follow that scan as
  // if it had started it, not report a failure.
  unit.trouble({ error: XmlErrorCode.IO_SCAN_INPROGRESS }, { action: 'start_network_scan' })
  await wizard.rescan()
  expect(await counts()).toEqual([35, 0, 0])
  // One command is from ask and one from the wizard, so the wizard has not sent another after the
  // error.
  expect(unit.commands('start_network_scan')).toHaveLength(2)

  // A refresh is enough to notice this; since the offline box is cleared, the row goes away.
  unit.device('Poultry').offline = true
  await wizard.refreshButton.click()
  await table.getByText('Poultry').waitFor({ state: 'detached' })

  // The way back forgets the scan and the cleared box.
  unit.device('Poultry').offline = false
  await wizard.back.click()
  await wizard.goOn()
  // Polled, since the list is read anew after goOn. The last number is 2 again because offline
  // devices are shown once more.
  await expect.poll(counts).toEqual([35, 2, 2])
  await table.getByText(en.t76, { exact: true }).click()
  await table.getByRole('img', { name: en.t517 }).first().hover()
  await app.page.getByRole('tooltip').getByText(en.t517).waitFor()
})

test('a hung unit is told of at the discovery as soon as anywhere else', async ({ enterApp }) => {
  const app = await enterApp(QUICK_SETUP, STORE)
  const { page } = app
  const wizard = layoutWizard(app)
  await wizard.open()
  // Set after the wizard has opened, so that the first request to hang is one made for the
  // discovery.
  app.site.units[0].trouble('no-answer', { times: Number.POSITIVE_INFINITY })
  await wizard.goOn()
  await page.getByText(en.t3352).waitFor()
  // The unit never answers, so only a timer in the page can end the wait. The notice is the same
  // as after an HTTP 500.
  await page.clock.fastForward(30_000)
  await page.getByText(en.t3349).waitFor()
})

test(
  'a scan ends with Escape, or when the unit goes away',
  LONG,
  async ({ enterApp, allowErrors }) => {
    allowErrors(/net::ERR/)
    const app = await enterApp(QUICK_SETUP, STORE)
    const { page } = app
    const [unit] = app.site.units
    const wizard = layoutWizard(app)
    await wizard.open()
    await wizard.goOn()
    await wizard.discoveryTable.waitFor()

    await wizard.rescanButton.click()
    await wizard.rescanStatus.getByText(en.t509).waitFor()
    await page.keyboard.press('Escape')
    await wizard.rescanStatus.waitFor({ state: 'detached' })
    // Both clocks move on, so a page that still followed the scan would ask for its status again.
    // The count below must stay at the one request made before Escape.
    app.site.advanceClock(30_000)
    await page.clock.fastForward(30_000)
    await wizard.refreshButton.click()
    await page.getByText(en.t3346).waitFor()
    expect(unit.commands('network_scan_status')).toHaveLength(1)

    await wizard.rescanButton.click()
    await wizard.rescanStatus.getByText(en.t509).waitFor()
    // The unit does not come back, so the page must give up the scan by itself, and still keep the
    // list it had.
    unit.restart(Number.POSITIVE_INFINITY)
    await page.clock.fastForward(10_000)
    await page.getByText(en.t3348).waitFor()
    await wizard.rescanStatus.waitFor({ state: 'detached' })
    await wizard.discoveryTable.getByText('Poultry').waitFor()
  },
)

test(
  'after each kind of failure the same layout is sent again',
  LONG,
  async ({ enterApp, allowErrors }) => {
    allowErrors(/500|net::ERR/)
    const app = await enterApp(QUICK_SETUP, STORE)
    const { page } = app
    const [unit] = app.site.units
    const wizard = await goToLastStep(app)
    // Sends the layout once and waits until the notice is there and the dialog gone, since the
    // next round needs the Next button again.
    async function failsWith(notice: string) {
      await wizard.next.click()
      await page.getByText(notice).waitFor()
      await wizard.finishDialog.waitFor({ state: 'detached' })
    }

    // At once, since a clock that is moved on would take a notice away before it is seen.
    unit.record.durations = { configure: 0 }
    unit.trouble('http-500', { action: 'configure_devices' })
    await failsWith(en.t4771)
    unit.record.configurationFails = { error2: 3, error_msg: 'No answer from node 5' }
    await failsWith('No answer from node 5')
    unit.trouble({ reply: '<resp error="0" error2="0"/>' }, { action: 'read_configure_status' })
    await failsWith(en.t3376)
    // So many times that asking again does not help, and the wizard has to give up.
    unit.trouble('closed-connection', { action: 'read_configure_status', times: 99 })
    await failsWith(en.t4774)

    unit.recover()
    // With the usual durations back, the dialog stays open long enough for Escape to be pressed in
    // it. Escape must not stop the work, which still gets to done.
    Object.assign(unit.record, { configurationFails: undefined, durations: undefined })
    await wizard.next.click()
    await wizard.finishDialog.waitFor()
    await page.keyboard.press('Escape')
    await passTimeUntil(app, wizard.done)
    await wizard.done.click()
    await wizard.box.waitFor({ state: 'detached' })

    // Four failures and one success make five commands. The four later ones must equal the first,
    // so no failure may change the layout on the wizard's side.
    const [first, ...again] = unit.commands('configure_devices').map(({ children }) => children)
    expect(again).toEqual([first, first, first, first])
  },
)

test('a layout that the browser sends twice does not pass for one that was refused', async ({
  enterApp,
}) => {
  const app = await enterApp(QUICK_SETUP, STORE)
  const [unit] = app.site.units
  const wizard = await goToLastStep(app)
  unit.trouble('lost-answer', { action: 'configure_devices' })
  await wizard.next.click()
  await app.page.getByText(en.t5340).waitFor()
  await wizard.finishDialog.waitFor({ state: 'detached' })
  // Next was clicked once, so the second command is the repeated request after the lost answer.
  expect(unit.commands('configure_devices')).toHaveLength(2)
})

test("a manager is told the unit's reason, and a lost session ends all", async ({ enterApp }) => {
  const app = await enterApp(QUICK_SETUP, { site: stillSupermarket(), user: USERS.manager })
  const { page } = app
  const [unit] = app.site.units
  const wizard = await goToLastStep(app)

  await wizard.next.click()
  await page.getByText(en.t2015).waitFor()
  await wizard.finishDialog.waitFor({ state: 'detached' })

  // Unlike the refusal before, this error ends the session: the login page comes up and no dialog
  // may stay open over it.
  unit.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'configure_devices' })
  await wizard.next.click()
  await loginPage(page).button.waitFor()
  await page.getByText(en.t2100).first().waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test.for([
  ['refrigeration', en.t790, en.t3369],
  ['hvac', en.t3381, en.t3374],
] as const)('an empty %s layout goes no further', async ([kind, notice, add], { enterApp }) => {
  const app = await enterApp(QUICK_SETUP, { site: emptySite() })
  const wizard = layoutWizard(app)
  await wizard.open(kind)
  // Three steps on from step 1 would be step 4, but the wizard must stop at 3. For HVAC that is
  // the last step, so the third press is a Finish that must not open its dialog.
  await wizard.goOn(3)
  await app.page.getByText(notice).waitFor()
  expect(await wizard.activeStep.textContent()).toMatch(/^3/)
  expect(await wizard.finishDialog.count()).toBe(0)

  // The way out must be in sight without scrolling.
  const button = await wizard.box.getByRole('button', { name: add }).boundingBox()
  const next = await wizard.next.boundingBox()
  // The lower edge of the button must lie above the upper edge of Next. A missing box gives NaN,
  // which fails the comparison too.
  expect(Number(button?.y) + Number(button?.height)).toBeLessThan(Number(next?.y))
})

test('HVAC on the second unit, after twenty idle minutes', LONG, async ({ enterApp }) => {
  const app = await enterApp(QUICK_SETUP, STORE)
  const { page, site } = app
  const building = site.units[1]
  const wizard = layoutWizard(app)
  const table = editedRows(page, 'hvac-final-table')
  await configurationPage(page).chooseUnit('Building')
  await wizard.open('hvac')
  await wizard.box.getByText(`${en.t87} · Unit 1: Building`).waitFor()
  await wizard.goOn(2)

  await table.remove('Bakery RTU')
  // Going back from the edited table asks first, and ok drops the edits, so Bakery RTU is there
  // again later.
  await wizard.back.click()
  await wizard.question.ok.click()
  await wizard.discoveryTable.waitFor()
  await wizard.offlineBox.click()
  await wizard.goOn()
  await table.row('Bakery RTU').waitFor()

  async function countKeepAlives() {
    // Each poll moves the page on by 20 seconds until its next read_units has arrived.
    await page.clock.fastForward(20_000)
    return building.commands('read_units').length
  }
  // Four rounds of five minutes make the twenty. In one jump, the page would have no chance to
  // send anything in between.
  for (let minutes = 0; minutes < 20; minutes += 5) {
    const before = building.commands('read_units').length
    site.advanceClock(5 * 60_000)
    await expect.poll(countKeepAlives, { interval: 300 }).toBeGreaterThan(before)
  }

  const NAMESAKE = 'RZ-RT40-020x 990Q0202'
  await page.getByTestId('hvac-layout-addDevice-button').click()
  await table.chooseModel('Sales floor RTU 1 1', NAMESAKE)
  await table.typeAddress('Sales floor RTU 1 1', '1')
  await wizard.next.click()
  await page.getByText(en.t517).waitFor()
  await table.typeAddress('Sales floor RTU 1 1', '77')
  await (await table.askForCopies('Stockroom heater', 1)).click()
  await table.remove('Offices')
  await table.typeName('Bakery RTU', 'Bakery')
  await wizard.finish()

  const [sent, ...more] = building.commands('configure_hvac_devices')
  expect(more).toEqual([])
  // Counted from 0, place 4 is the added device, after two sales floor units, the bakery and the
  // heater; its index says the same.
  expect(sent?.children[4]?.attributes).toMatchObject({ list_name: NAMESAKE, index: '4' })
  // An array in toMatchObject must also have the same length, so the removed Offices would be
  // noticed here.
  expect(building.scan('hvac').filter(({ cfg }) => cfg === '1')).toMatchObject([
    { name: 'Sales floor RTU 1' },
    { name: 'Sales floor RTU 2' },
    { name: 'Bakery' },
    { name: 'Stockroom heater', type: 'hvac' },
    { name: 'Sales floor RTU 1 1', addr: '77' },
    { name: expect.stringMatching(/^Stockroom heater \d$/), type: 'hvac' },
  ])
})

test.for([
  ['refrigeration', 5],
  ['hvac', 3],
] as const)(
  'on a phone, the %s wizard keeps its buttons in view',
  async ([kind, steps], { enterApp }) => {
    const viewport = { width: 390, height: 700 }
    const app = await enterApp(QUICK_SETUP, { site: stillSupermarket(), context: { viewport } })
    const wizard = layoutWizard(app)
    await wizard.open(kind)

    // The first step is checked as it opens, and goOn is needed only from the second on.
    for (let step = 1; step <= steps; step++) {
      if (step > 1) await wizard.goOn()
      await wizard.activeStep.getByText(String(step), { exact: true }).waitFor()
      for (const part of [wizard.activeStep, wizard.back, wizard.next]) {
        const isInView = () =>
          part.evaluate((element) => {
            // Runs in the page, so innerWidth and innerHeight are those of the phone's viewport.
            // Polled, as a step may still be moving into place.
            const { left, right, bottom } = element.getBoundingClientRect()
            return left >= 0 && right <= innerWidth && bottom <= innerHeight
          })
        await expect.poll(isInView, { message: `step ${step}` }).toBe(true)
      }
    }
  },
)
