/*
 * Measures the equipment list: long tasks while a searched tree is live, what equal polls redraw,
 * and the time from a click to a device's values and chart. Both measures begin with openList,
 * which logs in and waits until the list shows its read time. The first case opened also pays for
 * loading code, so a second one is timed for comparison.
 */
import type { Locator, Page } from 'playwright'
import { devicePage, equipmentList } from '../flows/pages/equipment'
import { logIn } from '../flows/pages/loginPage'
import { mainLayout } from '../flows/pages/mainLayout'
import type { App } from '../flows/support/fixtures'
import type { Figure } from './figures'
import { countRedrawn, findLongestTask } from './inPage'

const POLLING_MS = 10_000

/** On the live large site. */
export async function measureLiveEquipmentList(app: App): Promise<Figure[]> {
  const list = await openList(app)
  await list.search.fill('rack')
  await list.treeRow('North A1 case 1').waitFor()
  await app.page.waitForTimeout(1000)

  // Estimates the open rows from the tree's full height, including those not in the page: 24,000
  // pixels at 32 a row make 750. It relies on rows of equal height.
  const open = await list.tree.evaluate(
    (tree, row) => Math.round(tree.scrollHeight / row),
    Number((await list.treeRows.first().boundingBox())?.height),
  )
  const name = `Longest task in 10 s of the live equipment list, ${open} tree rows open`
  return [{ name, value: await findLongestTask(app.page, POLLING_MS), unit: 'ms', aim: 50 }]
}

/** On the still large site. */
export async function measureEquipment(app: App): Promise<Figure[]> {
  const { page, site } = app
  const list = await openList(app)
  const countPolls = () => site.units[0].commands('read_devices').length
  const pollsBefore = countPolls()
  const redrawn = await countRedrawn(list.readTime, 6000)
  // Without a poll in the watched time, 0 redrawn elements would prove nothing.
  if (countPolls() === pollsBefore) throw new Error('The equipment list did not poll')

  const first = await timeOpening(page, list.row('North A1 case 1'))
  // The first device's chart has to be gone before the next timing, or the selector in timeOpening
  // would match it at once.
  await devicePage(page).backButton.click()
  await page.waitForTimeout(1000)
  const next = await timeOpening(page, list.row('North A1 case 2'))

  return [
    { name: 'Elements but the time that equal polls redraw in the list', value: redrawn, aim: 0 },
    {
      name: 'Click on a case to its values and chart, code included',
      value: first,
      unit: 'ms',
      aim: 1000,
    },
    { name: '  the next case', value: next, unit: 'ms', aim: 400 },
  ]
}

async function openList(app: App) {
  const list = equipmentList(app.page)
  await app.page.goto(app.url)
  await logIn(app)
  await mainLayout(app.page).goTo('Devices')
  await list.search.waitFor()
  await list.readTime.waitFor()
  await app.page.waitForTimeout(1000)
  return list
}

/** Timed inside the page, to the frame that has both the view's first read and the chart's line. */
async function timeOpening(page: Page, row: Locator) {
  await row.waitFor()
  // Started but not awaited, since it needs the click that follows.
  const drawn = page.evaluate(async () => {
    const click = await new Promise<Event>((resolve) => addEventListener('click', resolve, true))
    const line = '[data-testid=device-status][aria-busy=false] [data-testid=history-chart] path'
    while (!document.querySelector(line)) await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    return performance.now() - click.timeStamp
  })
  await row.click()
  return drawn
}
