import type { Page } from 'playwright'
import { expect } from 'vitest'
import en from '@/runtime/messages/en.json'
import { oneUnitSite } from '../../simulator/sites/smallSites'
import { logIn, loginPage } from '../pages/loginPage'
import { systemPage } from '../pages/system'
import { test } from '../support/fixtures'
import { passTimeUntil } from '../support/passTime'

const ROUTE = '/software-rollback'

function rollbackPage(page: Page) {
  const bar = page.getByTestId('softwareRollbackPage-commandbar')
  const table = page.getByTestId('software-rollback-table')
  return {
    table,
    open: bar.getByRole('button', { name: en.t911 }),
    refresh: bar.getByRole('button', { name: en.t60 }),
    confirm: page.getByTestId('software-rollback-button'),
    notice: page.getByTestId('show-error-notification').first(),
    versionsOf: (name: string) =>
      table.getByRole('row', { name }).getByRole('cell').allTextContents(),
  }
}

test('one rollback is sent, and tells that it got no answer, and the former version is back', async ({
  enterApp,
}) => {
  const app = await enterApp(ROUTE, {
    site: oneUnitSite({ onRestart: 'closes', restartTime: 60_000 }),
  })
  const { page, site } = app
  const [main] = site.units
  const screen = rollbackPage(page)
  const [current, former] = [main.versions().software, main.backupVersions().software]
  await expect.poll(() => screen.versionsOf('sm_app')).toEqual(['sm_app', current, former])

  await screen.open.click()
  await screen.confirm.dblclick()
  await expect.poll(() => main.versions().software).toBe(former)
  expect(await screen.confirm.isDisabled()).toBe(true)
  const unconfirmed = page.getByRole('alert').filter({ hasText: en.t5202 })
  await unconfirmed.waitFor()
  await page.keyboard.press('Escape')
  await unconfirmed.getByRole('button', { name: en.t3236 }).click()

  // The unit is still restarting.
  await screen.refresh.click()
  await screen.table.getByText(en.t900).waitFor()
  expect(await screen.open.isDisabled()).toBe(true)
  expect(await screen.notice.count()).toBe(0)

  site.advanceClock(60_000)
  await screen.refresh.click()
  await loginPage(page).form.waitFor()
  await logIn(app)
  await page.goto(`${app.url}#${ROUTE}`)
  await expect.poll(() => screen.versionsOf('sm_app')).toEqual(['sm_app', former, current])
  expect(main.commands('software_rollback')).toHaveLength(1)
  expect(main.commands('software_rollback')[0]?.attributes).not.toHaveProperty('lang')
})

test('a browser that finds its connection cut by the restart does not order a second one', async ({
  enterApp,
}) => {
  const app = await enterApp(ROUTE, {
    site: oneUnitSite({ security: 'compatible', onRestart: 'hangs', restartTime: 20_000 }),
    prepare: ({ page }) => page.clock.install(),
  })
  const [main] = app.site.units
  const screen = rollbackPage(app.page)
  const former = main.backupVersions().software
  await screen.open.click()
  await screen.confirm.click()
  await expect.poll(() => main.versions().software).toBe(former)

  const unconfirmed = app.page.getByRole('alert').filter({ hasText: en.t5202 })
  await passTimeUntil(app, unconfirmed)
  app.site.advanceClock(60_000)
  await app.page.keyboard.press('Escape')
  await unconfirmed.getByRole('button', { name: en.t3236 }).click()
  await screen.refresh.click()
  await expect.poll(() => screen.versionsOf('sm_app')).toContain(former)
  expect(main.commands('software_rollback')).toHaveLength(1)
})

test('the rollback names the login unit and goes there, whichever unit was chosen before', async ({
  enterApp,
}) => {
  const { page, site, url } = await enterApp('/system')
  const [main, annex] = site.units
  const screen = rollbackPage(page)
  await systemPage(page).selectUnit('Annex')
  await page.goto(`${url}#${ROUTE}`)

  await screen.open.click()
  expect(await page.getByTestId('software-rollback-modal').innerText()).toContain('Unit 0: Main')
  await screen.confirm.click()
  await expect.poll(() => main.commands('software_rollback')).toHaveLength(1)
  expect(annex.commands('software_rollback')).toEqual([])
})

test('a refused rollback is told with its reason', async ({ enterApp }) => {
  const { page, site } = await enterApp(ROUTE)
  const screen = rollbackPage(page)
  site.units[0].trouble({ returnCode: '7' }, { action: 'software_rollback' })

  await screen.open.click()
  await screen.confirm.click()
  await expect.poll(() => screen.notice.innerText()).toMatch(/An error occurred.*return code 7/s)
})

test('a rollback that a hung unit does not answer says so after a minute, and is not broken off', async ({
  enterApp,
}) => {
  const { page, site } = await enterApp(ROUTE, { prepare: ({ page }) => page.clock.install() })
  const [main] = site.units
  const screen = rollbackPage(page)
  const release = main.hold({ action: 'software_rollback' })

  await screen.open.click()
  await screen.confirm.click()
  await expect.poll(() => main.commands('software_rollback')).toHaveLength(1)
  await page.clock.fastForward(60_000)
  await page.getByRole('alert').filter({ hasText: en.t5202 }).waitFor()
  const answer = page.waitForResponse((response) =>
    Boolean(response.request().postData()?.includes('software_rollback')),
  )
  release()
  expect((await answer).status()).toBe(200)
})
