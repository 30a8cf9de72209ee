import { readFile } from 'node:fs/promises'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { menuSite } from '../../simulator/sites/smallSites'
import { readZip } from '../../testing/readZip'
import { configurationList } from '../pages/configurationList'
import { dashboardOf } from '../pages/dashboard'
import { type App, test } from '../support/fixtures'

const DOWNLOAD = '/configuration/20091-6/20079-7'

function nodeDownload({ page, site }: App) {
  const question = page.getByTestId('polling-suspension-modal')
  return {
    start: () => page.getByRole('button', { name: 'Download network nodes' }).click(),
    finish: () => site.advanceClock(12_000),
    progress: page.getByTestId('download-progress-modal'),
    question,
    no: question.getByRole('button', { name: en.t299 }),
    uploads: () =>
      site.units[0]
        .commands('write_list')
        .filter(({ attributes }) => attributes.enterfunc === '100277'),
    /** Until two more polls have been sent, the first of which has then been drawn. */
    async passPolls() {
      const count = () => site.units[0].commands('read_list').length
      const before = count()
      await expect.poll(count).toBeGreaterThan(before + 1)
    },
  }
}

test('a renamed relay has its new name in the selector and on the dashboard', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp('/', { site: menuSite() })
  const list = configurationList(page)
  const tile = dashboardOf(page).tile('misc')
  await tile.row('Rail heat').first().waitFor()

  await page.goto('#/configuration/20091-10/20081-0')
  await list.device.choose('Rail heat')
  await list.row('Name').getByText('Rail heat').waitFor()
  await list.editor('Name').enter('Frame heater')
  await list.device.shows('Frame heater')
  expect(site.units[0].row('20081-0', 'Name').value).toBe('Door air curtain')

  await page.getByTitle(en.t4016).click()
  await tile.row('Frame heater').waitFor()
})

test('the home button follows the home screen row, and no other', async ({ enterApp }) => {
  const { page, site } = await enterApp('/configuration/20091-2/20085-0', { site: menuSite() })
  const list = configurationList(page)
  const homeLink = () => page.getByTitle(en.t4016).getAttribute('href')

  await list.editor('Home screen').choose('Alarms')
  await expect.poll(homeLink).toContain('/alarms')
  await list.editor('Date format').choose('MM/DD/YYYY')
  await expect.poll(() => site.units[0].row('20085-0', 'Date format').value).toBe(1)
  await list.row('Date format').getByRole('combobox', { disabled: false }).waitFor()
  expect(await homeLink()).toContain('/alarms')
})

test('a node download shows its progress, and uploads on Yes only', async ({ enterApp }) => {
  const app = await enterApp(DOWNLOAD, { site: menuSite() })
  const [main] = app.site.units
  const download = nodeDownload(app)

  await download.start()
  await download.progress.getByText(/Downloading node \d/).waitFor()
  await app.page.keyboard.press('Escape')
  await download.progress.getByText(/\d+ of \d+ nodes done/).waitFor()
  download.finish()
  await download.no.press('Enter')
  await download.passPolls()
  expect(await app.page.getByRole('dialog').count()).toBe(0)
  expect([download.uploads(), main.record.pollingSuspended]).toEqual([[], true])

  await download.start()
  await download.progress.waitFor()
  download.finish()
  await download.question.getByText(en.t3780).waitFor()
  await app.page.keyboard.press('Enter')
  await configurationList(app.page).row('Polling').getByText('Running').waitFor()
  expect(download.uploads()).toHaveLength(1)
})

test('a refused download asks nothing, and one whose unit goes away can be closed', async ({
  enterApp,
}) => {
  const app = await enterApp(DOWNLOAD, { site: menuSite({ pollingSuspended: true }) })
  const [main] = app.site.units
  const download = nodeDownload(app)

  main.trouble({ error: XmlErrorCode.OFFLINE_NODE }, { action: 'write_list' })
  await download.start()
  await app.page.getByTestId('configurationListItem-xmError-notification').first().waitFor()
  await download.passPolls()
  await download.passPolls()
  expect(await app.page.getByRole('dialog').count()).toBe(0)

  await download.start()
  await download.progress.waitFor()
  main.trouble('closed-connection', { action: 'read_list', times: Infinity })
  await download.progress.getByText(en.t4100).waitFor()
  await download.progress.getByRole('button', { name: en.t3236 }).click()
  await download.progress.waitFor({ state: 'detached' })

  download.finish()
  main.recover()
  await download.question.waitFor()
})

test('the history archive is saved as one zip, or not at all', async ({ enterApp }) => {
  const { page, site } = await enterApp('/configuration/20091-11/20034-0', {
    site: menuSite({ pieceSize: 300 }),
  })
  const exportButton = page.getByRole('button', { name: 'Export archive' })
  const downloads: string[] = []
  page.on('download', (download) => downloads.push(download.suggestedFilename()))

  site.units[0].trouble('http-500', {
    action: 'get_file',
    attributes: { filename: 'sensor_history.csv' },
  })
  await exportButton.click()
  await page.getByText(en.t3808).waitFor()

  const [download] = await Promise.all([page.waitForEvent('download'), exportButton.click()])
  const files = readZip(await readFile(await download.path()))
  expect(downloads).toEqual([expect.stringMatching(/^Main_HistoryArchive_\d{8}_\d{6}\.zip$/)])
  expect(Object.keys(files)).toEqual(['case_history.csv', 'sensor_history.csv'])
  const lines = String(files['case_history.csv']).trim().split(/\r?\n/)
  expect([lines[0], lines.length]).toEqual([expect.stringMatching(/^Time,Dairy 1,Dairy 2/), 25])
})
