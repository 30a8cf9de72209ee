/*
 * Runs real simulated sites and talks to them over HTTP, checking what a client sees on the wire:
 * refusals, planned trouble, restarts, ports and files. Tests get their site from siteForTest,
 * which stops it when the test ends, so they share no state. Commands go out through ask for a
 * parsed reply, or through post or fetch where the raw status and text matter. Where a command has
 * to be caught in flight, the test leaves its promise pending and polls the unit's log before
 * going on.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { runInNewContext } from 'node:vm'
import { expect, onTestFinished, test } from 'vitest'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { siteForTest } from './siteForTest'
import { oneUnitSite, twoUnitSite } from './sites/smallSites'
import { ask, post, recordsAt } from './testClient'
import type { Trouble } from './trouble'

// A refused command still comes back with HTTP status 200; the client learns of the refusal only
// from the error code in the XML.
test.each([
  ['not encoded', '<cmd action="getauth"/>', '6'],
  ['wrongly encoded', '%3Ccmd%E0', '6'],
  ['encoded as a form', '%3Ccmd+action%3D%22getauth%22%2F%3E', '9'],
  ['no command', '%3Cresp%2F%3E', '68'],
])('a body that is %s is refused', async (_, body, code) => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const response = await fetch(unit.url, { method: 'POST', body })

  expect(response.status).toBe(200)
  expect(await response.text()).toContain(`<resp error="${code}">`)
})

// Plain objects inherit a member called "constructor", so a careless lookup by action name would
// find a function here instead of nothing.
test('an unknown action is refused', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  expect((await ask(unit, 'constructor')).attributes.error).toBe('11')
})

// Each row gives the trouble, the HTTP status and a pattern for the raw body. The anchors matter:
// "broken-xml" must stop in the middle of an attribute, and "empty-body" must hold nothing at all.
// The row with a delay expects the usual reply, only later.
test.each<[Trouble, number, RegExp]>([
  ['http-500', 500, /^Internal/],
  ['http-401', 401, /error="15"/],
  ['broken-xml', 200, /name="Dai$/],
  ['empty-body', 200, /^$/],
  ['missing-error', 200, /^<resp\/>$/],
  ['operation-failed', 200, /error="0" operation="Failed"/],
  [{ error: XmlErrorCode.ALARM_REF, message: 'Gone' }, 200, /error="12">Gone/],
  [{ delay: 5 }, 200, /authorization="0"/],
])('the trouble %o', async (trouble, status, body) => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  unit.trouble(trouble)
  const response = await post(unit, { action: 'getauth' })

  expect(response.status).toBe(status)
  expect(await response.text()).toMatch(body)
})

test('trouble hits only the commands it was planned for', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  // Counting covers read_units alone: the first passes because of `after: 1`, read_hvac in between
  // neither counts nor suffers, the next two are cut, and the last is answered again.
  unit.trouble('closed-connection', { action: 'read_units', after: 1, times: 2 })

  const answered = []
  for (const action of ['read_units', 'read_hvac', 'read_units', 'read_units', 'read_units']) {
    answered.push(await ask(unit, action).then(Boolean, () => false))
  }
  expect(answered).toEqual([true, true, false, false, true])
})

test('a command that gets no answer holds up neither the others nor the stop', async () => {
  const site = await siteForTest(oneUnitSite())
  const [unit] = site.units
  unit.trouble('no-answer', { action: 'read_hvac' })
  // Not awaited, since it settles only when the site stops. The catch is attached at once, so that
  // the later rejection has a handler.
  const outcome = ask(unit, 'read_hvac').catch(() => 'cut off')
  // A command enters the log before its trouble begins, so one entry proves that it has arrived
  // and is now hanging.
  await expect.poll(() => unit.log).toHaveLength(1)

  expect((await ask(unit, 'read_units')).attributes.error).toBe('0')
  await site.stop()
  expect(await outcome).toBe('cut off')
})

test('a restarting unit is away for its time and comes back without sessions', async () => {
  const site = await siteForTest(twoUnitSite({}, { restartTime: 60_000 }))
  const [main, annex] = site.units
  const before = await ask(main, 'read_units')
  // Asked before the restart, so that the check for no sessions at the end is made on a unit that
  // has already dealt with a client.
  await ask(annex, 'getauth')
  await ask(annex, 'update_software', { sw_upgrade_cmd: 'restart_app' })

  await expect(ask(annex, 'read_units')).rejects.toThrow()
  // Index 1 is the annex in the main unit's list: the main unit keeps answering and reports its
  // neighbour as offline.
  expect(recordsAt(await ask(main, 'read_units'), 'unit')[1]).toHaveProperty('online', '0')

  // Moves the site's clock by the whole restart time, so the test need not wait a real minute.
  site.advanceClock(60_000)
  expect((await ask(annex, 'read_units')).attributes.unit_addr).toBe('1')
  expect(await ask(main, 'read_units')).toEqual(before)
  expect(annex.sessions.size).toBe(0)
})

test('a command that is still waiting is lost in a restart', async () => {
  // With an endless restart time the unit cannot come back during the test and answer after all.
  const [unit] = (await siteForTest(oneUnitSite({ restartTime: Infinity }))).units
  let release = () => {}
  // The promise runs its function at once, so `release` is already the real resolver when it is
  // called below.
  unit.trouble({ until: new Promise<void>((resolve) => (release = resolve)) })
  const outcome = ask(unit, 'getauth').catch(() => 'cut off')
  await expect.poll(() => unit.log).toHaveLength(1)

  // This reply arrives while getauth is still held, so the trouble was used up by the first
  // command. Releasing getauth afterwards lets it go on in a unit that has restarted since, where
  // it must be dropped before it can open a session.
  await ask(unit, 'force_reset')
  release()
  expect(await outcome).toBe('cut off')
  expect(unit.sessions.size).toBe(0)
})

test('a unit whose wished port is taken gets another', async () => {
  const [first] = (await siteForTest(oneUnitSite())).units
  // Asks for a port that the first unit is still listening on. The name "Late" in the reply shows
  // that the second unit answered, not the first.
  const [second] = (await siteForTest(oneUnitSite({ name: 'Late' }), { firstPort: first.port }))
    .units

  expect((await ask(second, 'read_units')).attributes.unit_name).toBe('Late')
})

test('a unit serves the pages in embedded mode, and nothing outside their folder', async () => {
  const root = mkdtempSync(join(tmpdir(), 'pages-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  // The secret lies right beside the served folder, so a path that climbs one level would reach an
  // existing file, and a 404 cannot come from its mere absence.
  const folder = join(root, 'dist')
  mkdirSync(folder)
  writeFileSync(join(root, 'secret.txt'), 'secret')
  // The script ends in a line comment without a line break, so a setting appended on that same
  // line would be swallowed by it. Running the result shows that the setting takes effect.
  writeFileSync(join(folder, 'env.js'), "window.env = { QYW_APP_QYW_VERSION: '1' } // the end")
  writeFileSync(join(folder, 'feature-flags.json'), '{"History":true,"Reports":true}')
  const pages = { folder, flags: { Reports: false } }
  const [unit] = (await siteForTest(oneUnitSite(), { pages })).units
  const get = (path: string) => fetch(`${unit.baseUrl}/${path}`)

  const window = {}
  runInNewContext(await (await get('env.js')).text(), { window })
  expect(window).toEqual({ env: { QYW_APP_QYW_VERSION: '1', QYW_APP_IS_EMBEDDED: 'true' } })
  expect(await (await get('feature-flags.json')).json()).toEqual({ History: true, Reports: false })
  // A plain "../" would be resolved by fetch before sending, so the separators are encoded. The
  // third path is encoded twice and still holds escapes after one decoding; "%E0" is not valid
  // UTF-8 and must give a 404 too, not an exception.
  for (const path of ['..%2Fsecret.txt', '..%5Csecret.txt', '%252e%252e%2Fsecret.txt', '%E0']) {
    expect((await get(path)).status).toBe(404)
  }
})

test("a unit's own files are served by name, and only those of the public area", async () => {
  // Both files exist, so the 404 below is due to the area. The space in the first name travels as
  // "%20" and has to be decoded before the lookup.
  const files = { 'ramdisk_html/floor plan.svg': '<svg/>', 'user/private.txt': 'private' }
  const [unit] = (await siteForTest(oneUnitSite({ files }))).units

  expect(await (await fetch(`${unit.baseUrl}/floor plan.svg`)).text()).toBe('<svg/>')
  expect((await fetch(`${unit.baseUrl}/..%2Fuser%2Fprivate.txt`)).status).toBe(404)
})
