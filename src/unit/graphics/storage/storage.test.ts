/*
 * Exercises a `ViewStorage` through its connectors, mostly by making one request go wrong and then
 * looking at what the simulated unit or blob store holds. Troubles are set just before the call
 * that is to meet them, and received commands are counted to tell a refused write from one that
 * was not sent. The recurring rule is that a failed read must not pass for an empty storage, since
 * the next write would replace the whole file. The first group needs no simulator: its connector
 * is a mock with a queue of replies.
 */
import { zipSync } from 'fflate'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { STORAGE_NAME } from '../../../../simulator/graphics/siteGraphics'
import { siteForTest } from '../../../../simulator/siteForTest'
import { oneUnitSite } from '../../../../simulator/sites/smallSites'
import { stillSupermarket } from '../../../../simulator/sites/supermarket'
import { macAddressOf } from '../../../../simulator/topics/units'
import type { Trouble } from '../../../../simulator/trouble'
import { logInToSite } from '../../../../testing/logInToSite'
import { holdBack, openPage, untilReceived, withSilence } from '../../../../testing/openPage'
import { readZip } from '../../../../testing/readZip'
import { XmlErrorCode } from '../../wire/errorCodes'
import { readVizFiles } from '../vizFiles'
import { changeViews } from './changeViews'
import type { FetchResult } from './connector'
import { ZipViewConvertor } from './convertors'
import { openAzureStorage, openXmlStorage } from './openStorage'
import { ViewStorage } from './ViewStorage'

const KEY = macAddressOf(0)
const PATH = `user/${STORAGE_NAME}`
/** A node list that takes several pieces, in either direction. */
const LARGE_DRAWING = JSON.stringify([{ data: { label: 'Kühlraum '.repeat(20_000) } }])

const warn = vi.spyOn(console, 'warn')
// `void` keeps the hook from returning the spy: Vitest would take a returned function for a
// clean-up and call it after the test.
beforeEach(() => void warn.mockReset().mockImplementation(() => {}))

const namesOf = (storage: ViewStorage) => storage.getViews().map(({ name }) => name)
const namesIn = (zip?: Buffer) =>
  zip && Object.values(readZip(zip)).map((entry) => JSON.parse(entry.toString()).name)

/** Without its checksum, as where somebody has changed the name in the middle of the read. */
function mixtureNamed(name: string) {
  // Level 0 stores the text uncompressed, so `Floor` can be found in the zip and overwritten in
  // place. A name needs five characters like it: lengths and offsets then still fit, and only the
  // checksum tells the difference.
  const zip = Buffer.from(zipSync({ 'a/view.json': Buffer.from('{"name":"Floor"}') }, { level: 0 }))
  zip.write(name, zip.indexOf('Floor'))
  return { succeeded: true, blobBody: zip } as const
}

const REFUSAL = { succeeded: false, error: new Error('No such file'), isMissing: true } as const

// A string outcome is the name of the view that opens, an array holds the message of the failure.
// Two damaged reads that differ call for a third; two that are the same are accepted in spite of
// the checksum.
test.each<[string, FetchResult[], string | string[]]>([
  ['whole at last', [mixtureNamed('Fl..r'), mixtureNamed('Fl.or'), mixtureNamed('Floor')], 'Floor'],
  ['twice alike', [mixtureNamed('Porch'), mixtureNamed('Porch')], 'Porch'],
  ['another each time', ['1....', '2....', '3....'].map(mixtureNamed), ['t5299']],
  ['gone at the second look', [mixtureNamed('Fl..r'), REFUSAL], ['No such file']],
])('a damaged file that comes %s', async (_, reads, outcome) => {
  const fetch = vi.fn<() => Promise<FetchResult>>()
  for (const read of reads) fetch.mockResolvedValueOnce(read)
  const connector = { fetch, connect: vi.fn(), put: vi.fn(), delete: vi.fn() }
  const opening = ViewStorage.initStorage(connector, new ZipViewConvertor())

  if (Array.isArray(outcome)) await expect(opening).rejects.toThrow(outcome[0])
  else expect(namesOf(await opening)).toEqual([outcome])
  expect(fetch).toHaveBeenCalledTimes(reads.length)
})

describe('on the unit', () => {
  // Each call of `open` makes a storage of its own under the same login. `storedNames` reads the
  // unit's file itself, so it shows what was written and not what a storage remembers.
  async function onUnit(site = oneUnitSite()) {
    const login = await logInToSite(site)
    const open = () => openXmlStorage(KEY, login)
    return { ...login, open, storedNames: () => namesIn(login.main.files.get(PATH)) }
  }

  async function withStoredView() {
    const unit = await onUnit()
    const storage = await unit.open()
    storage.addView('Floor', '', LARGE_DRAWING)
    expect(await storage.update()).toEqual({ succeeded: true })
    // Empties the log of the set-up's own commands, so that a test counts only those that it
    // causes.
    unit.main.log.length = 0
    return { ...unit, storage }
  }

  test("the store's views are read, and written back with all that they held", async () => {
    const { main, open, url, user } = await onUnit(stillSupermarket())
    const entries = () =>
      Object.entries(readZip(main.files.get(PATH) ?? Buffer.of())).map(([name, json]) => [
        name,
        JSON.parse(json.toString()),
      ])
    const before = entries()

    expect(await (await open()).update()).toEqual({ succeeded: true })

    expect(before.length).toBeGreaterThan(1)
    expect(entries()).toEqual(before)
    expect((await readVizFiles(url, user)).files).toEqual({ file: ['u0site1.vz2'] })
  })

  test('a missing file opens empty whatever its code, and the next login reads the first view', async () => {
    const { main, open } = await onUnit()
    main.trouble({ error: XmlErrorCode.READ_FILE }, { action: 'get_file', times: 2 })
    const storage = await open()
    storage.addView('Floor', '', LARGE_DRAWING)
    await storage.update()
    storage.addView('Cold room', '0')

    expect(await storage.update()).toEqual({ succeeded: true })
    // The opening asks once and the first write takes the second look; after that write the file
    // is known, and the second one asks nothing.
    expect(main.commands('get_file')).toHaveLength(2)
    // A full piece of 76,800 bytes gives 76,800 / 3 × 4 = 102,400 characters of Base64, and the
    // large drawing fills the first piece.
    expect(main.commands('load_file')[0]?.attributes).toMatchObject({ size: '102400' })
    expect(warn).not.toHaveBeenCalled()
    expect(JSON.stringify((await open()).getViews())).toBe(JSON.stringify(storage.getViews()))

    expect(await storage.remove()).toEqual({ succeeded: true })
    expect(main.files.has(PATH)).toBe(false)
  })

  test('a file whose read was refused in passing is not overwritten', async () => {
    const { main, open, storedNames } = await withStoredView()
    main.trouble({ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, { action: 'get_file' })
    const storage = await open()
    storage.addView('Roof')

    // The refusal at the opening only made a missing file likely, so each write looks again first.
    // A plain answer proves that the file exists, a 500 tells nothing, and the other error code
    // does not repeat the first refusal; none of them may lead to a write.
    for (const trouble of [{ delay: 0 }, 'http-500', { error: XmlErrorCode.READ_FILE }] as const) {
      main.trouble(trouble, { action: 'get_file' })
      expect(await storage.update()).toMatchObject({ succeeded: false, error: expect.any(Error) })
    }
    expect(main.commands('load_file')).toEqual([])

    // Reading the file at last replaces what the storage held, the unsaved view included, which is
    // therefore added again.
    await storage.connect()
    storage.addView('Roof')
    await storage.update()
    expect(storedNames()).toEqual(['Floor', 'Roof'])
  })

  // The number is how many `get_file` commands pass before the trouble. `FAILED_TO_OPEN_FILE` on
  // the very first would look like a missing file, so it is tried on the second, when a piece has
  // already come.
  test.each<[Trouble, number]>([
    ['http-500', 0],
    ['broken-xml', 0],
    [{ error: XmlErrorCode.SYSTEM_BUSY }, 0],
    [{ error: XmlErrorCode.FAILED_AUTHORIZATION }, 0],
    [{ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, 1],
  ])('%j for piece %i is not taken for an empty storage', async (trouble, after) => {
    const { main, open } = await withStoredView()
    main.trouble(trouble, { action: 'get_file', after })

    await expect(open()).rejects.toThrow()
  })

  test('views that are known outlast a refusal that could mean "missing"', async () => {
    const { main, storage } = await withStoredView()
    main.trouble({ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, { action: 'get_file' })

    await expect(storage.connect()).rejects.toThrow()
    expect(namesOf(storage)).toEqual(['Floor'])
  })

  // Cutting 30 bytes takes the 22 of the zip's end record and 8 of the directory before it, so no
  // directory can be found. The last zip is intact and fails only in `JSON.parse`.
  test.each([
    ['is empty', Buffer.of()],
    ['is cut', zipSync({ 'a/view.json': Buffer.from('{}') }).slice(0, -30)],
    ['holds no JSON', zipSync({ 'a/view.json': Buffer.from('{"name') })],
  ])('a file that %s does not open', async (_, content) => {
    const { main, open } = await onUnit()
    main.files.set(PATH, Buffer.from(content))

    await expect(open()).rejects.toThrow('t5012')
  })

  // `Kühl` and `Wärm` both take five bytes in UTF-8, so in the first case the file's length gives
  // nothing away.
  test.each([
    ['as long', LARGE_DRAWING.replaceAll('Kühl', 'Wärm')],
    ['shorter', '[]'],
    ['longer', LARGE_DRAWING.replaceAll('Kühl', 'Wärmer')],
  ])('a file that becomes another in the middle of its read, %s, is read again', async (_, xml) => {
    const { main, open, storage } = await withStoredView()
    const reader = await open()
    main.log.length = 0
    // Two commands pass and the next two wait, which stops both readings, an opening and the
    // renewal before a change, while the third storage replaces the file.
    const release = main.hold({ action: 'get_file', after: 2, times: 2 })
    const readings = [open(), changeViews(reader, () => reader.addView('Roof')).then(() => reader)]
    await vi.waitUntil(() => main.commands('get_file').length === 4)
    for (const view of storage.getViews()) view.xml = xml
    await storage.update()
    release()

    for (const { views } of await Promise.all(readings)) expect(views[0]?.xml === xml).toBe(true)
  })

  test('updates wait for each other, and each writes the views as they then are', async () => {
    const { main, storage, storedNames } = await withStoredView()
    const release = holdBack(main, 'load_file')
    const updates = [storage.update()]
    await untilReceived(main, 'load_file')
    // Both are called before `Roof` is added, yet wait for the first; they build their zip only
    // when their turn comes, so the view is in what they send.
    updates.push(storage.update(), storage.update())
    storage.addView('Roof')
    release()

    expect((await Promise.all(updates)).map(({ succeeded }) => succeeded)).toEqual([
      true,
      true,
      true,
    ])
    // The drawing has some 200,000 bytes, `Kühlraum ` with its space being 10 bytes in UTF-8 and
    // repeated 20,000 times, which makes three pieces of at most 76,800. Updates that overlapped
    // would mix the three runs of 1, 2, 3.
    expect(
      main
        .commands('load_file')
        .map(({ attributes }) => attributes.index)
        .join(''),
    ).toBe('123123123')
    expect(storedNames()).toEqual(['Floor', 'Roof'])
  })

  test('a write that gets no answer fails in time, and the next one brings its change', async () => {
    const { main, storage, storedNames } = await withStoredView()
    storage.addView('Roof')

    await withSilence(main, 'load_file', async () => {
      expect((await storage.update()).error?.message).toBe('No answer within 30 s')
    })
    expect(storedNames()).toEqual(['Floor'])

    // A bare `update` that fails leaves the view in memory, unlike `changeViews`, which takes its
    // change back; so nothing needs adding again here.
    await storage.update()
    expect(storedNames()).toEqual(['Floor', 'Roof'])
  })

  test('a write of which a piece arrives twice, and is then refused, has succeeded', async () => {
    const { main, storage, storedNames } = await withStoredView()
    for (const [position, name] of ['Roof', 'Cellar'].entries()) {
      storage.addView(name)
      // The last of three pieces, then the one before.
      main.trouble({ repeatedAfter: 0 }, { action: 'load_file', after: 2 - position })
      // The file has the view although the unit refused the repeated piece. Told as a failure, a
      // stored change would be taken back in memory.
      expect(await storage.update()).toEqual({ succeeded: true })
    }
    expect(storedNames()).toEqual(['Floor', 'Roof', 'Cellar'])
  })

  test('a change does not wait for minutes for a hung unit', async () => {
    const { main, storage } = await withStoredView()
    await withSilence(main, 'get_file', () =>
      expect(changeViews(storage, () => storage.addView('Roof'))).rejects.toThrow('within 60 s'),
    )
    expect(main.commands('load_file')).toEqual([])
  })

  test.each([
    ['half a file', Buffer.from('PK')],
    ['no file', undefined],
  ])('%s, left by a write that broke off, is mended by the next', async (_, remnant) => {
    const { main, storage, storedNames } = await withStoredView()
    const add = (name: string) => changeViews(storage, () => storage.addView(name))
    main.trouble('http-500', { action: 'load_file' })
    await expect(add('Roof')).rejects.toThrow()
    if (remnant) main.files.set(PATH, remnant)
    else main.files.delete(PATH)

    // The renewal meets the remnant and must go on from the views that the storage knows. The
    // failed change was taken back, so `Roof` is stored once.
    await add('Roof')
    expect(storedNames()).toEqual(['Floor', 'Roof'])
  })

  test('a lost session is told, and after its login a storage sends nothing', async () => {
    const { main, storage } = await withStoredView()
    storage.onSessionLost = vi.fn()
    main.trouble({ error: XmlErrorCode.INVALID_USER_REQUEST }, { action: 'load_file' })
    await storage.update()
    expect(storage.onSessionLost).toHaveBeenCalledOnce()

    await openPage().enter(main)
    expect((await storage.update()).succeeded).toBe(false)
    expect(main.commands('load_file')).toHaveLength(1)
  })
})

describe('in the cloud', () => {
  async function inCloud() {
    const { blobStore } = await siteForTest(oneUnitSite())
    const { AZURE_ACCOUNT: ACCOUNT, AZURE_TOKEN: SAS_TOKEN } = blobStore.settings
    const open = () =>
      openAzureStorage(KEY, { ACCOUNT, SAS_TOKEN, CONTAINER_NAME: 'scada-container' })
    return { blobStore, open }
  }

  test('the first login makes the container, and the next reads what it wrote', async () => {
    const { blobStore, open } = await inCloud()
    const storage = await open()
    storage.addView('Floor')
    await storage.update()

    expect(namesIn(blobStore.blobs.get(STORAGE_NAME))).toEqual(['Floor'])
    expect(namesOf(await open())).toEqual(['Floor'])
    expect(await storage.remove()).toEqual({ succeeded: true })
    // `hasToken && action` yields `false` for a request without the token, so this one text checks
    // both the tokens and the order. The first opening takes `check create get`, the write `put`,
    // the second opening `check get`.
    expect(blobStore.requests.map(({ action, hasToken }) => hasToken && action).join(' ')).toBe(
      'check create get put check get delete',
    )
    expect(warn).not.toHaveBeenCalled()
  })

  test('a failed read or a refused token is not taken for an empty storage', async () => {
    const { blobStore, open } = await inCloud()
    const storage = await open()

    blobStore.trouble('http-500', { action: 'get' })
    await expect(open()).rejects.toThrow('500')
    blobStore.token = '?sig=another'
    await expect(open()).rejects.toThrow('403')
    expect((await storage.update()).error?.message).toContain('403')
  })

  test('a failure that quotes its address loses the token', async () => {
    const storage = await (await inCloud()).open()
    vi.stubGlobal('fetch', (url: string) => Promise.reject(new TypeError(`Cannot load ${url} now`)))
    onTestFinished(() => void vi.unstubAllGlobals())

    const { error } = await storage.update()

    // Nothing may stand between the blob's name and the word after it, where the query with the
    // token was.
    expect(error?.message).toMatch(new RegExp(`/${STORAGE_NAME} now$`))
    // The original error as `cause` would carry the full address along.
    expect(error?.cause).toBeUndefined()
    expect(warn.mock.calls).toEqual([[`Azure connector PUT error: ${error?.message}`]])
  })
})
