import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { oneUnitSite, twoUnitSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { historyPage, historyRoute } from '../pages/history'
import { historyExport } from '../pages/historyFiles'
import { loginPage } from '../pages/loginPage'
import { deviceSelector } from '../pages/mainLayout'
import { statusRoute } from '../pages/statusView'
import { test } from '../support/fixtures'

const [DAIRY, MEAT] = ['Dairy 1: u17 Ther air', 'Fresh meat: u17 Ther air']
const FILE = { action: 'get_file', attributes: { filename: 'history.pge' } }
const DAY = 86_400_000

async function drawnNames(history: ReturnType<typeof historyPage>) {
  return (await history.legend()).map(({ name }) => name)
}

test('a slow draw has nothing to say after a second one, or a change of unit', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/history')
  const [main] = site.units
  const history = historyPage(page)
  const countFileReads = () =>
    main.commands('get_file').filter((read) => read.attributes.filename === 'history.pge').length

  /** Gives the call that lets its file through, and waits until the page has it. */
  async function startSlowDraw() {
    const asked = countFileReads()
    const release = main.hold(FILE)
    await history.drawButton.click()
    await expect.poll(countFileReads).toBeGreaterThan(asked)
    await history.progress.waitFor()
    return async () => {
      const answer = page.waitForResponse((one) =>
        /history\.pge/.test(one.request().postData() ?? ''),
      )
      release()
      await (await answer).finished()
      // Nothing is to happen, so there is nothing to wait for.
      await page.waitForTimeout(500)
    }
  }

  await history.tick(DAIRY)
  const finishFirst = await startSlowDraw()
  await history.tick(DAIRY)
  await history.draw(MEAT)
  await finishFirst()
  expect(await drawnNames(history)).toEqual([MEAT])

  const finishLast = await startSlowDraw()
  await history.chooseUnit('Annex')
  await history.tickBox('Ice cream').waitFor()
  await finishLast()
  expect(await history.emptyPage.isVisible()).toBe(true)
  expect(await history.drawObstacle()).toBe(en.t3836)
  expect(await page.getByTestId(/^description-show-/).count()).toBe(0)
})

test('a point list and a query fail, and work at the next try', async ({ enterApp }) => {
  const { page, site } = await enterApp('/history', {
    prepare: ({ site }) =>
      site.units[0].trouble('empty-body', { action: 'read_history_cfg', times: 3 }),
  })
  const [main] = site.units
  const history = historyPage(page)

  await page.getByText('Unit 0: Main could not be read.').waitFor()
  await page.getByRole('button', { name: 'Retry' }).click()
  await history.tick(DAIRY)
  await history.drawButton.dblclick()
  await history.charts.waitFor()
  expect(main.commands('start_history_query')).toHaveLength(1)

  main.planQuery('fails')
  await history.tick(MEAT)
  await history.drawButton.click()
  await page.getByText(`Unit 0: Main. ${en.t4400}`).waitFor()
  expect(await history.charts.count()).toBe(0)

  await history.draw()
  expect(await drawnNames(history)).toEqual([DAIRY, MEAT])

  main.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'read_query_status' })
  await history.drawButton.click()
  await loginPage(page).button.waitFor()
})

test('the range: warnings, times that cannot be, and a time without history', async ({
  enterApp,
}) => {
  const noon = new Date().setHours(12, 0, 0, 0)
  const { page, url } = await enterApp(historyRoute({ from: noon - 3 * DAY, to: noon - 2 * DAY }), {
    site: stillSupermarket(),
  })
  const history = historyPage(page)
  const late = 'Heat reclaim water'
  const timeFault = `${en.t2045} / ${en.t2047}`

  await history.tick(late)
  expect(await history.warning.innerText()).toBe(`${en.t3860} ${late} ${en.t3861}`)
  await history.drawButton.click()
  await page.getByText(en.t442).waitFor()
  await history.draw(DAIRY)
  await page.getByText(`${en.t3794} ${late}`).waitFor()

  // A good time in the other field does not mend it.
  await history.time('startDate').fill('25:00')
  await history.time('endDate').fill('23:59')
  expect(await history.drawObstacle()).toBe(timeFault)
  await history.time('startDate').fill('9:30')
  await history.time('startDate').blur()
  expect(await history.time('startDate').inputValue()).toBe('09:30')
  expect(await history.drawButton.isEnabled()).toBe(true)

  const tomorrow = noon + DAY
  await page.goto(`${url}#${historyRoute({ from: tomorrow, to: tomorrow })}`)
  await history.warning.getByText(en.t3862).waitFor()
  expect(await history.drawObstacle()).toBe(en.t3862)
  await history.time('endDate').fill('13:00')
  expect(await history.drawObstacle()).toBe(timeFault)
})

test('the tree: groups, their counts and the filter', async ({ enterApp }) => {
  const sensors = [
    { name: 'Twin', value: 1 },
    { name: 'Twin', value: 20 },
  ]
  const racks = [
    { name: 'Rack', suctionGroups: [{ name: 'MT', cases: [{ name: 'Fruit & Veg' }] }] },
  ]
  const { page } = await enterApp('/history', { site: oneUnitSite({ sensors, racks, alarms: [] }) })
  const history = historyPage(page)
  const group = history.rows.filter({ has: page.getByText('Fruit & Veg', { exact: true }) })

  await history.tickBox('Fruit & Veg').click()
  const count = Number(await group.getByTestId('badge').innerText())
  await history.tick('Fruit & Veg: u17 Ther air')
  expect(await group.getByTestId('badge').innerText()).toBe(String(count - 1))
  await group.getByTestId('deviceMenu-tooltip-button').click()
  expect(await history.drawObstacle()).toBe(en.t3836)

  await history.filter.fill('  tWIN ')
  expect(await history.rows.allInnerTexts()).toEqual([en.t141, 'Twin', 'Twin'])
  await history.selectAll.click()
  await history.draw()
  expect((await history.legend()).map(({ avg }) => Math.round(Number(avg)))).toEqual([1, 20])

  await history.filter.fill('no such point')
  await history.tree.getByText(en.t916).waitFor()
})

test("a device's Graph tab, then a device of the other unit", async ({ enterApp }) => {
  const route = statusRoute(twoUnitSite(), 'Dairy 1').replace(/status$/, 'graph')
  const { page, site } = await enterApp(route)
  const history = historyPage(page)
  const selector = deviceSelector(page)
  const iceCream = 'Ice cream: u17 Ther air'

  await history.draw(DAIRY)
  expect(await page.getByTestId('configurationMenu-unit-select').count()).toBe(0)

  while (!(await selector.current.innerText()).endsWith('Ice cream')) {
    const shown = await selector.current.innerText()
    await selector.next.click()
    await expect.poll(() => selector.current.innerText()).not.toBe(shown)
  }
  await history.tickBox('Ice cream').waitFor()
  expect([await history.rows.count(), await history.charts.count()]).toEqual([1, 0])

  await history.draw(iceCream)
  expect(await history.legend()).toMatchObject([{ name: iceCream, avg: '-15.22' }])
  expect(site.units.map((unit) => unit.commands('start_history_query').length)).toEqual([1, 1])

  const { name, bytes } = await historyExport(page).save('csv')
  expect([name, String(bytes)]).toEqual([
    expect.stringContaining('Annex'),
    expect.stringMatching(`${iceCream}\n[^]+,-15.22\n`),
  ])
})
