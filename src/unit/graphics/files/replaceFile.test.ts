/*
 * Runs saves, searches for rivals, returns of missing files and restarts against a simulated unit.
 * `openFile` logs in, puts a file into the unit's store and hands out helpers bound to it.
 * `main.trouble` then makes chosen commands fail, and the tests look at the stored bytes, the
 * logged actions and `file.presence`. Contents are filled with a single number that tells whose
 * they are: 0 is the file as opened, 1 and 2 are our own, 5 and 9 come from somebody else.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { olderSite } from '../../../../simulator/sites/smallSites'
import { stillSupermarket } from '../../../../simulator/sites/supermarket'
import type { Trouble } from '../../../../simulator/trouble'
import { logInToSite } from '../../../../testing/logInToSite'
import { XmlErrorCode } from '../../wire/errorCodes'
import { keepMissingFile, returnMissingFiles } from './missingFiles'
import { acceptRival, type EditedFile, findRival, replaceGraphicFile } from './replaceFile'
import { restartForGraphics } from './restart'

// Waiting ends at once, while the rest of the module stays real.
vi.mock('@/lib/pause', async (original) => ({
  ...(await original<object>()),
  pause: async () => {},
}))
afterEach(() => vi.restoreAllMocks())

/**
 * Keys in the simulator's store, each with its area. `file.name` is the part after the slash.
 */
const PATHS = { flp: 'graphics/sitefp1.flp', vz2: 'user/u0site1.vz2', viz: 'user/u0site1.viz' }
/**
 * An answer from the unit itself. The code treats it differently from 'http-500' or a closed
 * connection, which tell nothing about the file.
 */
const REFUSED = { error: XmlErrorCode.FAILED_TO_OPEN_FILE }
const contentOf = (fill: number, size = 100) => Buffer.alloc(size, fill)

async function openFile(kind: EditedFile['kind'] = 'flp') {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { main, url, user } = await logInToSite(kind === 'viz' ? olderSite() : stillSupermarket())
  const path = PATHS[kind]
  // The store and the record get separate buffers, so changing one leaves the other as it was.
  main.files.set(path, contentOf(0))
  const file: EditedFile = { kind, name: path.split('/')[1] ?? '', bytes: contentOf(0) }
  // Keeps the key in the text, so that a test sees which message was chosen.
  const t = (key: string) => `text of ${key}`
  const save = (bytes: Buffer) => replaceGraphicFile(file, bytes, { url, user, t })
  const actions = () => main.log.map(({ attributes }) => attributes.action)
  return { main, url, user, file, save, actions, stored: () => main.files.get(path) }
}

test.each([
  ['flp', 1],
  ['vz2', 1],
  ['viz', 10],
] as const)('a %s file is deleted, and goes up in %i pieces', async (kind, pieces) => {
  const { save, stored, actions } = await openFile(kind)
  // These bytes make 579,816 characters of Base64. In pieces of 61,440 that is 9.4, so ten for
  // viz, while one piece of 2,457,600 holds them all for the others.
  const bytes = contentOf(1, 434_861)
  await save(bytes)

  expect(stored()?.equals(bytes)).toBe(true)
  // A unit without sessions is first asked who it is.
  const writes = actions().filter((action) => action !== 'read_units')
  expect(writes).toEqual(['delete_files', ...Array(pieces).fill('load_file')])
})

test.each([
  ['flp', 'text of t3816'],
  ['vz2', 'text of t3536'],
] as const)(
  'nothing follows the refused delete of a %s file, however often',
  async (kind, text) => {
    const { main, file, save, actions } = await openFile(kind)
    // Twice, once for each save below.
    main.trouble(REFUSED, { action: 'delete_files', times: 2 })

    await expect(save(contentOf(1))).rejects.toThrow(text)
    await expect(save(contentOf(1))).rejects.toThrow(text)
    expect(actions()).not.toContain('load_file')
    // The listing still shows the file, so the refusal changes nothing. That is also why the
    // second save tries the delete again.
    expect(file.presence).toBeUndefined()
  },
)

test.each(['flp', 'vz2', 'viz'] as const)(
  'a %s file that the unit deletes twice, and then refuses to, is saved all the same',
  async (kind) => {
    const { main, save, stored } = await openFile(kind)
    // The delete is carried out and then repeated, and the repeat is refused. The listing no
    // longer has the file, so the save goes on to the upload.
    main.trouble({ repeatedAfter: 0 }, { action: 'delete_files' })
    await save(contentOf(1))
    expect(stored()).toEqual(contentOf(1))
  },
)

test('after a refused delete, a file that may be gone by the listing is at risk', async () => {
  const { main, file, save, stored } = await openFile()
  main.trouble({ repeatedAfter: 0 }, { action: 'delete_files' })
  // Breaks the listing that would explain the refusal.
  main.trouble('http-500', { action: 'get_file' })
  await expect(save(contentOf(1))).rejects.toThrow('text of t3816')
  expect(file.presence).toBe('unsure')

  // "unsure" does not skip the delete as "missing" does. It is refused again, but now the listing
  // answers that the file is gone.
  await save(contentOf(1))
  expect(stored()).toEqual(contentOf(1))
})

test('a failed upload brings back what was saved last, not what was opened', async () => {
  const { main, file, save, stored } = await openFile()
  await save(contentOf(1))
  // Only the first upload fails. The second one, which puts `file.bytes` back, gets through.
  main.trouble(REFUSED, { action: 'load_file' })

  await expect(save(contentOf(2))).rejects.toThrow('text of t2107')
  expect(stored()).toEqual(contentOf(1))
  expect(file.presence).toBeUndefined()
})

test('when that fails too the file is missing, and the next save skips the delete', async () => {
  const { main, file, save, stored } = await openFile()
  // Two failures: the upload of the new bytes, and then the return of the old ones.
  main.trouble('http-500', { action: 'load_file', times: 2 })
  await expect(save(contentOf(1))).rejects.toThrow('text of t4873')
  expect(file.presence).toBe('missing')

  await save(contentOf(1))
  expect(stored()).toEqual(contentOf(1))
  // The one delete belongs to the first save.
  expect(main.commands('delete_files')).toHaveLength(1)
})

test('a missing file goes back to no other store, over no other file, and holds up none', async () => {
  const { main, url, user, file, save, stored } = await openFile()
  main.trouble('http-500', { action: 'load_file', times: 2 })
  await expect(save(contentOf(1))).rejects.toThrow()
  const returnTo = (macAddr: string) => returnMissingFiles({ url, unit: { macAddr } }, user)
  const local = {
    kind: 'vz2',
    name: 'u0site2.vz2',
    bytes: contentOf(2),
    presence: 'missing',
  } as const

  // Not awaited, since the promise ends only when the file is let go. `local` is copied because a
  // return writes to the record.
  for (const missing of [file, { ...local }])
    void keepMissingFile(missing, { url, unit: { macAddr: 'a' } })
  // The address is the same, but the `macAddr` tells another store.
  expect(await returnTo('b')).toEqual({ returned: [], failed: [] })
  // Meets the listing of unit views, which is read for `file`. The loop notes that failure and
  // still returns the local graphic.
  main.trouble(REFUSED, { action: 'get_file' })
  expect(await returnTo('a')).toEqual({ returned: [local.name], failed: [file.name] })
  expect(stored()).toBeUndefined()
  // The name is taken now, so the kept copy is let go without an upload and appears in neither
  // list.
  main.files.set(PATHS.flp, contentOf(9))
  expect(await returnTo('a')).toEqual({ returned: [], failed: [] })
  expect(stored()).toEqual(contentOf(9))
})

test.each(['flp', 'vz2', 'viz'] as const)(
  "another window's save or delete of a %s file is found before ours, and a failed one keeps it",
  async (kind) => {
    const { main, url, user, file, save, stored } = await openFile(kind)
    const find = () => findRival(file, { url, user })
    expect(await find()).toBeUndefined()
    main.files.set(PATHS[kind], contentOf(5))
    const rival = await find()
    expect(rival).toEqual({ bytes: new Uint8Array(contentOf(5)) })

    // From here on 5 is the last good content, which the failed save below puts back.
    acceptRival(file, rival ?? {})
    main.trouble(REFUSED, { action: 'load_file' })
    await expect(save(contentOf(1))).rejects.toThrow()
    expect(stored()).toEqual(contentOf(5))

    main.files.delete(PATHS[kind])
    // A deleted file is a rival without `bytes`. Accepting it marks the file as missing, so the
    // save uploads without a delete.
    acceptRival(file, (await find()) ?? { bytes: contentOf(5) })
    await save(contentOf(1))
    expect(stored()).toEqual(contentOf(1))
  },
)

test("after a failed save somebody else's file is found in its place, but not the rest of our own", async () => {
  const { main, url, user, file, save, stored } = await openFile()
  const find = () => findRival(file, { url, user })
  main.trouble('http-500', { action: 'load_file', times: 2 })
  await expect(save(contentOf(1))).rejects.toThrow()
  expect(await find()).toBeUndefined()
  // What the failed save may have left: all of its bytes, the first 40 of them, or the old
  // content. Each is the start of a text that is ours.
  for (const rest of [contentOf(1), contentOf(1, 40), contentOf(0)]) {
    main.files.set(PATHS.flp, rest)
    expect(await find()).toBeUndefined()
  }

  main.files.set(PATHS.flp, contentOf(5))
  const rival = await find()
  expect(rival).toEqual({ bytes: new Uint8Array(contentOf(5)) })
  acceptRival(file, rival ?? {})
  main.trouble(REFUSED, { action: 'load_file' })
  await expect(save(contentOf(2))).rejects.toThrow()
  expect(stored()).toEqual(contentOf(5))
})

test('a file that cannot be read back does not pass for deleted', async () => {
  const { main, url, user, file } = await openFile()
  // The refused file is still listed, so the refusal counts as a failure. The other trouble is no
  // answer of the unit, and fails without a look at the listing.
  for (const trouble of [REFUSED, 'http-500'] as const) {
    main.trouble(trouble, { action: 'get_file' })
    await expect(findRival(file, { url, user })).rejects.toThrow()
  }
})

test('a delete whose answer was lost does not bar the next save', async () => {
  const { main, save, stored } = await openFile()
  main.trouble('closed-connection', { action: 'delete_files' })
  await expect(save(contentOf(1))).rejects.toThrow('text of t3816')
  // Stands for a delete that was carried out though its answer never came. The save has left
  // "unsure" behind, so the next one deletes again, is refused, and finds the name unlisted.
  main.files.delete(PATHS.flp)

  await save(contentOf(1))
  expect(stored()).toEqual(contentOf(1))
})

test.each<['vz2' | 'viz', Trouble, object]>([
  ['vz2', { returnCode: '1' }, { message: 't4870' }],
  ['vz2', { error: XmlErrorCode.INVALID_USER_REQUEST }, { code: 100 }],
  ['viz', REFUSED, { code: 107 }],
])(
  'a unit with %s files that meets the restart with %j has not restarted',
  async (kind, trouble, error) => {
    const { main, url, user, actions } = await openFile(kind)
    const action = kind === 'vz2' ? 'restart_app' : 'force_reset'
    main.trouble(trouble, { action })

    const restart = restartForGraphics({ url, user, isHM60A: kind === 'vz2' })
    await expect(restart).rejects.toMatchObject(error)
    // `read_units` at the end would mean that the code had begun to wait for the unit to come
    // back.
    expect(actions().at(-1)).not.toBe('read_units')
  },
)

test('a restart that gets no answer is waited for', async () => {
  const { main, url, user, actions } = await openFile('viz')
  // The first `read_units` passes. The restart and the next `read_units` lose their connection,
  // and the fourth command is answered.
  main.trouble('closed-connection', { times: 2, after: 1 })

  expect(await restartForGraphics({ url, user, isHM60A: false })).toMatchObject({ completed: true })
  expect(actions()).toEqual(['read_units', 'force_reset', 'read_units', 'read_units'])
})
