/*
 * Builds one long reply from the device lists of all the site's units and times the program's own
 * handling of it in the browser. The code to time is bundled into the given folder and loaded by
 * the page as a script, which defines the global function called here.
 */
import { join } from 'node:path'
import type { App } from '../flows/support/fixtures'
import { bundleScript } from '../scripts/build/bundleScript'
import { USERS } from '../simulator/sites/users'
import type { Figure } from './figures'

const REPLY_LENGTH = 5_000_000

/** Runs the program's own parser and grouping in the browser, on what the site's units answer. */
export async function measureReplyHandling(
  { page, site, url }: App,
  folder: string,
): Promise<Figure[]> {
  const { user, password } = USERS.supervisor
  const data = encodeURIComponent(
    `<cmd action="read_devices" user="${user}" password="${password}"/>`,
  )
  const replies = await Promise.all(
    site.units.map(async (unit) => (await page.request.post(unit.url, { data })).text()),
  )
  // Greedy and across lines, from the first device's opening tag to the last closing one. The
  // bracket keeps out longer tag names such as `<devices>`.
  const devices = replies.map((reply) => reply.match(/<device[ >].*<\/device>/s)?.[0]).join('')
  if (!devices) throw new Error(`The units list no devices: ${replies[0]}`)
  // Rounded up, so a list of 300,000 characters is repeated 17 times and gives 5.1 million.
  const longReply = `<resp error="0">${devices.repeat(Math.ceil(REPLY_LENGTH / devices.length))}</resp>`

  await bundleScript({ entry: 'bench/probe.ts', target: join(folder, 'probe.js'), format: 'iife' })
  await page.goto(url)
  await page.addScriptTag({ url: 'probe.js' })
  const times = await page.evaluate((reply) => timeReplyHandling(reply), longReply)
  return [
    {
      name: `Parsing a reply of ${(longReply.length / 1e6).toFixed(1)} MB`,
      value: times.parsing,
      unit: 'ms',
    },
    { name: '  longest task', value: times.longestTask, unit: 'ms', aim: 50 },
    { name: 'Grouping 1,000 devices', value: times.grouping, unit: 'ms', aim: 50 },
  ]
}
