/*
 * Times the export of the HACCP report from the click on the PDF button until the file is saved,
 * and watches for long tasks in the page meanwhile.
 */
import { haccpPage } from '../flows/pages/reports'
import { enter } from '../flows/support/enter'
import type { App } from '../flows/support/fixtures'
import { savedFile } from '../flows/support/savedFile'
import type { Figure } from './figures'
import { findLongestTask } from './inPage'

const AIM_MS = 6000

export async function measureHaccpPdf(app: App): Promise<Figure[]> {
  const { page } = app
  const haccp = haccpPage(page)
  await enter(app, '/haccp')
  await haccp.exportButton.click()
  await page.waitForTimeout(1000)

  // Started before the click and awaited last; it watches for six seconds, however long the saving
  // takes.
  const longestTask = findLongestTask(page, AIM_MS)
  const clicked = Date.now()
  await savedFile(page, () => haccp.pdfButton.click())
  const saving = Date.now() - clicked

  return [
    { name: 'Click to the saved HACCP PDF of 184 cases', value: saving, unit: 'ms', aim: AIM_MS },
    { name: '  longest task meanwhile', value: await longestTask, unit: 'ms', aim: 100 },
  ]
}
