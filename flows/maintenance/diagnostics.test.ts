/*
 * Checks the diagnostic log page and the report export against logs and files of simulated units.
 * Entries are written into a unit's log, then looked for on the page after an opening or a
 * refresh, and exported files are compared with the unit's bytes. Holds and faults make units
 * slow, broken or silent, to show that a failure is reported with the unit's name and does not
 * disturb what is already shown or still running.
 */
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { threeUnitSite, twoUnitSite } from '../../simulator/sites/smallSites'
import { diagnosticReports, diagnosticsPage } from '../pages/diagnostics'
import { systemPage } from '../pages/system'
import { test } from '../support/fixtures'
import { savedFile } from '../support/savedFile'

test('the log is filtered, searched and sorted as a whole, not by the page', async ({
  enterApp,
}) => {
  // The tag, the quotes, the comma and the umlaut come back unchanged only if the message is
  // treated as plain text all the way.
  const markup = '<img src=x onerror=alert(1)> "Kühlraum", 4'
  const { page } = await enterApp('/diagnostics', {
    prepare({ site }) {
      // Written before the markup message, which therefore is the newest and must come first.
      site.units[0].writeLog({ message: 'Watchdog fed', type: 'Debug' })
      site.units[0].writeLog({ message: markup })
    },
  })
  const log = diagnosticsPage(page)
  await expect.poll(() => log.rows.count()).toBe(50)
  expect((await log.messages())[0]).toBe(markup)
  expect(await log.eventTypes()).not.toContain('Debug')

  await log.switchDebug()
  await expect.poll(log.messages).toContain('Watchdog fed')
  await log.switchDebug()
  await expect.poll(log.eventTypes).not.toContain('Debug')

  // The entry is found in lower case, and although the switch for its type is off again.
  await log.search.fill('watchdog')
  await expect.poll(log.messages).toEqual(['Watchdog fed'])
  await log.search.fill('qqq')
  expect(await log.emptyText.textContent()).toBe('No searched data found')
  await log.search.clear()

  await expect.poll(() => log.rows.count()).toBe(50)
  const newest = (await log.timestamps()).sort().reverse()
  await log.turnTo(2)
  // Waits for the page to turn; otherwise the timestamps below could still be those of page one.
  await expect.poll(log.messages).not.toContain(markup)
  // The oldest is taken from page two, so this relies on the log ending there, and on timestamps
  // that sort correctly as text.
  const oldest = (await log.timestamps()).sort()[0]
  // Clicked on page two, the heading has to bring the newest entries of page one. Sorting only the
  // visible rows would fail here.
  await log.heading(en.t907).click()
  await expect.poll(log.timestamps).toEqual(newest)
  await log.heading(en.t907).click()
  await expect.poll(async () => (await log.timestamps())[0]).toBe(oldest)
})

test('no timestamp is cut on a tablet or in a small window', async ({ enterApp }) => {
  const { page } = await enterApp('/diagnostics')
  const { rows } = diagnosticsPage(page)
  const timestamp = rows.first().locator('td').last()
  // The last is a window of 1024 px without its scroll bar.
  for (const width of [700, 768, 900, 992, 1007]) {
    await page.setViewportSize({ width, height: 700 })
    const message = `at ${width} px`
    // Polled because the layout follows the resize, with the width in the message to tell which
    // round failed.
    await expect.poll(() => timestamp.evaluate(isWhole), { message }).toBe(true)
  }
})

/**
 * Runs inside the browser, so it can use only its argument and the page's globals. The first check
 * finds content wider than its cell, such as 140 px in 120; the second finds a cell reaching past
 * the window's right edge.
 */
function isWhole(cell: Element) {
  return cell.scrollWidth <= cell.clientWidth && cell.getBoundingClientRect().right <= innerWidth
}

test('a refresh shows a new log of the same length, and a failed one says so', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/status of 500/)
  const reading = { action: 'export_diagnostic_log' }
  const { page, site } = await enterApp('/diagnostics', {
    // Makes the very first read fail, so the page starts empty; the fault is then spent and the
    // refresh succeeds.
    prepare: ({ site }) => site.units[0].trouble('http-500', reading),
  })
  const [main] = site.units
  const log = diagnosticsPage(page)
  expect(await log.emptyText.textContent()).toBe(en.t900)
  await log.refreshButton.click()
  await expect.poll(() => log.rows.count()).toBe(50)

  // The page already shows its full 50 rows, so the new entry can be recognised by its message but
  // not by the row count.
  main.writeLog({ message: 'Door left open' })
  await log.refreshButton.click()
  await expect.poll(log.messages).toContain('Door left open')

  main.trouble('http-500', reading)
  await log.refreshButton.click()
  await page.getByText(en.t4100).waitFor()
  // A failed refresh adds its notice but keeps the rows read before.
  expect(await log.messages()).toContain('Door left open')
})

test('log and export are those of the chosen unit, read anew at each opening', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/system', { site: twoUnitSite() })
  const [main, annex] = site.units
  const system = systemPage(page)
  const log = diagnosticsPage(page)
  for (const message of ['First visit', 'Second visit']) {
    // Each round adds an entry before opening the log, so a log kept from the first visit would
    // lack the second message.
    annex.writeLog({ message })
    await system.selectUnit('Annex')
    await system.tile(en.t3133).click()
    await expect.poll(log.messages).toContain(message)
    expect(await page.getByRole('main').innerText()).toContain('Unit 1: Annex')
    // Only the first round goes back, as the export below needs the log page open.
    if (message === 'First visit') await page.goBack()
  }

  annex.trouble('broken-xml', { action: 'export_debug_logs' })
  await log.exportButton.click()
  await page.getByText(`Unit 1: Annex: ${en.t3134}`).waitFor()

  const { name, bytes } = await savedFile(page, () => log.exportButton.click())
  expect(bytes).toEqual(annex.files.get(`ramdisk/${name}`))
  // Makes sure the file holds bytes beyond ASCII, without which the comparison above could not
  // reveal a re-encoding.
  expect(bytes.some((byte) => byte > 127)).toBe(true)
  expect(main.commands('export_debug_logs')).toEqual([])
})

test('reports: a failing unit is named while another is still at work, and that one is saved', async ({
  enterApp,
  allowErrors,
}) => {
  allowErrors(/net::ERR_/)
  const { page, site } = await enterApp('/system', {
    site: threeUnitSite(),
    prepare: ({ site }) => site.units[2]?.restart(Infinity),
  })
  const [main, annex] = site.units
  const reports = diagnosticReports(page)
  await reports.open()
  expect(await reports.box('Unit 2: Bakery').isDisabled()).toBe(true)
  // The boxes start ticked: the first round of clicks clears both and disables the export, and the
  // second ticks them again.
  for (const isTicked of [false, true]) {
    for (const name of ['Unit 0: Main', 'Unit 1: Annex']) await reports.box(name).click()
    expect(await reports.exportButton.isEnabled()).toBe(isTicked)
  }

  const exporting = { action: 'export_debug_logs' }
  // Main is kept at work while Annex fails at once, so the notice has to appear before all units
  // are done.
  const release = main.hold(exporting)
  annex.trouble('broken-xml', exporting)
  await reports.exportButton.dblclick()
  expect(await reports.notice.textContent()).toContain(`Unit 1: Annex: ${en.t3134}`)
  expect(await reports.exportButton.isEnabled()).toBe(false)

  // Releasing Main is what triggers the download, so it is passed as the action to wait on.
  const { name, bytes } = await savedFile(page, async () => release())
  expect(name).toBe('Unit0_debug_logs.txt')
  expect(bytes).toEqual(main.files.get('ramdisk/debug_logs.txt'))
  await expect.poll(() => reports.exportButton.isEnabled()).toBe(true)
  // One command for each unit, despite the double click.
  expect([main, annex].map((unit) => unit.commands(exporting.action).length)).toEqual([1, 1])
})

test('reports: a hung unit is named as soon as any other read of it would fail', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/system', {
    prepare: ({ page }) => page.clock.install(),
  })
  const [, annex] = site.units
  const reports = diagnosticReports(page)
  await reports.open()
  // Unlike a click, check leaves a box alone that is already ticked.
  for (const name of ['Unit 0: Main', 'Unit 1: Annex']) await reports.box(name).check()
  annex.trouble('no-answer', { times: Infinity })
  // Main's file is saved while Annex still hangs; only then does the clock jump, to let the silent
  // request run into its limit.
  await savedFile(page, () => reports.exportButton.click())
  await page.clock.fastForward(30_000)
  expect(await reports.notice.textContent()).toContain(`Unit 1: Annex: ${en.t3134}`)
})
