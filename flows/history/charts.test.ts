import type { Route } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { olderSupermarket, stillSupermarket } from '../../simulator/sites/supermarket'
import type { RunningUnit } from '../../simulator/startSite'
import { historyPage, historyRoute } from '../pages/history'
import { historyExport, historyImport } from '../pages/historyFiles'
import { statusRoute } from '../pages/statusView'
import { test } from '../support/fixtures'

const AIR = 'Dairy 1: u17 Ther air'
const DEFROST = 'Dairy 1: --- Defrost State'
const OFFLINE_AIR = 'Deli counter: u17 Ther air'
const [HOUR, DAY] = [3_600_000, 86_400_000]

function lastDays(days: number) {
  const to = Math.floor(Date.now() / HOUR) * HOUR
  return { from: to - days * DAY, to }
}

/** Waits until the legend's row has the figures that the simulated unit logged. */
async function expectFigures(
  history: ReturnType<typeof historyPage>,
  unit: RunningUnit,
  name: string,
  range: Parameters<RunningUnit['logged']>[1],
) {
  const { min, max, avg } = unit.logged(name, range)
  // The sample on a page's edge may be one more.
  const near = (value: number) => expect.toSatisfy((text) => Math.abs(Number(text) - value) < 0.12)
  await expect
    .poll(async () => (await history.legend()).find((row) => row.name === name))
    .toMatchObject({ interval: '02 min', min: near(min), max: near(max), avg: near(avg) })
}

test('twelve days: pages, zooms, a hidden line and another unit of measure', async ({
  enterApp,
}) => {
  const { from, to } = lastDays(12)
  const { page, site } = await enterApp(historyRoute({ from, to }), { site: stillSupermarket() })
  const [main] = site.units
  const history = historyPage(page)
  const [analog, digital] = [history.chart('Analog'), history.chart('Status')]
  const row = async (name: string) => (await history.legend()).find((one) => one.name === name)

  await history.draw(AIR, DEFROST, OFFLINE_AIR)
  expect(await history.pageNumber.innerText()).toBe('1 / 3')
  await expectFigures(history, main, AIR, { from, to: from + 5 * DAY })
  const whole = await history.legend()
  expect(await row(DEFROST)).toMatchObject({ min: '', max: '' })
  expect(Number((await row(DEFROST))?.avg)).toBeCloseTo(
    main.logged(DEFROST, { from, to: from + 5 * DAY }).avg,
    1,
  )

  await analog.zoom(0.5, 0.48)
  await expect.poll(() => row(AIR)).not.toEqual(whole.find(({ name }) => name === AIR))
  await digital.zoom(0.2, 0.4)
  const zoomed = await row(AIR)
  await digital.resetButton.click()
  expect([await row(AIR), (await row(DEFROST))?.avg]).toEqual([zoomed, ''])
  await analog.resetButton.click()
  expect(await history.legend()).toEqual(whole)

  // The fields no longer matter to what is drawn.
  await history.time('startDate').fill('00:01')
  await analog.zoom(0.3, 0.6)
  await analog.line(AIR).click()
  await history.nextPage.click()
  expect(await analog.resetButton.isDisabled()).toBe(true)
  await expectFigures(history, main, AIR, { from: from + 5 * DAY, to: from + 10 * DAY })
  await analog.pointAt(0.5)
  await expect.poll(() => analog.tooltip.innerText()).toMatch(/:\d\d\s+Deli[^\n]+\s+[\d.-]+ C$/)

  // It has been offline for the last hours: no value there, and no 0 among its figures.
  await history.nextPage.click()
  const lastPage = { from: from + 10 * DAY, to }
  await expectFigures(history, main, OFFLINE_AIR, lastPage)
  await analog.pointAt(0.945)
  await expect.poll(() => analog.tooltip.innerText()).toMatch(/Ther air\s*$/)

  await history.setView('temperature', '°F')
  await expectFigures(history, main, AIR, { ...lastPage, imperial: true })
  expect(main.commands('start_history_query')).toHaveLength(1)

  await history.clearButton.click()
  await history.emptyPage.waitFor()
})

test('a power cut leaves a hole as wide as it was long, in every unit of measure', async ({
  enterApp,
}) => {
  const to = Math.floor(Date.now() / HOUR) * HOUR
  const range = { from: to - 10 * HOUR, to }
  const site = stillSupermarket()
  Object.assign(site.units[0] ?? {}, { powerCut: { from: to - 7 * HOUR, to: to - 3 * HOUR } })
  const { page } = await enterApp(historyRoute(range), { site })
  const history = historyPage(page)
  const analog = history.chart('Analog')
  await history.draw(AIR)

  for (const unit of ['C', 'F']) {
    if (unit === 'F') await history.setView('temperature', '°F')
    const hasValue = new RegExp(`Ther air\\s+[\\d.]+ ${unit}$`)
    for (const [share, text] of [
      [0.3, hasValue],
      [0.4, /Ther air\s*$/],
      [0.65, /Ther air\s*$/],
      [0.75, hasValue],
    ] as const) {
      await analog.pointAt(share)
      await expect.poll(() => analog.tooltip.innerText()).toMatch(text)
    }
  }
})

test.for(['directly', 'through the proxy'])(
  'an older unit with over 100 points, %s',
  async (way, { enterApp, prepareApp }) => {
    const range = lastDays(2)
    const [route, options] = [historyRoute(range), { site: olderSupermarket() }]
    const { page, site, url } = await (way === 'directly'
      ? enterApp(route, options)
      : prepareApp(options))
    if (way !== 'directly') {
      await page.goto(`${url}#/${site.proxyQuery}`)
      await page.getByTestId('appLayout-header').waitFor()
      await page.evaluate((route) => location.assign(`#${route}`), route)
    }
    const [main] = site.units
    const history = historyPage(page)

    await history.selectAll.click()
    expect(await history.drawObstacle()).toBe('Select no more than 8 points.')
    expect(
      Number(await page.getByTestId('history-page').getByTestId('badge').first().innerText()),
    ).toBeGreaterThan(100)
    await history.selectAll.click()

    await history.draw(AIR, DEFROST)
    await expectFigures(history, main, AIR, range)
    expect(
      main.commands('get_file').filter(({ attributes }) => attributes.filename === 'history.pge'),
    ).toEqual([])
    expect(main.log.every(({ proxyUser }) => proxyUser)).toBe(way !== 'directly')
  },
)

test('an older unit beside a newer one lists all its points, too', async ({ enterApp }) => {
  const site = olderSupermarket()
  site.units.reverse()
  site.units[0].software = 'G09.000.154'
  const { page } = await enterApp('/history', { site })
  const history = historyPage(page)
  await history.chooseUnit('Refrigeration')
  await history.filter.fill('Plant room fan')
  await history.tickBox('Plant room fan').last().waitFor()
})

test('the hour that is repeated when the clocks go back is drawn twice in a row', async ({
  enterApp,
}) => {
  // 02:00 to 03:00 in Berlin, once in summer time and once in winter time.
  const from = Date.UTC(2024, 9, 27)
  const hasLoggedFor = Date.now() - from + DAY
  const site = stillSupermarket()
  Object.assign(site.units[0] ?? {}, { hasLoggedFor })
  const { page } = await enterApp(historyRoute({ from, to: from + 2 * HOUR }), {
    site,
    context: { timezoneId: 'Europe/Berlin' },
  })
  const history = historyPage(page)
  const analog = history.chart('Analog')
  await history.draw(AIR)

  for (const [share, time] of [
    [0.1, '02:0'],
    [0.44, '02:5'],
    [0.55, '02:0'],
    [0.89, '02:5'],
  ] as const) {
    await analog.pointAt(share)
    await expect.poll(() => analog.tooltip.innerText()).toContain(` ${time}`)
  }
})

test('on a phone the panel and the charts take turns, and its button is named until there are any', async ({
  enterApp,
}) => {
  const context = { viewport: { width: 390, height: 800 } }
  const { page } = await enterApp('/history', { site: stillSupermarket(), context })
  const history = historyPage(page)
  const { importTab, open } = historyImport(page)
  const opener = page.getByRole('button', { name: en.t4405 })

  await opener.getByText(en.t4405).click()
  await history.draw(AIR)
  expect(await history.drawButton.count()).toBe(0)
  expect(await opener.innerText()).toBe('')
  const file = await historyExport(page).save('hst')
  await opener.click()
  await history.filter.fill(AIR)
  expect(await history.tickBox(AIR).isChecked()).toBe(true)
  await page.getByRole('button', { name: en.t4406 }).click()
  await history.clearButton.click()
  await opener.getByText(en.t4405).waitFor()

  // Without a file there are no points to show.
  await importTab.click()
  await history.emptyPage.waitFor()
  expect(await opener.innerText()).toBe('')
  await open(file)
  await history.draw(AIR)
  await history.clearButton.click()
  await opener.getByText(en.t4405).click()
  await history.filter.waitFor()
})

test('on a slow line the screen and its charts are seen to be on their way', async ({
  enterApp,
}) => {
  const held: Route[] = []
  const site = stillSupermarket()
  const { page, url } = await enterApp(historyRoute(lastDays(1)), {
    site,
    prepare: ({ page }) =>
      page.route(/(HistoryPage|ChartCanvas)-/, (route) => void held.push(route)),
  })
  const spinner = page.getByRole('main').getByTestId('spinner-wrapper')
  const arrive = () => Promise.all(held.splice(0).map((route) => route.continue()))
  const history = historyPage(page)

  await spinner.waitFor()
  await arrive()
  await history.tick(AIR)
  await history.drawButton.click()
  await history.chart('Analog').box.getByTestId('spinner-wrapper').waitFor()
  await arrive()
  await history.chart('Analog').canvas.waitFor()
  expect(await spinner.count()).toBe(0)

  await page.goto(`${url}#${statusRoute(site, 'Dairy 1')}`)
  const deviceChart = page.getByTestId('history-chart')
  await deviceChart.getByTestId('spinner-wrapper').waitFor()
  await arrive()
  await deviceChart.locator('svg').first().waitFor()
  await expect.poll(() => deviceChart.getByTestId('spinner-wrapper').count()).toBe(0)
})
