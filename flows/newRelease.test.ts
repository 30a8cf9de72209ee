import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, inject, onTestFinished } from 'vitest'
import { type Pages, startPageServer } from '../simulator/http/pages'
import { olderSite } from '../simulator/sites/smallSites'
import { aboutPage } from './pages/information'
import { mainLayout } from './pages/mainLayout'
import { enter } from './support/enter'
import { test } from './support/fixtures'

const DAY_MS = 24 * 3600_000

test('an open page shows a new release once it is reloaded, though its host lets browsers keep files', async ({
  prepareApp,
}) => {
  const folder = mkdtempSync(join(tmpdir(), 'web-host-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  cpSync(inject('pagesFolder'), folder, { recursive: true })
  const release: Pages = {
    folder,
    releasedAt: new Date(Date.now() - 100 * DAY_MS),
    settings: { WEBSITE_NAME: 'Old name' },
  }
  const host = await startPageServer(release)
  onTestFinished(host.stop)
  const app = await prepareApp({ site: olderSite(), context: { serviceWorkers: 'allow' } })
  const { page } = app
  const seen = async () => ({
    texts: await aboutPage(page).text.getByRole('heading').first().innerText(),
    hasAlarms: (await mainLayout(page).alarmCount.count()) === 1,
    settings: await page.title(),
    page: await page.locator('html').getAttribute('data-release'),
  })

  await enter({ ...app, url: host.url('http:') }, '/information')
  await page.waitForFunction(() => navigator.serviceWorker.controller, null, { timeout: 50_000 })
  // Now the worker has brought the files, and an open page keeps some in its memory.
  await page.reload()
  expect(await seen()).toMatchObject({ hasAlarms: true, settings: 'Old name', page: null })

  const change = (file: string, from: RegExp | string, to: string) =>
    writeFileSync(join(folder, file), readFileSync(join(folder, file), 'utf8').replace(from, to))
  change('index.html', '<html', '<html data-release="new"')
  change('version-updates.json', /# Version [\d.]+/, '# Version 99')
  release.releasedAt = new Date()
  release.settings = { WEBSITE_NAME: 'New name' }
  release.flags = { AlarmManagement: false }
  await page.reload()

  expect(await seen()).toEqual({
    texts: 'Version 99',
    hasAlarms: false,
    settings: 'New name',
    page: 'new',
  })
}, 120_000)
