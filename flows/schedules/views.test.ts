import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { TWELVE_HOURS, withUnits } from '../../simulator/sites/shorthand'
import { twoUnitSite } from '../../simulator/sites/smallSites'
import { stillSupermarket } from '../../simulator/sites/supermarket'
import { schedulesPage } from '../pages/schedules'
import { test } from '../support/fixtures'

const [MONDAY, TUESDAY, SUNDAY] = [0, 1, 6]
const DAIRIES = 'Dairy 1,Dairy 2,Dairy 3,Dairy 4'

type Item = [path: string[], rowCount: number, lastRow: string, sundayBars?: string[]]

// biome-ignore format: a table reads best with one row to a line
const ITEMS: Record<string, Item[]> = {
  Refrigeration: [
    [['Store', 'Holidays'], 3, "3|12:00|18:00|01/01|01/01|New Year's Day"],
    [['Store', 'Store hours'], 7, '7|Sunday|06 : 00|22 : 00', ['06:00-22:00']],
    [['Refrigeration', 'Defrost', 'Pack C', 'Suction C MT'], 6, '-|Defrost|Flowers|Electric|Defrost|14:00|14:25|123|SMTWRFA', ['01:30-02:00', '02:00-02:25', '07:30-08:00', '13:30-14:00', '14:00-14:25', '19:30-20:00']],
    [['Refrigeration', 'Case lights', 'Pack C', 'Suction C LT'], 1, '1|Shop floor lights|Island freezer|Standard|Case Lights|06:00|22:00|1|SMTWRFA', ['06:00-22:00']],
    [['Refrigeration', 'Shutdown', 'Rack A chilled', 'Suction A1 meat'], 1, '3|Deli Sunday|Deli counter|Standard|Shutdown|00:00|23:59|1|S------', ['00:00-23:59']],
    [['Refrigeration', 'Night setback', 'Rack A chilled', 'Suction A2 dairy'], 1, `2|Dairy night setback|${DAIRIES},Dairy cold room|Standard|Night Setback|22:00|06:00|1|SMTWRFA`, ['00:00-06:00', '22:00-23:59']],
  ],
  Building: [
    [['Lighting', 'Sales floor'], 2, '2|Relative|1|S------|-00:15|+00:15', ['05:45-22:15']],
    [['HVAC', 'Bakery RTU'], 5, '1|Dehumidification|Standard|Cooling|20:00|03:30|1|SMTWRFA', ['00:00-03:30', '00:00-05:30', '00:00-06:00', '06:30-21:00', '20:00-23:59', '21:00-23:59', '22:00-23:59']],
  ],
}

const READS =
  'devices lighting hvacs store_schedule holidays schedule lighting_zone hvac_unit branch'

test.for([undefined, 'twice', 'attributes'] as const)(
  'every kind of schedule, as table and calendar (fields bent: %s)',
  { timeout: 120_000 },
  async (bend, { enterApp }) => {
    const { page } = await enterApp('/schedules', {
      site: stillSupermarket(),
      prepare({ site }) {
        if (!bend) return
        for (const unit of site.units) {
          for (const read of READS.split(' ')) {
            unit.trouble({ bend }, { action: `read_${read}`, times: Number.POSITIVE_INFINITY })
          }
        }
      },
    })
    const screen = schedulesPage(page)

    for (const [unit, items] of Object.entries(ITEMS)) {
      await screen.chooseUnit(unit)
      for (const [path, rowCount, lastRow, sundayBars] of items) {
        await screen.open(...path)
        await screen.tab('Table').click()
        await expect.poll(async () => (await screen.rows()).slice(rowCount - 1)).toEqual([lastRow])
        expect(await screen.tab('Calendar').count()).toBe(sundayBars ? 1 : 0)
        if (!sundayBars || bend) continue
        await screen.tab('Calendar').click()
        await expect.poll(() => screen.bars(SUNDAY)).toEqual(sundayBars)
      }
    }

    // A zone without schedules, and a group without members.
    for (const path of [['Lighting', 'Back of house'], ['Refrigeration']]) {
      await screen.open(...path)
      await screen.caption.getByText(path.at(-1) as string).waitFor()
      await screen.emptyState.waitFor()
      expect(await screen.exportButton.isDisabled()).toBe(true)
    }
  },
)

test('relative times follow the hours of the chosen unit, on a 12-hour clock', async ({
  enterApp,
}) => {
  const periods = [
    { on: '-00:30', off: '-01:00', days: 'S------' },
    { on: '22:00', off: '06:00', days: 'SM-----' },
  ]
  const sundays = (open: string, close: string) => ({
    storeHours: { Sunday: { open, close } },
    lightingZones: [{ name: 'Aisles', periods }],
  })
  const site = withUnits(
    twoUnitSite(sundays('12:00', '00:00'), sundays('09:00', '16:00')),
    TWELVE_HOURS,
  )
  const { page } = await enterApp('/schedules/store-hours/tableview', { site })
  const screen = schedulesPage(page)
  await expect.poll(screen.rows).toContain('7|Sunday|12 : 00 PM|12 : 00 AM')

  await screen.open('Lighting', 'Aisles')
  await screen.tab('Calendar').click()
  await expect.poll(() => screen.bars(SUNDAY)).toEqual(['11:30-23:00', '22:00-23:59'])
  expect(await screen.bars(MONDAY)).toEqual(['00:00-06:00', '22:00-23:59'])
  expect(await screen.bars(TUESDAY)).toEqual([])

  await screen.chooseUnit('Annex')
  await expect.poll(() => screen.bars(SUNDAY)).toEqual(['09:00-16:00'])
  await screen.open('Lighting', 'Aisles')
  await screen.content.getByRole('button', { name: 'Schedule - 1 08:30 AM - 03:00 PM' }).click()
  expect(await page.getByRole('tooltip').innerText()).toBe(
    'Schedule - 1\nStart: 08:30 AM\nEnd: 03:00 PM',
  )

  // A reload forgets the unit, and so must not keep its item.
  await page.reload()
  await expect.poll(() => screen.bars(SUNDAY)).toEqual(['12:00-23:59'])
})

test('an item and a view that are chosen at once both count', async ({ enterApp }) => {
  const { page } = await enterApp('/schedules')
  const screen = schedulesPage(page)
  await expect.poll(() => screen.bars(SUNDAY)).toHaveLength(1)
  const tab = await screen.tab('Table').elementHandle()
  await screen.node('Store', 'Holidays').evaluate(async (item: HTMLElement, tab) => {
    item.click()
    await new Promise((resolve) => setTimeout(resolve))
    if (tab instanceof HTMLElement) tab.click()
  }, tab)
  await screen.caption.getByText('Holidays').waitFor()
  expect(await screen.tab('Table').getAttribute('aria-selected')).toBe('true')
})

test('no bar moves in the week when summer time begins', async ({ enterApp }) => {
  const { page } = await enterApp('/schedules', {
    site: stillSupermarket(),
    context: { timezoneId: 'Europe/Berlin' },
    prepare: ({ page }) => page.clock.setFixedTime('2027-03-25T10:00:00Z'),
  })
  const screen = schedulesPage(page)
  await screen.open('Refrigeration', 'Defrost', 'Pack C', 'Suction C MT')
  await expect.poll(() => screen.bars(SUNDAY)).toContain('02:00-02:25')
})

test('a phone goes back to the tree and on to an item, whose tooltip is whole', async ({
  enterApp,
}) => {
  const context = { viewport: { width: 390, height: 800 } }
  const { page } = await enterApp('/schedules', { site: stillSupermarket(), context })
  const screen = schedulesPage(page)
  const path = ['Refrigeration', 'Night setback', 'Rack A chilled', 'Suction A2 dairy']
  await screen.backButton.click()
  await screen.open(...path)
  await screen.caption.getByText('Night setback: Suction A2 dairy').waitFor()
  expect(await screen.tree.count()).toBe(0)

  await screen.content.getByRole('button').last().click()
  const tooltip = page.getByRole('tooltip').filter({ hasText: 'Dairy cold room' })
  const box = await tooltip.evaluate((element) => element.getBoundingClientRect().toJSON())
  expect(Math.max(box.right - 390, box.bottom - 800, -box.left)).toBeLessThanOrEqual(0)

  await page.goBack()
  await screen
    .node(...path)
    .getByRole('img', { name: `${en.t956}: 5` })
    .waitFor()
  await screen.chooseUnit('Building')
  await screen.open('Store', 'Store hours')
  await screen.caption.getByText('Unit 1: Building').waitFor()
})
