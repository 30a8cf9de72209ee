import { readFile } from 'node:fs/promises'
import { parse } from 'csv-parse/sync'
import type { Locator, Page } from 'playwright'
import en from '@/runtime/messages/en.json'

/** The open one of the three lists. */
export function alarmList(page: Page) {
  const table = page.getByTestId('alarms-table')
  const rows = table.locator('[aria-rowindex]')
  const bar = page.getByTestId('alarms-commandBar')
  const scroller = table.locator('.virtual-grid')
  return {
    rows,
    scroller,
    row: (text: string) => rows.filter({ hasText: text }),
    /** The alarm texts of the drawn rows, from the top. */
    names: () => rows.locator('[role=cell]:nth-child(2)').allTextContents(),
    headings: table.getByRole('columnheader'),
    skeletons: table.getByTestId('alarm-skeleton'),
    empty: page.getByTestId('content-emptyState'),
    warning: page.getByRole('main').getByRole('alert'),
    footer: page.getByTestId('alarms-footer'),
    acknowledgeAllButton: buttonOf(bar, en.t15),
    exportButton: buttonOf(bar, en.t313),
    refreshButton: buttonOf(bar, en.t60),
    topButton: buttonOf(page, en.t4343),
    filterButton: buttonOf(bar, en.t600),
    sortBy: (title: string) =>
      table.getByRole('columnheader', { name: title, exact: true }).click(),
    scrollToEnd: () => scroller.evaluate((body) => body.scrollTo(0, body.scrollHeight)),

    async toggleFilter(actionNumber: number) {
      await buttonOf(bar, en.t600).click()
      await page.getByText(`${en.t599} ${actionNumber}`, { exact: true }).click()
      await page.getByTestId('alarms-footer').click()
    },
  }
}

export function alarmInfoDialog(page: Page) {
  const box = page.getByTestId('alarm-info-modal')
  return {
    box,
    field: (label: string) => box.locator(`dt:text-is("${label}") + dd`),
    done: buttonOf(box, en.t108),
    goToDevice: buttonOf(box, en.t3000),
    acknowledge: buttonOf(box, en.t14),
  }
}

/** For all alarms of the site, and for those ticked on a device's page. */
export function acknowledgeDialog(page: Page) {
  const box = page.getByTestId('alarm-acknowledge-modal')
  return { box, ok: buttonOf(box, en.t44), cancel: buttonOf(box, en.t45) }
}

export function exportDialog(page: Page) {
  const box = page.getByTestId('alarm-export-modal')
  const ok = buttonOf(box, en.t44)
  return {
    box,
    ok,
    cancel: buttonOf(box, en.t45),
    choice: (label: string) => box.getByRole('checkbox', { name: label }),
    toggle: (label: string) => box.getByText(label, { exact: true }).click(),

    /** Presses OK, and gives the lines of the saved file with this name. */
    async save(fileName: string): Promise<string[][]> {
      const saved = page.waitForEvent('download', (file) => file.suggestedFilename() === fileName)
      await ok.click()
      return parse(await readFile(await (await saved).path()), { relaxColumnCount: true })
    },
  }
}

export function clearedAlarmsLog(page: Page) {
  const rows = page.getByTestId('cleared-alarms-table').locator('tbody tr:has(td + td)')
  return {
    rows,
    cells: () =>
      rows.evaluateAll((lines) =>
        lines.map((line) => [...line.children].map(({ textContent }) => textContent)),
      ),
    refreshButton: buttonOf(page.getByRole('main'), en.t60),
    nextPageButton: buttonOf(page, en.t4002),
  }
}

function buttonOf(within: Page | Locator, name: string) {
  return within.getByRole('button', { name, exact: true })
}
