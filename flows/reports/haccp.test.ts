import { parse } from 'csv-parse/sync'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { HACCP_SOFTWARE } from '../../simulator/sites/shorthand'
import { oneUnitSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { USERS } from '../../simulator/sites/users'
import type { RunningUnit } from '../../simulator/startSite'
import { ask } from '../../simulator/testClient'
import { readPdf } from '../../testing/readPdf'
import { mainLayout } from '../pages/mainLayout'
import { haccpPage, reportsPage } from '../pages/reports'
import { type App, test } from '../support/fixtures'

const haccpSite = () => oneUnitSite({ software: HACCP_SOFTWARE })

/** The points of the unit's last report, each with its cells; "*" marks a defrost. */
function writtenBy(unit: RunningUnit) {
  const file = unit.files.get('user/haccp_report.csv') ?? ''
  const lines: string[][] = parse(file, { relaxColumnCount: true, from: 6 })
  return lines.flatMap(([name = '', ...values], index) => {
    if (index % 2 === 1) return []
    const mark = (hour: number) => (lines[index + 1]?.[hour + 1] === 'Y' ? '*' : '')
    return { name, hours: values.map((value, hour) => (value || '-') + mark(hour)) }
  })
}

function askedDays(unit: RunningUnit) {
  return unit.commands('start_history_query').map(({ attributes: { start_epoch, stop_epoch } }) => {
    expect(Number(stop_epoch) - Number(start_epoch)).toBe(86_400)
    return new Date(Number(start_epoch) * 1000).toISOString().replace('T00:00:00.000Z', '')
  })
}

test.for([
  ['Pacific/Auckland', '2024-03-04T20:00Z'],
  ['America/Los_Angeles', '2024-03-04T03:00Z'],
] as const)(
  'in %s the days are those of UTC, from yesterday up to today',
  async ([timezoneId, now], { enterApp }) => {
    const { page, site } = await enterApp('/haccp', {
      site: haccpSite(),
      context: { timezoneId },
      prepare: ({ page }) => page.clock.install({ time: now }),
    })
    const haccp = haccpPage(page)
    const calendarDay = (day: string) => page.locator(`[data-day="${day}"] button`)
    await haccp.table.waitFor()
    expect(await haccp.dayField.inputValue()).toBe('03/03/24')

    await haccp.forwardButton.click()
    await haccp.dayField.click()
    expect(await haccp.forwardButton.isDisabled()).toBe(true)
    expect(await calendarDay('2024-03-04').isDisabled()).toBe(false)
    expect(await calendarDay('2024-03-05').isDisabled()).toBe(true)
    await calendarDay('2024-03-01').click()
    await haccp.backButton.click()

    await expect
      .poll(() => askedDays(site.units[0]))
      .toEqual(['2024-03-03', '2024-03-04', '2024-03-01', '2024-02-29'])
    expect(await haccp.dayField.inputValue()).toBe('29/02/24')

    const [report] = await readPdf((await haccp.savePdf()).bytes)
    expect(report?.lines[2]).toBe('Date 29/02/24 Signature')
    expect(report?.lines.at(-1)).toContain(' Report for Thu Feb 29 2024 Page 1 ')
  },
)

test("a day that loads or fails never shows another read's rows", async ({ enterApp }) => {
  const { page, site } = await enterApp('/haccp', { site: haccpSite() })
  const [unit] = site.units
  const haccp = haccpPage(page)
  const retryButton = page.getByTestId('contentError-retry-button')
  async function expectNoReport() {
    expect(await haccp.table.count()).toBe(0)
    expect(await haccp.exportButton.isDisabled()).toBe(true)
  }
  await haccp.table.waitFor()

  unit.trouble({ error: XmlErrorCode.DATA_UNAVAILABLE }, { action: 'start_history_query' })
  await haccp.backButton.click()
  await page.getByText(en.t900).waitFor()
  await retryButton.waitFor()
  await expectNoReport()

  unit.device('Dairy 1').value = 4.4
  await retryButton.click()
  await expect.poll(() => haccp.hours('Dairy 1')).toContain('4.4')

  // Back to a day that has been read before.
  unit.planQuery('fails')
  const release = unit.hold({ action: 'read_query_status' })
  await haccp.forwardButton.click()
  await expectNoReport()
  expect(await haccp.backButton.isDisabled()).toBe(true)
  release()
  await retryButton.waitFor()
  await expectNoReport()
})

test("a report that another user's query has replaced says so, and is read again", async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/haccp', { site: haccpSite() })
  const [unit] = site.units
  const haccp = haccpPage(page)
  await haccp.table.waitFor()

  const release = unit.hold({ action: 'get_file' })
  const pieces = unit.commands('get_file').length
  await haccp.backButton.click()
  await expect.poll(() => unit.commands('get_file').length).toBeGreaterThan(pieces)
  await ask(unit, 'start_history_query', { haccp_file: 1, start_epoch: 0, stop_epoch: 86_400 })
  release()
  await page.getByText(en.t5215).waitFor()
  expect(await haccp.table.count()).toBe(0)

  await page.getByTestId('contentError-retry-button').click()
  await haccp.table.waitFor()
})

test('a unit without points says so, and a manager has no way to the configuration', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/haccp', {
    site: oneUnitSite({ software: HACCP_SOFTWARE, racks: [], alarms: [] }),
    user: USERS.manager,
  })
  const haccp = haccpPage(page)

  await page.getByText(en.t3129).waitFor()
  expect(await haccp.exportButton.isDisabled()).toBe(true)
  expect(await haccp.configurationButton.isDisabled()).toBe(true)
})

test("the tile leads to the unit's report, its PDF and its configuration", async ({ enterApp }) => {
  const { page, site } = await enterApp('/reports', { site: stillSupermarket() })
  const haccp = haccpPage(page)
  await reportsPage(page).open(en.t3110)
  await haccp.table.waitFor()
  const points = writtenBy(site.units[0])
  for (const point of [points[0], points.at(-1)]) {
    await expect.poll(() => haccp.hours(point?.name ?? '')).toEqual(point?.hours)
    await haccp.table.hover({ position: { x: 200, y: 100 } })
    await page.mouse.wheel(0, 5000)
  }

  const pdf = await haccp.savePdf()
  const pages = await readPdf(pdf.bytes)
  const date = await haccp.dayField.inputValue()
  expect(pdf.name).toBe(`HACCP - Harbour Road Market - ${askedDays(site.units[0])[0]}.pdf`)
  expect(pages.length).toBeGreaterThan(1)
  for (const [index, { lines, width, height, images }] of pages.entries()) {
    expect([Math.round(width), Math.round(height), images.length]).toEqual([842, 595, 1])
    expect(lines.slice(0, 6)).toEqual([
      'HACCP Report',
      'Store Harbour Road Market Name',
      `Date ${date} Signature`,
      'Address 14 Harbour Road Northfield Date',
      'DEFROST NO DATA -',
      `Point ${[...Array(24).keys()].join(' ')} Check`,
    ])
    expect(lines.at(-1)).toMatch(
      new RegExp(`^Veltrona Food Retail Report for .+ Page ${index + 1} of ${pages.length}$`),
    )
  }
  const written = points.map(({ name, hours }) => [name, ...hours].join(' '))
  const marks = pages.flatMap(({ fills }) => fills).filter((fill) => fill === '#ffff00')
  expect(pages.flatMap(({ lines }) => lines.slice(6, -1))).toEqual(
    written.map((line) => line.replaceAll('*', '')),
  )
  expect(marks.length).toBeGreaterThan(0)
  expect(marks.length).toBe(written.join().split('*').length - 1)

  await haccp.exportDialog.waitFor({ state: 'hidden' })
  await haccp.configurationButton.click()
  await page.getByText('Include in the HACCP report').waitFor()
  expect(mainLayout(page).route()).toBe('/configuration/20091-8/20090-0')
})

test('the PDF keeps the end of a long name', async ({ enterApp }) => {
  const name = 'Tiefkühlinsel Vorderseite Abschnitt Nord 12'
  const { page } = await enterApp('/haccp', {
    site: haccpSite(),
    prepare: ({ site }) => Object.assign(site.units[0].device('Dairy 2'), { name }),
  })

  const [first] = await readPdf((await haccpPage(page).savePdf()).bytes)
  const firstColumn = first?.texts.filter(({ x }) => x < 140).map(({ text }) => text)
  expect(firstColumn?.join(' ').replace(/\s+/g, ' ')).toContain(name)
})

function watchFonts({ page }: App) {
  const fonts: string[] = []
  page.context().on('request', (request) => {
    const [, name] = /(\w+)\.ttf$/.exec(request.url()) ?? []
    if (name) fonts.push(name)
  })
  return fonts
}

test('fonts come with the first PDF, and the Chinese one only for Chinese text', async ({
  enterApp,
  allowErrors,
}) => {
  let fonts: string[] = []
  const { page, site } = await enterApp('/haccp', {
    site: haccpSite(),
    prepare(app) {
      fonts = watchFonts(app)
    },
  })
  const haccp = haccpPage(page)
  async function readNames() {
    const [first] = await readPdf((await haccp.savePdf()).bytes)
    await page.keyboard.press('Escape')
    return first?.lines.slice(6, -1).map((line) => line.replace(/( \S+){24}$/, ''))
  }
  await haccp.table.waitFor()
  expect(fonts).toEqual([])

  allowErrors(/NotoSans\.ttf/)
  await page.context().route('**/*.ttf', (route) => route.fulfill({ status: 503 }), { times: 1 })
  await haccp.exportButton.click()
  await haccp.pdfButton.click()
  await haccp.exportDialog.getByText(en.t3118).waitFor()
  await page.keyboard.press('Escape')

  expect(await readNames()).toEqual(['Dairy 1', 'Dairy 2', 'Fresh meat'])
  expect(fonts).toEqual(['NotoSans', 'NotoSans'])

  site.units[0].device('Dairy 1').name = '冷藏柜'
  site.units[0].device('Dairy 2').name = 'Łódź'
  await haccp.backButton.click()
  expect(await readNames()).toEqual(['冷藏柜', 'Łódź', 'Fresh meat'])
  expect(fonts).toContain('NotoSansCJK')
})

test('the service worker keeps a font after its first use, and not before', async ({
  enterApp,
}) => {
  const { page } = await enterApp('/haccp', {
    site: { ...haccpSite(), protocol: 'http:' },
    context: { serviceWorkers: 'allow' },
  })
  const listKept = () =>
    page.evaluate(async () => {
      const stores = await Promise.all((await caches.keys()).map((name) => caches.open(name)))
      const requests = await Promise.all(stores.map((store) => store.keys()))
      return requests.flat().flatMap(({ url }) => url.match(/\w+\.ttf/) ?? [])
    })
  await page.waitForFunction(() => navigator.serviceWorker.controller, null, { timeout: 50_000 })
  expect(await listKept()).toEqual([])

  await haccpPage(page).savePdf()
  await expect.poll(listKept).toEqual(['NotoSans.ttf'])
})
