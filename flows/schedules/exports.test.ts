import { parse } from 'csv-parse/sync'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import type { ScheduleRecord } from '../../simulator/records'
import { numbered } from '../../simulator/sites/shorthand'
import { oneUnitSite } from '../../simulator/sites/smallSites'
import { readPdf } from '../../testing/readPdf'
import { schedulesPage } from '../pages/schedules'
import { test } from '../support/fixtures'
import { savedFile } from '../support/savedFile'

const NAME = 'Свет, "Łódź" #1'

/** A unit whose cases all follow one lights schedule of so many periods. */
function siteWith(caseCount: number, periodCount: number) {
  const cases = numbered('Case', caseCount)
  const periods = Array.from({ length: periodCount }, (_, minute) => ({
    on: `05:${String(minute).padStart(2, '0')}`,
    off: '+00:30',
  }))
  const names = cases.map(({ name }) => name)
  const schedules: ScheduleRecord[] = [{ name: NAME, usage: 'Case Lights', cases: names, periods }]
  const racks = [{ name: 'Rack', suctionGroups: [{ name: 'Group', cases }] }]
  return {
    site: oneUnitSite({ racks, schedules, alarms: [] }),
    names,
    starts: periods.map(({ on }) => on),
  }
}

const PATH = ['Refrigeration', 'Case lights', 'Rack', 'Group']

test('rows of 23 cases are whole in both files', { timeout: 120_000 }, async ({ enterApp }) => {
  const { site, names, starts } = siteWith(23, 5)
  const { page } = await enterApp('/schedules', { site })
  const screen = schedulesPage(page)
  await screen.open(...PATH)
  await screen.caption.getByText('Group').waitFor()
  await screen.exportButton.click()

  const csv = await savedFile(page, () => screen.csvButton.click())
  const today = new Date().toLocaleDateString('en-GB').replaceAll('/', '-')
  expect(csv.name).toBe(`Store 7_Case_Lights_${today}.csv`)
  expect(parse(csv.bytes)).toEqual([
    ['id', 'name', 'cases', 'type', 'usage', 'on_time', 'off_time', 'holidays', 'weekdays'],
    ...starts.map((on) => [
      '1',
      NAME,
      names.join(),
      'Relative',
      'Case Lights',
      on,
      '+00:30',
      '1',
      'SMTWRFA',
    ]),
  ])

  const pdf = await savedFile(page, () => screen.pdfButton.click())
  expect(pdf.name).toBe(csv.name.replace('.csv', '.pdf'))
  const pages = await readPdf(pdf.bytes)
  const printed = pages.flatMap(({ texts }) => texts.map(({ text }) => text))
  expect(printed.filter((text) => /^Case \d/.test(text))).toEqual(starts.flatMap(() => names))
  expect(pages[0]?.lines.join('\n')).toContain(NAME)
  for (const { texts, height } of pages) {
    const lowestCase = Math.max(
      ...texts.filter(({ text }) => /^Case \d/.test(text)).map(({ y }) => y),
    )
    expect(lowestCase).toBeLessThan(height - 30)
  }
})

test('a PDF that failed for want of its font works at the next try, with 33 rows to a page', {
  timeout: 120_000,
}, async ({ enterApp, allowErrors }) => {
  allowErrors(/net::ERR/)
  const { page } = await enterApp('/schedules', { site: siteWith(1, 34).site })
  const screen = schedulesPage(page)
  const fontsAskedFor: string[] = []
  await page.context().route('**/fonts/*.ttf', (route) => {
    fontsAskedFor.push(route.request().url())
    return route.abort()
  })
  await screen.open(...PATH)
  await screen.caption.getByText('Group').waitFor()
  await screen.exportButton.click()
  await savedFile(page, () => screen.csvButton.click())
  expect(fontsAskedFor).toEqual([])

  await screen.pdfButton.click()
  await page.getByText(en.t3890).waitFor()
  await page.context().unrouteAll()

  const { name, bytes } = await savedFile(page, () => screen.pdfButton.click())
  const pages = (await readPdf(bytes)).map(({ lines }) => [
    ...lines.slice(0, 2),
    lines.length - 3,
    lines.at(-1),
  ])
  const head = [name.replace('.pdf', ''), 'ID Name Cases Type Usage On time Off time Holidays Days']
  expect(pages).toEqual([
    [...head, 33, 'Page 1 of 2'],
    [...head, 1, 'Page 2 of 2'],
  ])
  await screen.closeButton.click()
  await screen.csvButton.waitFor({ state: 'detached' })
})

test('the script that writes PDFs gets what an older browser lacks, too', {
  timeout: 120_000,
}, async ({ enterApp }) => {
  const { page } = await enterApp('/schedules', { site: siteWith(1, 1).site })
  await page.context().route('**/pdfWorker-*.js', async (route) => {
    const script = await (await route.fetch()).text()
    const body = `delete Array.prototype.toSorted;${script};[].toSorted()`
    await route.fulfill({ contentType: 'text/javascript', body })
  })
  const screen = schedulesPage(page)
  await screen.open(...PATH)
  await screen.exportButton.click()
  const { bytes } = await savedFile(page, () => screen.pdfButton.click())
  expect(await readPdf(bytes)).toHaveLength(1)
})
