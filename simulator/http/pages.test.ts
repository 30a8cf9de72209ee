import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { startPageServer } from './pages'

test('a page host compresses texts for whoever can read them', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'pages-'))
  const script = 'start()\n'.repeat(500)
  writeFileSync(join(folder, 'start.js'), script)
  const host = await startPageServer({ folder, isCompressed: true })
  onTestFinished(async () => {
    await host.stop()
    rmSync(folder, { recursive: true })
  })

  for (const [accepted, isShort] of [
    ['gzip, br', true],
    ['identity', false],
  ] as const) {
    const headers = { 'accept-encoding': accepted }
    const response = await fetch(`${host.url('http:')}start.js`, { headers })
    expect(Number(response.headers.get('content-length')) < script.length).toBe(isShort)
    expect(await response.text()).toBe(script)
  }
})
