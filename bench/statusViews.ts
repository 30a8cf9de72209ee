/*
 * Opens the status view of a suction group and measures how many elements equal polls redraw, and
 * how much the heap grows over many polls. Both go by the commands that the simulated unit has
 * received, so a view that has stopped polling cannot pass for a thrifty one.
 */
import type { Response } from 'playwright'
import { historySection } from '../flows/pages/equipment'
import { logIn } from '../flows/pages/loginPage'
import { statusRoute, statusView } from '../flows/pages/statusView'
import type { App } from '../flows/support/fixtures'
import { largeSite } from '../simulator/sites/largeSite'
import type { Figure } from './figures'
import { measureHeap } from './heap'
import { countRedrawn } from './inPage'

const GROUP = 'North suction A1'
const POLL_INTERVAL_MS = 2000
const WATCH_MS = 5 * POLL_INTERVAL_MS
const POLL_COUNT = 300

/** On the still large site. */
export async function measureEqualStatusPoll(app: App): Promise<Figure[]> {
  const { page, site } = app
  const view = await openGroup(app)
  // The chart's answers are never equal: its time axis moves on.
  await historySection(page).header.click()
  // Leaves time for the folding itself, whose changes would otherwise be counted.
  await page.waitForTimeout(2000)
  const countPolls = () => site.units[0].commands('read_val').length
  const pollsBefore = countPolls()

  const redrawn = await countRedrawn(view.updated, WATCH_MS)
  // Without a poll in the time watched, a count of zero would prove nothing.
  if (countPolls() === pollsBefore) throw new Error('The status view did not poll')

  const name = "Elements redrawn by equal polls in a suction group's view, chart folded"
  return [{ name, value: redrawn, aim: 0 }]
}

/** On the live large site. The clocks of page and plant are run forward from poll to poll. */
export async function measureStatusHeap(app: App): Promise<Figure[]> {
  const { page, site } = app
  // Has to come before the page loads, so that the program's timers are set on the clock that is
  // moved by hand.
  await page.clock.install()
  await openGroup(app)

  async function poll(times: number) {
    const countPolls = () => site.units[0].commands('read_devices').length
    // Counts polls that arrived, not steps of the clock: after 20 of them, a call for 300 ends at
    // 320 or just above.
    const goal = countPolls() + times
    while (countPolls() < goal) {
      site.advanceClock(POLL_INTERVAL_MS)
      // Listening starts before the clock moves, so a quick answer is not missed. A step without
      // an answer ends after 500 ms, and the loop simply takes another.
      const answered = page.waitForResponse(isDeviceList, { timeout: 500 }).catch(() => {})
      await page.clock.fastForward(POLL_INTERVAL_MS)
      await answered
    }
  }

  // The first polls fill caches and compile code, which is no leak.
  await poll(20)
  const before = await measureHeap(page)
  await poll(POLL_COUNT)
  const growth = ((await measureHeap(page)) - before) / 1024
  const name = `Growth of the heap over ${POLL_COUNT} polls of a live status view`
  return [{ name, value: growth, unit: 'KB', aim: 5 * 1024 }]
}

function isDeviceList(response: Response) {
  return Boolean(response.request().postData()?.includes('read_devices'))
}

async function openGroup(app: App) {
  const view = statusView(app.page, largeSite())
  await app.page.goto(app.url)
  await logIn(app)
  await app.page.goto(`${app.url}#${statusRoute(largeSite(), GROUP)}`)
  await view.machine('Compressor 1').waitFor()
  // Attached is enough here: the lines need to exist, not to be visible.
  await historySection(app.page).lines.first().waitFor({ state: 'attached' })
  return view
}
