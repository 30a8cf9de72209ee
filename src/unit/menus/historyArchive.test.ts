import { afterEach, expect, test, vi } from 'vitest'
import { saveFile } from '@/lib/saveFile'
import { saveBase64FilesAsZip } from '@/lib/saveZip'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { readZip } from '../../../testing/readZip'
import { getHistoryArchiveFileName } from '../history/archiveFileName'
import { downloadHistoryArchive } from './historyArchive'

vi.mock('@/lib/saveFile')

afterEach(() => {
  vi.clearAllMocks()
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

const BYTES = Buffer.from(Array.from({ length: 250 }, (_, place) => 255 - place))
const FILES = { 'user/Kühlraum.bin': BYTES, 'user/cases.csv': 'a,b\n' }

async function openArchive(...names: string[]) {
  const { main, url, user, mainUnit } = await logInToSite(
    oneUnitSite({ files: FILES, pieceSize: 99 }),
  )
  const file = names.map((_) => ({ _, access_area: 'user' }))
  const download = () => downloadHistoryArchive([{ file }, user, url, mainUnit, (key) => key])
  return { main, download }
}

async function savedZip() {
  const [content] = vi.mocked(saveFile).mock.lastCall ?? []
  return readZip(Buffer.from((await content?.arrayBuffer()) ?? new ArrayBuffer()))
}

test('the files are read piece by piece, and saved byte for byte in one zip', async () => {
  const { main, download } = await openArchive('Kühlraum.bin', 'cases.csv')
  await download()

  const tail = 'quillary_only=1 version=C action=get_file'
  expect(commandsOf(main)).toEqual([
    ...[0, 99, 198].map((at) => `offset=${at} access_area=user filename=Kühlraum.bin ${tail}`),
    `offset=0 access_area=user filename=cases.csv ${tail}`,
  ])
  expect(await savedZip()).toEqual({ 'Kühlraum.bin': BYTES, 'cases.csv': Buffer.from('a,b\n') })
  expect(vi.mocked(saveFile).mock.calls).toEqual([
    [expect.anything(), expect.stringMatching(/^Main_HistoryArchive_\d{8}_\d{6}\.zip$/)],
  ])
})

const piece = (b64: string, rest: string) =>
  `<resp error="0" offset="99"><encodedfile><b64>${b64}</b64></encodedfile>${rest}</resp>`

test.each([
  ['stands still', piece('AAAA', '<offset>99</offset><done>0</done>')],
  ['goes back', piece('AAAA', '<offset>0</offset><done>0</done>')],
  ['does not say where to go on', piece('AAAA', '')],
  ['sends no Base64', piece('?!', '<done>1</done>')],
  ['refuses', '<resp error="3"/>'],
])('nothing is saved when the unit %s', async (_, reply) => {
  const { main, download } = await openArchive('Kühlraum.bin')
  main.trouble({ reply }, { action: 'get_file', after: 1 })

  await expect(download()).rejects.toThrow('t3808')
  expect(saveFile).not.toHaveBeenCalled()
})

test('a reply that names no file saves no empty zip', async () => {
  await (await openArchive()).download()
  expect(saveFile).not.toHaveBeenCalled()
})

test('no entry leaves its folder or overwrites another', async () => {
  const names = [
    '../../a.csv',
    'C:\\logs\\A.csv',
    'a (2).csv',
    'logs/..',
    'logs/',
    'a.b.csv',
    'a.b.csv',
  ]
  await saveBase64FilesAsZip(
    names,
    names.map(() => ({ b64: '' })),
    'logs',
  )

  expect(Object.keys(await savedZip())).toEqual([
    'a.csv',
    'A (2).csv',
    'a (2) (2).csv',
    'file',
    'file (2)',
    'a.b.csv',
    'a.b (2).csv',
  ])
})

test("the archive's name has the date of UTC and the local time", () => {
  vi.stubEnv('TZ', 'Europe/Helsinki')
  vi.setSystemTime('2026-03-02T00:30:15+02:00')
  expect(getHistoryArchiveFileName({ unit_name: 'Main' })).toBe(
    'Main_HistoryArchive_20260301_003015',
  )
})
