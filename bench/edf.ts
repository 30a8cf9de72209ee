/*
 * Measures the table of EDF files in the update wizard, with 2,500 files both on the unit and in
 * the package. The unit's second list is held back until the wizard has asked for it, so that the
 * first time covers only its delivery and drawing. After that all files are chosen, the table is
 * scrolled and single boxes are ticked.
 */
import en from '@/runtime/messages/en.json'
import { edfSelection } from '../flows/pages/edfFiles'
import { systemPage, updateWizard } from '../flows/pages/system'
import { enter } from '../flows/support/enter'
import type { App } from '../flows/support/fixtures'
import { oneUnitSite } from '../simulator/sites/smallSites'
import { installedEdfFiles, packagedEdfFiles } from '../simulator/updates/edfFiles'
import { buildPackage } from '../simulator/updates/packages'
import type { Figure } from './figures'
import { timeClick } from './inPage'

/**
 * The figure's name below states this number as text, so the two have to change together.
 */
const FILE_COUNT = 2500

export function manyEdfFilesSite() {
  // In one piece, so that the time runs from the whole list.
  return oneUnitSite({ edfFiles: installedEdfFiles(FILE_COUNT), pieceSize: 1_000_000 })
}

export async function measureEdfTable(app: App): Promise<Figure[]> {
  const { page } = app
  const [unit] = app.site.units
  const files = edfSelection(page)
  await enter(app, '/system')
  await systemPage(page).tile(en.t3024).click()

  const secondList = { action: 'get_file', attributes: { filename: 'edf_versions.csv' }, after: 1 }
  const release = unit.hold(secondList)
  await updateWizard(page).fromComputer(
    buildPackage({ kind: 'epk', edfFiles: packagedEdfFiles(FILE_COUNT) }),
  )
  while (unit.commands('export_EDF_versions').length < 2) await page.waitForTimeout(20)
  await page.waitForTimeout(300)
  // This is the clock of the test process, not the page's, so the time includes the calls to the
  // page and back.
  const start = performance.now()
  release()
  await page.evaluate(async () => {
    while (!document.querySelector('.virtual-grid [role=row]')) {
      await new Promise(requestAnimationFrame)
    }
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
  })
  const drawn = performance.now() - start

  // Here the choice is longest, and the rows in the page are most.
  await files.allBox.check()
  await files.rows.first().hover()
  await page.mouse.wheel(0, 30_000)
  await page.waitForTimeout(500)
  const ticks: number[] = []
  // Positions count the rows that are in the page at that moment, not those of the whole list.
  for (const position of [8, 9, 10, 11]) {
    ticks.push(await timeClick(files.rows.nth(position).getByRole('checkbox')))
  }

  return [
    { name: 'Second list to EDF table (2,500 files)', value: drawn, unit: 'ms', aim: 300 },
    { name: '  rows in the page', value: await files.rows.count(), aim: 40 },
    { name: '  slowest tick, until it is drawn', value: Math.max(...ticks), unit: 'ms', aim: 50 },
  ]
}
