/*
 * Runs file transfers against a simulated unit through its commands: downloads in pieces, uploads
 * in two pieces, and exports that name a file to fetch. Each test starts its own site, so no
 * stored file carries over. The upload helper sends the same 100 random bytes with different size
 * fields, and the expected error code tells which rule the unit applied. The exported helper runs
 * a command and then downloads whatever file the reply names.
 */
import { randomBytes, X509Certificate } from 'node:crypto'
import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { oneUnitSite } from '../sites/smallSites'
import type { RunningUnit } from '../startSite'
import { ask, download } from '../testClient'
import { type Fields, textElements } from '../wire/xml'
import { addGeneratedFile } from './files'

const CONTENT = randomBytes(100)

test.each([
  { access_area: 'user' },
  { directory: '/User/' },
  { directory: 'user', access_area: 'user' },
  {},
])('a file comes in pieces that join, addressed as %o', async (place) => {
  // 100 bytes in pieces of 31 make 31 + 31 + 31 + 7, hence the four get_file commands expected
  // below.
  const changes = { files: { 'user/floor.flp': CONTENT }, pieceSize: 31, quotesOffsets: true }
  const [unit] = (await siteForTest(oneUnitSite(changes))).units

  expect(await download(unit, { filename: 'floor.flp', ...place })).toEqual(CONTENT)
  expect(unit.commands('get_file')).toHaveLength(4)
})

// The last two differ: "attic" is no known area, while "ramdisk_edf" is known but does not hold
// the file. Each fault is spread last, so it overrides a valid field.
test.each([
  [{ filename: undefined }, '93'],
  [{ access_area: 'attic' }, '102'],
  [{ offset: 9999 }, '104'],
  [{ access_area: 'ramdisk_edf' }, '107'],
])('a download with %o is refused', async (fault, code) => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const answer = await ask(unit, 'get_file', { filename: 'unit_info.csv', offset: 0, ...fault })

  expect(answer.attributes.error).toBe(code)
})

/** Sends CONTENT as 136 characters in two pieces, cut inside a group of four. */
async function upload(unit: RunningUnit, action: string, size: number, second: Fields = {}) {
  // 69 is 17 groups of four plus one character, so neither piece can be decoded alone. The bar is
  // no base64 character and therefore splits only here.
  const text = CONTENT.toString('base64').replace(/^.{69}/, '$&|')
  const [head, tail] = text.split('|').map((b64) => textElements({ b64 }))
  const common = { filename: 'new.bin', size, offset: CONTENT.length }
  const { file_id } = (await ask(unit, action, { ...common, index: 1, done: 0 }, head)).attributes
  // The fields in `second` come last, so they can replace the size, the index or the file id of
  // the final piece only.
  const last = { ...common, index: 2, done: 1, file_id, ...second }
  return (await ask(unit, action, last, tail)).attributes
}

// For this content the accepted sizes are 2 pieces, 136 characters, or 69 and then 67. A size of
// 100, the byte length, fits none of them.
test.each([
  ['the number of pieces', 2, {}, '0'],
  ['the whole length', 136, {}, '0'],
  ["each piece's length", 69, { size: 67 }, '0'],
  ['a wrong size', 100, {}, '98'],
  ['no file id', 2, { file_id: undefined }, '94'],
  ['another file id', 2, { file_id: 1 }, '96'],
  ['a piece left out', 2, { index: 3 }, '101'],
])('an upload with %s', async (_, size, second, code) => {
  const [unit] = (await siteForTest(oneUnitSite())).units

  expect((await upload(unit, 'load_file', size, second)).error).toBe(code)
  // A refused upload must leave nothing behind under the file's name.
  expect(unit.files.get('user/new.bin')).toEqual(code === '0' ? CONTENT : undefined)
})

// Unlike load_file, this command refuses the number of pieces as the size and takes the whole
// length of 136.
test('a database that was loaded comes back on both roads', async () => {
  const [unit] = (await siteForTest(oneUnitSite({ pieceSize: 30 }))).units
  expect(await upload(unit, 'load_database', 2)).toMatchObject({ error: '98' })
  expect(await upload(unit, 'load_database', 136)).toMatchObject({ operation: 'Success' })

  expect(await download(unit, {}, 'get_database')).toEqual(CONTENT)
  await ask(unit, 'update_software', { sw_upgrade_cmd: 'export_database' })
  const exported = await download(unit, { filename: 'smDatabase.dpk', access_area: 'db_ramdisk' })
  expect(exported).toEqual(CONTENT)
})

async function exported(...command: Parameters<typeof ask>) {
  const { filename, access_area } = (await ask(...command)).attributes
  // command[0] is the unit that ran the command, so the file is fetched from where it was left.
  return (await download(command[0], { filename, access_area })).toString()
}

test.each([
  ['export_software_versions', { backup: 0 }, /^HM60A-package,4\.1\.2$/m],
  ['export_software_versions', { backup: 1 }, /^HM60A-package,4\.0\.6$/m],
  ['export_EDF_versions', { installed: 1 }, /^997Q0002\.ed4,2024-02-14,\d+$/m],
  ['export_diagnostic_log', {}, /,Debug,\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/m],
  [
    'update_software',
    { sw_upgrade_cmd: 'export_alarms' },
    /^1,0,Fresh meat,Defrost time exceeded,/m,
  ],
])('%s with %o leaves a file to fetch', async (action, fields, line) => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  expect(await exported(unit, action, fields)).toMatch(line)
})

test('a new certificate takes the place of the old one', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const fingerprint = async (action: string) =>
    new X509Certificate(await exported(unit, action)).fingerprint

  const old = await fingerprint('read_cert')
  const renewed = await fingerprint('gen_ssc')
  expect(renewed).not.toBe(old)
  // Reading again shows that the unit stored the renewed certificate and did not merely return it.
  expect(await fingerprint('read_cert')).toBe(renewed)
})

test('a generated file is made once for each download, however many pieces that takes', async () => {
  let made = 0
  addGeneratedFile('ramdisk', 'count.txt', () => String(++made).repeat(9))
  const [unit] = (await siteForTest(oneUnitSite({ pieceSize: 3 }))).units
  const fetchIt = async () => String(await download(unit, { filename: 'count.txt' }))

  // Nine characters in pieces of three take three requests. Were the file made anew for each one,
  // a single download would mix digits, as in 111222333.
  expect([await fetchIt(), await fetchIt()]).toEqual(['111111111', '222222222'])
  // The first claim on this path still stands, so a second one throws.
  expect(() => addGeneratedFile('ramdisk', 'count.txt', () => '')).toThrow('Two topics')
})
