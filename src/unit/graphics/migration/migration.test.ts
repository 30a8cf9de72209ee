/*
 * Checks the migration reads and writes against a simulated site, from the first command to the
 * bytes that end up in a unit's files. Most tests start with openSite, which logs in, builds the
 * MigrationSite and returns helpers bound to the main unit. There, main.files holds the stored
 * files, main.commands lists the commands received, and main.trouble makes a matching command
 * answer with a given reply or error. Pauses are recorded instead of waited for, in one array that
 * readUnit empties before each read.
 */
import { expect, test, vi } from 'vitest'
import type { OpenedZip } from '@/lib/readZip'
import { projectFile } from '../../../../simulator/graphics/graphicFiles'
import type { SiteRecord } from '../../../../simulator/records'
import { withUnits } from '../../../../simulator/sites/shorthand'
import { olderSite, oneUnitSite } from '../../../../simulator/sites/smallSites'
import { stillSupermarket } from '../../../../simulator/sites/supermarket'
import { logInToSite } from '../../../../testing/logInToSite'
import { XmlErrorCode } from '../../wire/errorCodes'
import { TimeLimitError } from '../../wire/timeLimit'
import { readLocalGraphicFile, uploadLocalGraphic, uploadLocalVz2File } from '../files/localCopy'
import { findFlpFiles } from './legacyFiles'
import type { MigrationSite } from './legacyViews'
import { readLocalGraphicsFromZip, writeLocalGraphicsToUnit } from './localImport'
import { RemoteUiKind, readSelectedRemoteUi } from './remoteUi'
import { readViewsFromUnit } from './viewsFromUnit'
import { readViewsFromZip } from './viewsFromZip'

/**
 * Vitest moves the mock below above the imports, so the array it fills must be hoisted too; a
 * plain constant would not be initialised yet.
 */
const pauses = vi.hoisted((): number[] => [])
vi.mock('@/lib/pause', async (original) => ({
  ...(await original<object>()),
  pause: async (milliseconds: number) => void pauses.push(milliseconds),
}))

/**
 * Returns the key itself, so the tests can expect bare keys such as t3537.
 */
const t = (key: string) => key

async function openSite(record: SiteRecord = stillSupermarket()) {
  const login = await logInToSite(record)
  const { main, annex, units, user } = login
  const site: MigrationSite = {
    units,
    user,
    // Compares by identity: the first unit is reached at the main address, any other at the annex.
    urlOf: (unit) => (unit === units[0] ? main : annex).url,
    unitNetworkOf: (unit) => ({ addr: unit.unit_addr }),
  }
  // A missing file fails the test right at the lookup, instead of passing undefined on to a later
  // comparison.
  const fileOf = (path: string) => main.files.get(path) ?? expect.unreachable(`No ${path}`)

  async function readUnit(onStatus = () => {}, signal = new AbortController().signal) {
    const allFlpFiles = await findFlpFiles(main.url, user)
    // Emptied after the listing, so that the recorded pauses are those of the plan reads alone.
    pauses.length = 0
    return readViewsFromUnit(site, { allFlpFiles, olderUnitDelayMs: 4000, onStatus, signal })
  }
  // A file is fetched in pieces, each with its own offset. Keeping offset 0 leaves one entry for
  // each read of a plan, in the order in which the reads began.
  const plansAsked = () =>
    main
      .commands('get_file')
      .filter(({ attributes }) => attributes.access_area === 'user_html')
      .filter(({ attributes }) => attributes.offset === '0')
      .map(({ attributes }) => attributes.filename)
  return { ...login, site, fileOf, readUnit, plansAsked }
}

function zipOf(files: Record<string, string | Uint8Array>): OpenedZip {
  // Entries keep the order of the object's keys. Text is stored as UTF-8, bytes as they are.
  return Object.entries(files).map(([name, content]) => ({
    name,
    read: async () => new Uint8Array(Buffer.from(content)),
  }))
}

// The rows cover both sides of two limits. G08 rests 4000 ms after the first piece of a file, the
// others 500 ms after a whole file. The folder prefix is dropped between G09.002.003 and
// G09.002.004.
test.each([
  ['G08.095.012', 'html/', 4000],
  ['G09.002.003', 'html/', 500],
  ['G09.002.004', '', 500],
  ['G10.000.001', '', 500],
])('a unit %s is asked for "%s" names, with pauses of %i ms', async (software, folder, pause) => {
  const record = withUnits(stillSupermarket(), { software, pieceSize: 3000 })
  const { main, readUnit, plansAsked } = await openSite(record)
  // Makes floor1.flp part of a second project. Units that read projects must still ask for it once
  // and pause twice in all, not three times.
  main.files.set('user/second.dpj', Buffer.from(projectFile(['floor1.flp'])))

  const [project] = await readUnit()
  expect(project?.flpFiles.map(({ mappings }) => mappings.length)).toEqual([7, 5])
  expect(plansAsked()).toEqual([`${folder}floor1.flp`, `${folder}floor2.flp`])
  expect(pauses).toEqual([pause, pause])
})

test('a read that nobody waits for asks for no further plan', async () => {
  const { readUnit, plansAsked } = await openSite()
  const controller = new AbortController()
  const onStatus = vi.fn(() => {
    // The first call reports all plans as loading, the second comes when floor1.flp is done.
    // Aborting there must stop the read before the first piece of floor2.flp.
    if (onStatus.mock.calls.length === 2) controller.abort()
  })
  await expect(readUnit(onStatus, controller.signal)).rejects.toThrow()
  expect(plansAsked()).toEqual(['html/floor1.flp'])
})

// The names come from two replies. The first row joins both, accepts an upper-case ending and
// drops the image; the second lists a name found in both once; in the third, a count of 0 yields
// nothing although both replies name a plan.
test.each([
  ['<file>A.FLP</file><file filename="a.png"/>', '2', ['A.FLP', 'b.flp']],
  ['<file filename="b.flp"/>', '1', ['b.flp']],
  ['<file filename="a.flp"/>', '0', []],
])('the listing %s and a count of %s give %j', async (listing, count, names) => {
  const { main, url, user } = await openSite(oneUnitSite())
  const reply = (content: string) => ({ reply: `<resp error="0">${content}</resp>` })
  const plans = `<total_flp_files>${count}</total_flp_files><flp_files><file>b.flp</file></flp_files>`
  main.trouble(reply(listing), { action: 'read_directory' })
  main.trouble(reply(plans), { action: 'read_viz_file' })
  expect((await findFlpFiles(url, user)).map(({ filename }) => filename)).toEqual(names)
})

test('what a zip offers', async () => {
  const { site, fileOf } = await openSite()
  const plan = fileOf('user_html/floor2.flp')
  const read = (files: Parameters<typeof zipOf>[0]) => readViewsFromZip(zipOf(files), site)
  // Each of these is text in a field called xml, so the type check lets it through and only the
  // attempt to read it as a drawing turns it down.
  const drawings = ['a text', '42', '{}', '<svg/>', '<mxGraphModel><root>']
  const reports = drawings.map((xml, index) => [
    `${index}.json`,
    JSON.stringify({ name: 'x', xml }),
  ])
  // Three other ways to be no view: no drawing field, a JSON value without fields, and text that
  // does not parse. None of them may fail the whole zip by itself.
  const others = { 'a.json': '{"name":"no drawing"}', 'b.json': 'null', 'c.json': '{' }
  const foreign = { ...others, ...Object.fromEntries(reports) }

  // The first zip holds nothing but a Mac shadow file, the second only JSON that is no view. Both
  // end in the error for a zip without anything to offer.
  for (const files of [{ '__MACOSX/a.flp': plan }, foreign]) {
    await expect(read(files)).rejects.toThrow('t3100')
  }
  // The project lists a.flp but the entry is called views/a.flp. Names are compared with their
  // folders, so the project is offered with no plans. Records are null, not empty, because the zip
  // has no JSON at all.
  const project = { 'p.dpj': projectFile(['a.flp']), '__MACOSX/._p.dpj': '\0\x05' }
  expect(await read({ ...project, 'views/a.flp': plan })).toEqual({
    projects: [{ name: 'p.dpj', flpFiles: [] }],
    records: null,
  })
  // The name of a file in an archive has one character for the "ä", a project of a Mac two.
  const name = 'Fl\u00e4che.flp'
  // The project spells the name with a separate accent, the entry with a single character. They
  // match because listed names are normalised before the comparison.
  const ofMac = await read({ 'p.dpj': projectFile([name.normalize('NFD')]), [name]: plan })
  expect(ofMac.projects).toMatchObject([{ flpFiles: [{ filename: name }] }])

  // An empty drawing, an empty node list and an empty graph model all count as views, here under
  // the field _xml. The foreign files beside them are left out without an error.
  const views = ['', '[]', '<mxGraphModel/>'].map((_xml) => ({ name: 'Roof', _xml }))
  const entries = views.map((view, index) => [`v${index}.json`, JSON.stringify(view)])
  expect(await read({ ...foreign, ...Object.fromEntries(entries) })).toEqual({
    projects: null,
    records: views,
  })
})

test('a plan with points of a unit that no network reaches is not offered without them', async () => {
  const { site, fileOf, units } = await openSite()
  // Leaves the first unit reachable and takes the address from every other one, so only a plan
  // with points of another unit can fail.
  const urlOf: MigrationSite['urlOf'] = (unit) => (unit === units[0] ? site.urlOf(unit) : undefined)
  const read = (path: string) =>
    readViewsFromZip(zipOf({ 'a.flp': fileOf(path) }), { ...site, urlOf })

  await expect(read('graphics/sitefp1.flp')).rejects.toMatchObject({ unit: units[1] })
  await expect(read('user_html/floor1.flp')).resolves.toBeDefined()
})

test.each([
  ['.vz2', stillSupermarket, 't3635'],
  ['.viz', olderSite, 't3633'],
])('a %s is imported, copied and read back', async (ending, record, damaged) => {
  const { main, mainUnit, url, user, site, fileOf } = await openSite(record())
  const isNewer = ending === '.vz2'
  const nameOf = (place: number) => `u0site${place}${ending}`
  const original = fileOf(`user/${nameOf(1)}`)
  const parse = (files: Parameters<typeof zipOf>[0]) =>
    readLocalGraphicsFromZip(zipOf(files), site, mainUnit)
  // A shadow file does not count as a graphic, so this zip has nothing to import. The cut file
  // below does count and fails with the error of its own format.
  await expect(parse({ 'p.dpj': '', [`__MACOSX/a${ending}`]: original })).rejects.toThrow('t3100')
  await expect(parse({ [`a${ending}`]: original.subarray(0, 900) })).rejects.toThrow(damaged)

  // Place 1 holds the original and place 3 is now taken, so the two imported files must go to
  // places 2 and 4.
  main.files.set(`user/${nameOf(3)}`, Buffer.from('kept'))
  const files = await parse({ [`a${ending}`]: original, [`html/b${ending}`]: original })
  expect(await writeLocalGraphicsToUnit(url, mainUnit, user, files, t, isNewer)).toEqual({
    succeeded: true,
    failedFiles: [],
  })

  const file = await readLocalGraphicFile(user, url, nameOf(4), true, t)
  if (isNewer) await uploadLocalVz2File([user, url, nameOf(5), file.b64, t])
  else await uploadLocalGraphic([user, url, nameOf(5), file, t])
  // Places 2 and 4 were written by the import, place 5 by the copy of place 4. Comparing bytes
  // shows that neither way changes the content.
  for (const place of [2, 4, 5]) expect(original.equals(fileOf(`user/${nameOf(place)}`))).toBe(true)
  expect(fileOf(`user/${nameOf(3)}`).toString()).toBe('kept')
  await expect(readLocalGraphicFile(user, url, 'missing', true, t)).rejects.toThrow('t3537')
})

async function openImport() {
  const { main, mainUnit, url, user } = await openSite()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const write = (...names: string[]) => {
    // Each file contains its own name, so the stored contents later tell which file went to which
    // place.
    const files = names.map((name) => ({
      filename: name,
      imageParsed: new Uint8Array(),
      b64: { name, b64: btoa(name) },
    }))
    return writeLocalGraphicsToUnit(url, mainUnit, user, files, t, true)
  }
  return { main, write }
}

test('a unit that hangs during an import is sent none of the further files', async () => {
  const { main, write } = await openImport()
  // Taken before the spy is set, so the first two requests still reach the simulator. The third
  // fails, and any later one would get through again; the single load_file therefore proves that
  // "c" was not sent.
  const send = globalThis.fetch
  const failure = new TimeLimitError('No answer')
  vi.spyOn(globalThis, 'fetch')
    .mockImplementationOnce(send)
    .mockImplementationOnce(send)
    .mockRejectedValueOnce(failure)

  expect(await write('a', 'b', 'c')).toEqual({
    succeeded: false,
    error: failure,
    failedFiles: ['b', 'c'],
  })
  expect(main.commands('load_file')).toHaveLength(1)
})

test('every file that is not written is named, and none is overwritten', async () => {
  const { main, write } = await openImport()

  // The reply counts one file but names none, so the taken places are unknown and the import must
  // stop rather than risk overwriting.
  const withoutNames = '<resp error="0"><total_files>1</total_files></resp>'
  main.trouble({ reply: withoutNames }, { action: 'read_viz_file' })
  await expect(write('a')).rejects.toThrow('t4831')
  // This error concerns one file: "a" fails at place 2, and "b" is still written, to place 3.
  main.trouble({ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, { action: 'load_file' })
  expect(await write('a', 'b')).toEqual({ succeeded: true, failedFiles: ['a'] })
  // This error ends the whole import, so the call rejects instead of returning a list of failed
  // files, and "b" is not tried.
  main.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'load_file' })
  await expect(write('a', 'b')).rejects.toMatchObject({ code: 100 })
  // Places 2, 4 and 5 are free and take "c", "d" and "e". No place is left for "f", and "b" at
  // place 3 stays as it was.
  expect(await write('c', 'd', 'e', 'f')).toEqual({
    succeeded: false,
    error: new Error('t3572'),
    failedFiles: ['f'],
  })
  const contents = [2, 3, 4, 5].map((place) => String(main.files.get(`user/u0site${place}.vz2`)))
  expect(contents).toEqual(['c', 'b', 'd', 'e'])
})

// Null stands both for a list without the wanted row and for a command that fails.
test.each([
  [oneUnitSite, RemoteUiKind.qyw],
  [olderSite, null],
])('the chosen remote interface is read without a user', async (record, kind) => {
  expect(await readSelectedRemoteUi((await openSite(record())).url)).toBe(kind)
})
