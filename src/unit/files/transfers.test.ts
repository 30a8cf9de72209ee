import { createHash, randomBytes } from 'node:crypto'
import { describe, expect, test, vi } from 'vitest'
import { olderSite, oneUnitSite, twoUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { credentialsOf } from '../session/user'
import { XmlAction } from '../wire/vocabulary'
import { XmlError } from '../wire/xmlError'
import { fetchEdfVersions, requestAndDownloadCsv } from './csvFiles'
import { downloadDatabase, exportDatabase, uploadDatabase } from './database'
import { downloadFile, requestAndDownloadFile } from './download'
import { uploadFileChunks } from './upload'

const CONTENT = randomBytes(300_000)
const FILE = { filename: 'plan.bin', filepath: 'user' }
const files = { 'user/plan.bin': CONTENT }

const digest = (bytes: Buffer | undefined) =>
  createHash('sha256')
    .update(bytes ?? '')
    .digest('hex')

describe('downloads', () => {
  test.each([
    [1, { pieceSize: 300_000 }],
    [20, { pieceSize: 15_000 }],
    [20, { pieceSize: 15_000, quotesOffsets: true }],
  ])('a file comes back byte for byte in %i pieces: %j', async (pieces, changes) => {
    const { main, url } = await logInToSite(oneUnitSite({ files, ...changes }))
    const bytes = await downloadFile({ url, ...FILE })

    expect(digest(Buffer.from(bytes ?? '', 'latin1'))).toBe(digest(CONTENT))
    expect(main.log).toHaveLength(pieces)
  })

  test('the time goes out once, and `decodeFile` keeps the Base64 text', async () => {
    const site = oneUnitSite({ files: { 'user/plan.bin': 'abcd' }, pieceSize: 3 })
    const { main, url } = await logInToSite(site)

    expect(await downloadFile({ url, ...FILE, time: 7, decodeFile: true })).toBe(btoa('abcd'))
    expect(commandsOf(main)).toEqual([
      'action=get_file filename=plan.bin directory=user offset=0 time=7 access_area=user',
      'action=get_file filename=plan.bin directory=user offset=3 access_area=user',
    ])
  })

  test.each([
    ['repeats its offset', '<offset>0</offset><offset>0</offset>'],
    ['gives no offset', ''],
  ])('a unit that %s is not asked for ever', async (_, offsets) => {
    const { main, url, user, mainUnit: unit } = await logInToSite(oneUnitSite())
    main.trouble({ reply: `<resp error="0" done="0">${offsets}</resp>` }, { times: 100 })

    await expect(downloadFile({ url, ...FILE })).rejects.toThrow('where the file continues')
    await expect(downloadDatabase({ url, unit, user })).rejects.toThrow('where the file continues')
    await expect(exportDatabase({ url, unit, user })).rejects.toThrow('where the file continues')
    expect(main.log).toHaveLength(4)
  })

  test.each([
    ['all its fields', undefined],
    ['its text and its length', ['b64', 'num_bytes']],
  ])('a piece without %s gives no file', async (_, fields) => {
    const { main, url } = await logInToSite(oneUnitSite({ files }))
    main.trouble({ bend: 'missing', fields }, { action: 'get_file', after: 1 })

    await expect(downloadFile({ url, ...FILE })).rejects.toThrow('left out a part')
  })

  test.each(['<b64 size="8">YWJjZGVm</b64>', '<b64>YWJj</b64><b64>ZGVm</b64>'])(
    'the piece %s is taken whole',
    async (piece) => {
      const { main, url, user, mainUnit: unit } = await logInToSite(oneUnitSite())
      const reply = `<resp error="0" done="1"><encodedfile>${piece}</encodedfile><db>${piece}</db></resp>`
      main.trouble({ reply }, { times: 2 })

      expect(await downloadFile({ url, ...FILE, decodeFile: true })).toBe('YWJjZGVm')
      expect(await downloadDatabase({ url, unit, user })).toBe('YWJjZGVm')
    },
  )

  test('an export is asked for, fetched from its area and read as rows', async () => {
    const { main, url, user } = await logInToSite(oneUnitSite())

    expect((await fetchEdfVersions(url, user, false))[0]?.filename).toMatch(/\.ed3$/)
    expect(commandsOf(main)).toEqual([
      'lang=eng action=export_EDF_versions installed=1',
      'action=get_file filename=edf_versions.csv access_area=ramdisk offset=0',
    ])

    // No package was uploaded, and the former list must not pass for that of one.
    await expect(fetchEdfVersions(url, user, true)).rejects.toThrow()
    expect(commandsOf(main)).toContain('lang=eng action=export_EDF_versions installed=0')
  })

  test('rows keep their accents, and an empty export fails', async () => {
    const site = olderSite({ files: { 'user/a.csv': 'Name\nKølerum', 'user/b.csv': '' } })
    const { main, url, user } = await logInToSite(site)
    const request = { url, ...credentialsOf(user), action: XmlAction.EXPORT_DIAGNOSTIC }
    const nameFile = (name: string) =>
      main.trouble(
        { reply: `<resp error="0" filename="${name}" filepath="/User/"/>` },
        { action: XmlAction.EXPORT_DIAGNOSTIC },
      )

    nameFile('a.csv')
    expect(await requestAndDownloadCsv(request)).toEqual([{ name: 'Kølerum' }])
    nameFile('b.csv')
    await expect(requestAndDownloadFile(request)).rejects.toThrow('Uncaught error')
  })

  test.each([downloadDatabase, exportDatabase])(
    '$name gives the database of the chosen unit, with progress',
    async (read) => {
      const site = twoUnitSite({}, { database: CONTENT, pieceSize: 75_000 })
      const { main, url, user, annexUnit } = await logInToSite(site)
      const progressCb = vi.fn()
      const base64 = await read({ url, unit: annexUnit, user, progressCb })

      expect(digest(Buffer.from(base64, 'base64'))).toBe(digest(CONTENT))
      expect(progressCb.mock.calls.flat()).toEqual([25, 50, 75, 100])
      expect(main.log).toEqual([])
    },
  )
})

describe('uploads', () => {
  test('the chunks of a file go out in order, tied by the file id', async () => {
    const { main, url, user } = await logInToSite(oneUnitSite())
    const onProgress = vi.fn()
    const chunks = [btoa('abcdef'), btoa('g')]
    const { file_id } = await uploadFileChunks(url, user, chunks, 'a.txt', 7, onProgress)

    expect(String(main.files.get('user/a.txt'))).toBe('abcdefg')
    expect(onProgress.mock.calls).toEqual([[2, chunks]])
    expect(commandsOf(main)).toEqual([
      'action=load_file lang=eng filename=a.txt size=8 offset=7 index=1 done=0',
      `action=load_file lang=eng filename=a.txt size=4 offset=7 index=2 done=1 file_id=${file_id}`,
    ])
    await expect(uploadFileChunks(url, user, [], 'b.txt', 0)).rejects.toThrow('empty')
  })

  // A browser whose connection breaks may send a command once more, and tells nobody.
  test('a chunk that arrives twice is there, unless it is the last', async () => {
    const { main, url, user, mainUnit: unit } = await logInToSite(oneUnitSite())
    const repeat = (after: number) => main.trouble({ repeatedAfter: 0 }, { after })
    const send = () => uploadFileChunks(url, user, ['YWJj', 'ZGVm', 'Z2hp'], 'a.txt', 9)

    repeat(1)
    await send()
    expect(String(main.files.get('user/a.txt'))).toBe('abcdefghi')
    repeat(1)
    await uploadDatabase('a.dpk', '', CONTENT.length, new Blob([CONTENT]), user, url, unit)
    expect(digest(main.database())).toBe(digest(CONTENT))

    repeat(2)
    await expect(send()).rejects.toThrow(XmlError)
  })

  test('a database goes to its unit in chunks of even length', async () => {
    const { annex, url, user, annexUnit } = await logInToSite(twoUnitSite())
    const content = CONTENT.subarray(0, 187_500)
    const onProgress = vi.fn()
    await uploadDatabase(
      'a.dpk',
      '',
      content.length,
      new Blob([content]),
      user,
      url,
      annexUnit,
      onProgress,
    )

    expect(digest(annex.database())).toBe(digest(content))
    expect(annex.log.map(({ children }) => children[0]?.text.length)).toEqual([
      83_334, 83_334, 83_332,
    ])
    expect(onProgress.mock.calls).toEqual([[25, true]])
  })

  test.each([
    ['an empty file', '', '<resp error="0" operation="Success"/>'],
    ['a reply with a message', 'db', '<resp error="0" error_msg="Wrong model"/>'],
    ['a last reply of failure', 'db', '<resp error="0" operation="Failure"/>'],
    ['a refusal', 'db', '<resp error="15">No access</resp>'],
  ])('%s fails a database upload, without a message', async (_, content, reply) => {
    const { main, url, user, mainUnit } = await logInToSite(oneUnitSite())
    main.trouble({ reply })
    const upload = uploadDatabase('a.dpk', '', 2, new Blob([content]), user, url, mainUnit)

    await expect(upload).rejects.toMatchObject({ message: '' })
    expect(main.log).toHaveLength(content ? 1 : 0)
  })
})
