// The harness itself, on a page of three lines: a net with holes would let every flow pass.
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect } from 'vitest'
import { test } from './fixtures'

const folder = mkdtempSync(join(tmpdir(), 'pages-'))
writeFileSync(
  join(folder, 'index.html'),
  '<link rel="icon" href="data:,"><script src="env.js"></script>',
)
writeFileSync(join(folder, 'env.js'), "window.env = { QYW_APP_WEBSITE_NAME: 'Demo' }")
afterAll(() => rmSync(folder, { recursive: true }))

test('a page gets its settings and reaches a unit across origins', async ({ openApp }) => {
  const { page, site } = await openApp({ folder, settings: { EXPERIMENTAL: 'true' } })

  expect(await page.evaluate('window.env')).toMatchObject({
    QYW_APP_WEBSITE_NAME: 'Demo',
    QYW_APP_EXPERIMENTAL: 'true',
    QYW_APP_UPDATE_SERVER_URL: site.updateServer.url,
  })
  const answer = await page.evaluate(async (url) => {
    const body = encodeURIComponent('<cmd action="read_units"/>')
    const response = await fetch(url, { method: 'POST', headers: { 'rzhm-auth': 'old' }, body })
    return response.text()
  }, site.units[0].url)
  expect(answer).toContain('error="100"')
})

test('what goes wrong in a page is noticed', async ({ openApp, problems, allowErrors }) => {
  const { page } = await openApp({ folder })
  allowErrors(/./)
  const failed = page.waitForEvent('requestfailed')

  await page.evaluate(async () => {
    console.error('Written')
    await fetch('missing.js')
    await fetch('https://127.0.0.2/').catch(() => {})
    setTimeout(() => {
      throw new Error('Thrown')
    })
    document.head.append(Object.assign(document.createElement('script'), { text: 'forbidden()' }))
  })

  expect((await failed).failure()?.errorText).toBe('net::ERR_NAME_NOT_RESOLVED')
  await expect
    .poll(() => problems.seen.toSorted())
    .toEqual([
      'Blocked request: https://127.0.0.2/',
      expect.stringContaining('Content Security Policy'),
      expect.stringContaining('missing.js'),
      expect.stringContaining('Written'),
      expect.stringContaining('Thrown'),
    ])
})
