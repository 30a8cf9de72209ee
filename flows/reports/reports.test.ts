import { readFile } from 'node:fs/promises'
import { parse } from 'csv-parse/sync'
import type { Download, Page } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { mixedSite, olderSite, twoUnitSite } from '../../simulator/sites/smallSites'
import type { RunningUnit } from '../../simulator/startSite'
import { readPdf } from '../../testing/readPdf'
import { loginPage } from '../pages/loginPage'
import { reportsPage } from '../pages/reports'
import { test } from '../support/fixtures'
import { savedFile } from '../support/savedFile'

const MAIN = 'Unit 0: Main'
const ANNEX = 'Unit 1: Annex'

function collectDownloads(page: Page) {
  const downloads: Download[] = []
  page.on('download', (download) => downloads.push(download))
  return downloads
}

test('CSV, PDF and printout hold the same devices, in the order of the choice', async ({
  enterApp,
}) => {
  const name = '<b>Łódź</b> "2", Сыр'
  const site = twoUnitSite()
  Object.assign(site.units[0].racks?.[0]?.suctionGroups?.[0]?.cases?.[1] ?? {}, { name })
  const { page } = await enterApp('/reports', {
    site,
    prepare: ({ page }) =>
      page.addInitScript(() => {
        window.print = () => {
          const rows = [...document.querySelectorAll('tr')]
          const printed = rows.map(({ cells }) => [...cells].map((cell) => cell.textContent))
          Object.assign(parent, { printed })
        }
      }),
  })
  const { tiles, open, dialog } = reportsPage(page)
  await expect.poll(() => tiles.allTextContents()).toEqual([en.t150, en.t2261])
  await open(en.t150)
  await dialog.choose(MAIN, ANNEX, MAIN, MAIN)
  expect(await dialog.downloadButton.isDisabled()).toBe(true)

  await dialog.choose('CSV')
  const csv = await savedFile(page, () => dialog.downloadButton.click())
  const [, ...rows]: string[][] = parse(csv.bytes)
  expect(csv.name).toMatch(/^HM60A_Refrigeration_Report_\d{8}_\d{6}\.csv$/)
  expect(rows.map(([name]) => name)).toEqual([
    ...['Rack B', 'Condenser B', 'Suction LT', 'Ice cream', 'Frozen food'],
    ...['Rack A', 'Condenser A', 'Suction MT', 'Dairy 1', name, 'Fresh meat'],
  ])
  expect(rows[8]?.slice(2, 6)).toEqual(['9.1 °C', '2.0 °C', 'Yes', 'Off'])
  expect(rows[9]?.slice(4, 6)).toEqual(['No', 'On'])

  const table = [[en.t4, en.t355, en.t133, en.t161, en.t160, en.t403, en.t57], ...rows]
  await dialog.choose('PDF')
  const pdf = await savedFile(page, () => dialog.downloadButton.click())
  expect(pdf.name).toMatch(/^HM60A_Refrigeration_Report_\d{8}_\d{6}\.pdf$/)
  expect((await readPdf(pdf.bytes)).map(({ lines }) => lines)).toEqual([
    [...table.map((cells) => cells.filter(Boolean).join(' ')), 'Page 1 of 1'],
  ])

  await dialog.choose('Print')
  await dialog.downloadButton.click()
  await expect.poll(() => page.evaluate('window.printed')).toEqual(table)
})

test('a report without devices, or without one unit, is told and not saved', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/reports', {
    site: twoUnitSite({}, { racks: [], alarms: [] }),
  })
  const { open, dialog } = reportsPage(page)
  const downloads = collectDownloads(page)
  await open(en.t150)

  await dialog.choose(ANNEX, 'CSV')
  await dialog.downloadButton.click()
  await page.getByText(en.t3656).waitFor()

  site.units[0].trouble('http-500', { action: 'read_devices' })
  await dialog.choose(MAIN)
  await dialog.downloadButton.click()
  await page.getByText(`${en.t4110.replace('{{units}}', MAIN)} ${en.t3890}`).waitFor()

  await savedFile(page, () => dialog.downloadButton.click())
  expect(downloads).toHaveLength(1)
})

test("a dead unit is named, and the other's system report is saved", async ({ enterApp }) => {
  const { page, site } = await enterApp('/reports')
  const { open, dialog } = reportsPage(page)
  const downloads = collectDownloads(page)
  const readSaved = () =>
    Promise.all(
      downloads.map(async (file) => /Unit \d: \w+/.exec(await readFile(await file.path(), 'utf8'))),
    ).then((heads) => heads.map((head) => head?.[0]).sort())
  await open(en.t2261)
  await dialog.choose(ANNEX, MAIN)

  site.units[1]?.trouble('closed-connection', { action: 'read_report', times: Infinity })
  await dialog.downloadButton.click()
  await page.getByText(`${ANNEX}: ${en.t3134}`).waitFor()
  await expect.poll(readSaved).toEqual([MAIN])
  expect(downloads[0]?.suggestedFilename()).toBe('SystemReport.txt')

  site.units[1]?.recover()
  await dialog.downloadButton.click()
  await expect.poll(readSaved).toEqual([MAIN, MAIN, ANNEX])
})

test('a hung unit is named as soon as any other read of it would fail', async ({ enterApp }) => {
  const { page, site } = await enterApp('/reports', {
    prepare: ({ page }) => page.clock.install(),
  })
  const annex = site.units[1] as RunningUnit
  const { open, dialog } = reportsPage(page)
  await open(en.t2261)
  await dialog.choose(MAIN, ANNEX)

  annex.trouble('no-answer', { times: Infinity })
  await savedFile(page, () => dialog.downloadButton.click())
  await page.clock.fastForward(30_000)
  await page.getByText(`${ANNEX}: ${en.t3134}`).waitFor()

  annex.recover()
  const piece = { filename: 'report.txt' }
  const release = annex.hold({ attributes: piece })
  await savedFile(page, () => dialog.downloadButton.click())
  await expect
    .poll(() => annex.commands('get_file').map(({ attributes }) => attributes))
    .toContainEqual(expect.objectContaining(piece))
  await page.clock.fastForward(120_000)
  await page.getByText(`${ANNEX}: ${en.t3134}`).waitFor()
  release()
})

test('a unit that was away at the login cannot be chosen; a lost session logs out', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/reports', {
    prepare: ({ site }) => site.units[1]?.restart(Infinity),
  })
  const { open, dialog } = reportsPage(page)
  await open(en.t2261)
  expect(await dialog.unit(ANNEX).isDisabled()).toBe(true)

  await dialog.choose(MAIN)
  site.units[0].trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'read_report' })
  await dialog.downloadButton.click()
  await loginPage(page).button.waitFor()
})

test('an older unit offers only its system report', async ({ enterApp }) => {
  const { page } = await enterApp('/reports', { site: olderSite() })
  const { tiles, open, dialog } = reportsPage(page)
  await expect.poll(() => tiles.allTextContents()).toEqual([en.t2261])

  await open(en.t2261)
  await dialog.choose(MAIN)
  const { bytes } = await savedFile(page, () => dialog.downloadButton.click())
  expect(String(bytes)).toContain('Software: G08.095.012')
})

test('an older unit beside a newer one hands out its system report', async ({ enterApp }) => {
  const { page } = await enterApp('/reports', { site: mixedSite() })
  const { open, dialog } = reportsPage(page)
  await open(en.t2261)
  await dialog.choose(ANNEX)
  const { bytes } = await savedFile(page, () => dialog.downloadButton.click())
  expect(String(bytes)).toContain('Software: G08.095.012')
})
