import type { Page } from 'playwright'
import en from '@/runtime/messages/en.json'
import { mainLayout } from './mainLayout'

type TabName = 'Status' | 'Alarms' | 'Settings' | 'Graph'

/** The devices by kind: the tree on the left, the live table on the right. */
export function equipmentList(page: Page) {
  const main = page.getByRole('main')
  const tree = page.getByTestId('equipment-tree')
  const treeRows = tree.getByRole('button')
  const table = page.getByTestId('equipment-table')
  /** Only those in view, and a few beyond, are in the page. */
  const rows = table.locator('.virtual-grid [role=row]')
  const treeRow = (name: string) => treeRows.filter({ has: page.getByText(name, { exact: true }) })
  const search = main.getByRole('textbox', { name: en.t600 })

  return {
    kinds: main.locator('[data-component=AccordionSectionHeader]'),
    kind: (label: string) =>
      main.locator('[data-component=AccordionSectionHeader]', { hasText: label }),
    search,
    tree,
    treeRows,
    treeRow,
    toggle: (name: string) => treeRow(name).locator('#toggle').click(),
    headings: table.locator('th').filter({ hasText: /./ }),
    rows,
    row: (name: string) => rows.filter({ has: page.getByText(name, { exact: true }) }),
    warning: main.getByRole('alert'),
    readTime: main.getByText(/^\d\d:\d\d:\d\d/),

    /** Through the search of the open section; ends on the device's status. */
    async open(name: string) {
      await search.fill(name)
      await treeRow(name).last().click()
      await page.waitForURL(/\/status$/)
    },
  }
}

/** What the device page has around the status views. */
export function devicePage(page: Page) {
  const main = page.getByRole('main')
  const layout = mainLayout(page)
  const alarmRows = page.getByTestId('device-alarms').locator('tbody tr')
  const alarm = (name: string) => alarmRows.filter({ hasText: name })
  return {
    openTab: (name: TabName) => layout.header.locator('nav').getByRole('link', { name }).click(),
    badge: layout.header.locator('nav').getByTestId('badge').getByText(/^\d+$/),
    backButton: layout.header.getByRole('button', { name: en.t116 }),
    alarms: {
      rows: alarmRows,
      row: alarm,
      tickBox: (name: string) => alarm(name).getByRole('button').first(),
      ticked: alarmRows.filter({ has: page.locator('input:checked') }),
      activeTab: main.getByRole('tab', { name: en.t129 }),
      clearedTab: main.getByRole('tab', { name: en.t1 }),
      acknowledge: main.getByRole('button', { name: en.t3187 }),
    },
  }
}

/** From the list of the device's kind. */
export async function openDevice(page: Page, name: string, tab?: TabName) {
  const device = devicePage(page)
  await equipmentList(page).open(name)
  if (tab) await device.openTab(tab)
  return device
}

export function historySection(page: Page) {
  const content = page.getByTestId('history-content')
  const chart = content.getByTestId('history-chart')
  /** Of the lines, and not of the grid, the axes or the legend. */
  const lines = chart.locator('path[fill=none][stroke-width="2"]')
  const texts = chart.locator('text')
  return {
    header: page.getByRole('main').getByRole('button', { name: en.t153, exact: true }),
    content,
    chart,
    lines,
    texts,
    older: content.getByRole('button', { name: en.t116 }),
    newer: content.getByRole('button', { name: en.t5341 }),
    warning: content.getByRole('alert'),

    /** Of each line, the horizontal places of its points. */
    columnsOfLines: () =>
      lines.evaluateAll((paths) =>
        paths.map((path) =>
          path
            .getAttribute('d')
            ?.match(/[ML][\d.]+/g)
            ?.join(),
        ),
      ),

    /** The dates and times along the axis, of a unit that writes day, month, year. */
    async axisTimes() {
      const text = (await texts.allTextContents()).join(' ')
      return Array.from(
        text.matchAll(/(\d\d)\/(\d\d)\/(\d+) ([\d:]{8})/g),
        ([, day, month, year, time]) => Date.parse(`${month}/${day}/${year} ${time}`),
      )
    },
  }
}
