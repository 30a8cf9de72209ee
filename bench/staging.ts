/*
 * Gives a simulated suction group the largest staging pattern, opens its dialog and times two
 * things: from the unit's reply to the drawn steps, and the slowest of four clicks on them. The
 * unit's reply is held back until the request has arrived, which keeps the way there out of the
 * first time.
 */
import { stagingDialog } from '../flows/pages/configurationDialogs'
import { configurationRows } from '../flows/pages/configurationRows'
import type { App } from '../flows/support/fixtures'
import { largestStaging } from '../simulator/sites/longMenus'
import type { Figure } from './figures'
import { timeClick } from './inPage'

/** For a page that is logged in. Each time runs to the end of a drawn frame. */
export async function measureStaging({ page, site, url }: App): Promise<Figure[]> {
  const [unit] = site.units
  const group = unit.record.racks?.[0]?.suctionGroups?.[0]?.name ?? ''
  // Must be set before the dialog asks for the pattern, or the reply would carry another one.
  unit.device(group).staging = largestStaging()
  await page.goto(`${url}#/configuration/20091-5/20083-1/20059-0`)

  const release = unit.hold({ action: 'get_patterns' })
  await configurationRows(page).row('Staging pattern').button.click()
  while (unit.commands('get_patterns').length === 0) await page.waitForTimeout(20)
  // Start and end are both read in this process, so the two clocks cannot differ.
  const start = performance.now()
  release()
  await page.evaluate(async () => {
    while (!document.querySelector('[data-testid=step-capacity]')) {
      await new Promise(requestAnimationFrame)
    }
    // The timeout set within a frame runs after that frame's rendering work.
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
  })
  const opened = performance.now() - start

  const dialog = stagingDialog(page)
  const clicks: number[] = []
  for (const compressor of [2, 4, 6, 8]) {
    clicks.push(await timeClick(dialog.button(2, compressor, 3)))
  }
  await dialog.cancel.click()

  return [
    {
      name: 'Reply to staging pattern (80 steps, 8 compressors)',
      value: opened,
      unit: 'ms',
      aim: 500,
    },
    { name: '  slowest click, until it is drawn', value: Math.max(...clicks), unit: 'ms', aim: 50 },
  ]
}
