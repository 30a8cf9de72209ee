/*
 * Walks the layout wizard of a running app up to its two large tables and times what a user would
 * wait for there. The step before each table is awaited first, so that the timed click on Next
 * covers the change of step alone. Row counts are taken right after each table appears, before
 * anything is added to it.
 */
import type { Locator } from 'playwright'
import { dashboardOf } from '../flows/pages/dashboard'
import { circuitsStep, packsStep, suctionGroupsStep } from '../flows/pages/layoutSteps'
import { logIn } from '../flows/pages/loginPage'
import { layoutWizard, QUICK_SETUP } from '../flows/pages/wizards'
import type { App } from '../flows/support/fixtures'
import type { Figure } from './figures'
import { timeClick, timeKey } from './inPage'

export async function measureLayoutWizard(app: App): Promise<Figure[]> {
  const { page, site } = app
  const wizard = layoutWizard(app)
  const circuits = circuitsStep(page)
  const groups = suctionGroupsStep(page)
  const scan = site.units[0].scan()
  // Takes the first device of each kind, in the order of the kinds. A kind that the scan lacks
  // gives an empty name.
  const [pack = '', group = '', circuit = ''] = ['rack', 'racksuct', 'gen_circuit'].map(
    (kind) => scan.find(({ type }) => type === kind)?.name,
  )

  await page.goto(app.url)
  await logIn(app)
  await dashboardOf(page).waitUntilFilled()
  await page.goto(`${app.url}#${QUICK_SETUP}`)
  await wizard.open()
  await wizard.goOn(2)
  await packsStep(page).row(pack).waitFor()

  const toCircuits = await timeUntilRow(wizard.next, 'circuits-table')
  // Counted before the copies are made, which would add to the rows.
  const circuitRows = await circuits.rows.count()
  const key = await timeKey(circuits.rows.nth(1).getByRole('textbox').first())
  const copies = await timeClick(await circuits.askForCopies(circuit, 100))

  const toGroups = await timeUntilRow(wizard.next, 'suction-group-cases-table')
  const caseRows = await groups.cases.count()
  await groups.toggle(pack, group)
  await groups.select(group)
  await groups.tick(circuit)
  const tick = await timeClick(groups.box(circuit))

  return [
    { name: 'Next to the filled circuits step', value: toCircuits, unit: 'ms', aim: 300 },
    { name: '  rows in the page', value: circuitRows, aim: 50 },
    { name: '  a key typed in a cell', value: key, unit: 'ms', aim: 50 },
    { name: '  100 copies of a circuit', value: copies, unit: 'ms', aim: 200 },
    { name: 'Next to the filled suction groups step', value: toGroups, unit: 'ms', aim: 300 },
    { name: '  case rows in the page', value: caseRows, aim: 50 },
    { name: '  a tick that assigns a case', value: tick, unit: 'ms', aim: 50 },
  ]
}

/** From a click to the frame that draws the table's first rows. */
async function timeUntilRow(button: Locator, testId: string) {
  // Deliberately not awaited yet: the listener must be waiting in the page before the click below.
  // It listens in the capture phase, so it gets the event ahead of the button's own handlers.
  const drawn = button.page().evaluate(async (selector) => {
    const click = await new Promise<Event>((resolve) => addEventListener('click', resolve, true))
    while (!document.querySelector(selector)) await new Promise(requestAnimationFrame)
    // An animation callback runs before its frame is painted; the timeout lets that frame go out
    // first. `timeStamp` and `performance.now()` share one time origin, so their difference is the
    // wait in milliseconds.
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - click.timeStamp
  }, `[data-testid=${testId}] .virtual-grid [role=row]`)
  await button.click()
  return drawn
}
