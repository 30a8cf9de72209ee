import { parse } from 'csv-parse/sync'
import type { Page } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { oneUnitSite, twoUnitSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { ask } from '../../simulator/testClient'
import { readPdf } from '../../testing/readPdf'
import { historyPage, historyRoute } from '../pages/history'
import { historyExport, historyImport } from '../pages/historyFiles'
import { loginPage } from '../pages/loginPage'
import { test } from '../support/fixtures'

const MINUTE = 60_000
const AIR = 'Dairy 1: u17 Ther air'
const DEFROST = 'Dairy 1: --- Defrost State'
const LEAST_ROW_HEIGHT = 36
const LONG = { timeout: 120_000 }

/** Both ends lie halfway between two samples, so that no rounding of the clocks moves one out. */
function lastHours(hours: number) {
  const to = Math.floor(Date.now() / (2 * MINUTE)) * 2 * MINUTE - MINUTE
  return { from: to - hours * 60 * MINUTE, to }
}

function readCsv({ bytes }: { bytes: Buffer }): string[][] {
  return parse(bytes, { relax_column_count: true })
}

function watchDownloads(page: Page) {
  const names: string[] = []
  page.on('download', (download) => names.push(download.suggestedFilename()))
  return names
}

test('the CSV has a line a minute, in the units of the view', LONG, async ({ enterApp }) => {
  const range = lastHours(6)
  const { page, site } = await enterApp(historyRoute(range), { site: stillSupermarket() })
  const [history, exporter] = [historyPage(page), historyExport(page)]
  await history.filter.waitFor()
  expect(await exporter.openButton.isDisabled()).toBe(true)

  await history.tick(AIR, 'Deli counter: u17 Ther air')
  const file = await exporter.save('csv')
  expect(file.name).toMatch(/^Harbour Road Market Refrigeration \w{3} \w{3} \d\d \d{4} \d{4}\.csv$/)
  const [, unitNames, names, units, , , ...lines] = readCsv(file)
  expect(unitNames).toEqual([en.t889, 'Refrigeration Building'])
  expect(names).toEqual([en.t76, 'Deli counter: u17 Ther air', AIR])
  expect(units).toEqual([en.t223, '°C', '°C'])
  expect(lines).toHaveLength(6 * 60 + 1)
  expect(lines.at(-1)?.[1]).toBe(en.t128)

  const airIn = (lines: string[][]) => withoutRepeats(lines.map(([, , air]) => Number(air)))
  // The file opens with the value that holds then, which was logged a minute before.
  const span = { ...range, from: range.from - MINUTE }
  const logged = (imperial: boolean) =>
    withoutRepeats(site.units[0].logged(AIR, { ...span, imperial }).samples.map((s) => s.value))
  expect(airIn(lines)).toEqual(logged(false))

  await history.setView('temperature', '°F')
  const converted = readCsv(await exporter.save('csv'))
  expect(converted[3]).toEqual([en.t223, 'F', 'F'])
  expect(airIn(converted.slice(6))).toEqual(logged(true))
})

function withoutRepeats(values: (number | undefined)[]) {
  return values.filter((value, place) => value !== values[place - 1])
}

test(
  'the PDF holds both charts and all 20 legend rows, from a phone too',
  LONG,
  async ({ enterApp }) => {
    const sensors = Array.from({ length: 19 }, (_, place) => ({ name: `Probe ${place}` }))
    const { page } = await enterApp(historyRoute(lastHours(6)), {
      site: { ...oneUnitSite({ sensors }), storeName: 'Żabka Магазин' },
    })
    const [history, exporter] = [historyPage(page), historyExport(page)]
    await history.filter.fill('Probe')
    await history.selectAll.click()
    await exporter.openButton.click()
    expect(await exporter.choice('pdf').isDisabled()).toBe(true)
    await exporter.closeButton.click()

    await history.draw(DEFROST)
    await page.setViewportSize({ width: 390, height: 800 })
    expect(await history.legend()).toHaveLength(20)
    const shutHeight = await page.locator('#legendTable').evaluate(heightOf)

    const file = await exporter.save('pdf')
    expect(file.name).toMatch(/^Żabka Магазин Main .*\.pdf$/)
    const pages = await readPdf(file.bytes)
    for (const [place, { lines }] of pages.entries()) {
      expect(lines).toEqual([
        en.t3864,
        'Store: Żabka Магазин',
        expect.stringMatching(/^Date: \d\d\/\d\d\/\d\d/),
        expect.stringMatching(/^Address: 14 Harbour Road/),
        expect.stringMatching(`^${en.t3865} Generated .* Page ${place + 1}$`),
      ])
    }
    // The first picture of each page is the logo.
    const [charts, legend] = pages.map(({ images }) => images.slice(1))
    expect([pages.length, charts?.length, legend?.length]).toEqual([2, 2, 1])
    expect(charts?.[0]?.width).toBeGreaterThan(1800)
    expect(legend?.[0]?.height).toBeGreaterThan(2 * 20 * LEAST_ROW_HEIGHT)

    expect(await page.locator('#legendTable').evaluate(heightOf)).toBe(shutHeight)
    expect((await history.charts.first().boundingBox())?.width).toBeLessThan(390)
  },
)

function heightOf(element: Element) {
  return element.clientHeight
}

test(
  'a .hst opens with the same values, and a damaged one leaves it',
  LONG,
  async ({ enterApp }) => {
    const name = 'Камера <b>1</b>'
    const { page, site } = await enterApp(historyRoute(lastHours(12)), {
      site: oneUnitSite({ sensors: [{ name }], clockAhead: 10 * MINUTE }),
    })
    const [history, exporter, importer] = [
      historyPage(page),
      historyExport(page),
      historyImport(page),
    ]
    const figures = () => history.legend()
    await history.draw(AIR, name)
    const live = await figures()
    const both = await exporter.save('hst')
    await history.tick(name)
    const airOnly = { ...(await exporter.save('hst')), name: 'Air.HST' }

    await importer.importTab.click()
    await importer.emptyPageButton.waitFor()
    const { log } = site.units[0]
    const sentBefore = log.length
    await importer.open(both, importer.emptyPageButton)
    await importer.fileName.getByText(`${en.t3877} 'Store 7 Main.hst'`).waitFor()
    await history.draw(AIR, name)
    expect(await figures()).toEqual(live)
    expect(await history.time('startDate').isDisabled()).toBe(true)

    // Were its header taken without its data, the Cyrillic point would go.
    await importer.open({ ...airOnly, bytes: airOnly.bytes.subarray(0, -100) })
    await page.getByText(en.t4462).waitFor()
    await history.clearButton.click()
    await history.drawButton.click()
    await expect.poll(figures).toEqual(live)

    await history.setView('temperature', '°F')
    await expect.poll(async () => Number((await figures())[0]?.min)).toBeGreaterThan(32)

    // The first of two files is read only when the second has been taken.
    await page.evaluate(() => {
      const read = Blob.prototype.arrayBuffer
      File.prototype.arrayBuffer = async function () {
        if (this.name === 'Slow.hst') await new Promise((go) => addEventListener('go', go))
        return read.call(this)
      }
    })
    await page.getByTestId('show-error-notification').waitFor({ state: 'hidden' })
    await importer.open({ ...both, name: 'Slow.hst' })
    await importer.open(airOnly)
    await importer.fileName.getByText('Air.HST').waitFor()
    await page.evaluate(() => dispatchEvent(new Event('go')))
    await history.emptyPage.waitFor()
    expect(await history.drawButton.isDisabled()).toBe(true)
    await history.draw(AIR)
    expect(await history.legend()).toMatchObject([{ name: AIR }])
    expect(await importer.fileName.innerText()).toContain('Air.HST')
    expect(
      log.slice(sentBefore).filter(({ action }) => /hist|query|file/.test(`${action}`)),
    ).toEqual([])

    await importer.liveTab.click()
    await history.selectAll.waitFor()
    await importer.importTab.click()
    await history.chart('Analog').canvas.waitFor()
    expect(await history.drawButton.isDisabled()).toBe(true)
  },
)

test('a failed export saves nothing, and the next one works', LONG, async ({ enterApp }) => {
  const { page, site } = await enterApp(historyRoute(lastHours(2)), {
    site: twoUnitSite({ sensors: [{ name: 'New probe', hasLoggedFor: 0 }] }),
  })
  const [history, exporter] = [historyPage(page), historyExport(page)]
  const [unit] = site.units
  const saved = watchDownloads(page)
  async function expectFailure(text: string) {
    expect(await exporter.failure.innerText()).toBe(text)
    await exporter.closeButton.click()
  }

  await history.tick('New probe')
  await exporter.start('hst')
  await expectFailure(en.t442)

  await history.tick('New probe', AIR)
  unit.planQuery('fails')
  const release = unit.hold({ action: 'start_history_query', times: 1 })
  await exporter.start('csv')
  await exporter.box.getByText(`${en.t416} ${en.t3852}`).waitFor()
  await page.keyboard.press('Escape')
  expect(await exporter.closeButton.isDisabled()).toBe(true)
  release()
  await expectFailure(en.t3890)

  unit.trouble('http-500', { action: 'get_file', times: 1 })
  await exporter.start('hst')
  await expectFailure(en.t3890)

  const releaseFile = unit.hold({ action: 'get_file' })
  const pieces = unit.commands('get_file').length
  await exporter.start('csv')
  await expect.poll(() => unit.commands('get_file').length).toBeGreaterThan(pieces)
  const [ours] = unit.commands('start_history_query').slice(-1)
  await ask(unit, 'start_history_query', { ...ours?.attributes, haccp_file: 1 })
  releaseFile()
  await expectFailure(en.t5215)

  const { name } = await exporter.save('hst')
  expect(saved).toEqual([name])

  unit.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'start_history_query' })
  await exporter.start('csv')
  await loginPage(page).button.waitFor()
  expect(await exporter.failure.count()).toBe(0)
})
