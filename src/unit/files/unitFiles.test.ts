import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { saveFile } from '@/lib/saveFile'
import type { UnitRecord } from '../../../simulator/records'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import type { Trouble } from '../../../simulator/trouble'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { readZip } from '../../../testing/readZip'
import { XmlErrorCode } from '../wire/errorCodes'
import {
  deleteEdfRamdiskFile,
  deleteUserFile,
  downloadUnitFilesAsZip,
  getUnitFileBase64,
} from './unitFiles'

vi.mock('@/lib/saveFile')

afterEach(() => {
  vi.clearAllMocks()
  vi.useRealTimers()
})

const PLAN = Buffer.from(Array.from({ length: 250 }, (_, place) => 255 - place))
const NOTES = Buffer.from('Aisle 4')
const NAMES = ['plan.png', 'notes.txt']
const t = (key: string) => key

function openUnit(changes?: Partial<UnitRecord>) {
  const files = { 'user/plan.png': PLAN, 'user/notes.txt': NOTES }
  return logInToSite(oneUnitSite({ files, pieceSize: 99, ...changes }))
}

test('a file is read piece by piece, each offset sent back as the unit wrote it', async () => {
  const { main, url, user } = await openUnit({ quotesOffsets: true })

  expect(await getUnitFileBase64([user, url, 'plan.png', true])).toEqual({
    b64: PLAN.toString('base64'),
    size: '336',
    offset: '250',
  })
  await getUnitFileBase64([user, url, 'notes.txt', false])
  const marks = 'quillary_only=1 version=C action=get_file'
  expect(commandsOf(main).map((command) => command.match(/offset=.*get_file/)?.[0])).toEqual([
    `offset=0 access_area=user filename=plan.png ${marks}`,
    `offset='99' access_area=user filename=plan.png ${marks}`,
    `offset='198' access_area=user filename=plan.png ${marks}`,
    `offset=0 filename=notes.txt ${marks}`,
  ])
})

const STUCK = `<resp error="0" offset="99"><encodedfile><b64>AAAA</b64></encodedfile><offset>99</offset><done>0</done></resp>`

test.each<[string, Trouble]>([
  ['is refused', { error: XmlErrorCode.FAILED_TO_OPEN_FILE, message: 'Failed to open file' }],
  ['has no error code', 'missing-error'],
  ['has no next offset', { bend: 'missing', fields: ['offset'] }],
  ['has no content', { bend: 'missing', fields: ['b64'] }],
  ['points at itself', { reply: STUCK }],
])('a piece that %s ends the read, without a text', async (_, trouble) => {
  const { main, url, user } = await openUnit()
  main.trouble(trouble, { after: 1, times: Infinity })

  await expect(getUnitFileBase64([user, url, 'plan.png', true])).rejects.toThrow(/^$/)
  expect(main.log).toHaveLength(2)
})

test('files of the user area are saved at once, byte for byte, in one zip', async () => {
  const { url, user } = await openUnit()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  await downloadUnitFilesAsZip(user, url, 'views', NAMES, true, t)

  const [zip = new Blob(), name] = vi.mocked(saveFile).mock.lastCall ?? []
  expect(name).toBe('views.zip')
  expect(readZip(Buffer.from(await zip.arrayBuffer()))).toEqual({
    'plan.png': PLAN,
    'notes.txt': NOTES,
  })
})

test('any other file is waited for 5 s, the first one too', async () => {
  const { main, url, user } = await openUnit()
  const pauses: (() => void)[] = []
  const realTimeout = setTimeout
  const timers = vi.spyOn(globalThis, 'setTimeout')
  onTestFinished(() => timers.mockRestore())
  timers.mockImplementation((end, time, ...rest) => {
    if (time !== 5000) return realTimeout(end, time, ...rest)
    pauses.push(end)
    return realTimeout(() => {})
  })

  const saved = downloadUnitFilesAsZip(user, url, 'views', NAMES, false, t)
  for (const [position, piecesSoFar] of [0, 3].entries()) {
    await expect.poll(() => pauses.length).toBe(position + 1)
    expect(main.log).toHaveLength(piecesSoFar)
    pauses[position]?.()
  }
  expect(await saved).toBe(true)
})

test('an optional file is left out when the unit has none, but not when it gives no answer', async () => {
  const { main, url, user } = await openUnit()
  const save = () =>
    downloadUnitFilesAsZip(user, url, 'views', ['notes.txt'], true, t, true, undefined, 'project')
  await save()
  const [zip = new Blob()] = vi.mocked(saveFile).mock.lastCall ?? []
  expect(readZip(Buffer.from(await zip.arrayBuffer()))).toEqual({ 'notes.txt': NOTES })

  main.trouble('http-500')
  await expect(save()).rejects.toThrow('t3538')
})

test.each([
  [undefined, 't4560'],
  [true, 't3538'],
])('with one file missing nothing more is read and nothing saved', async (isLocalView, key) => {
  const { main, url, user } = await openUnit()
  const names = ['notes.txt', 'gone.png', 'plan.png']

  await expect(
    downloadUnitFilesAsZip(user, url, 'views', names, true, t, isLocalView),
  ).rejects.toThrow(key)
  expect(main.log).toHaveLength(2)
  expect(saveFile).not.toHaveBeenCalled()
})

test.each([
  ['delete_ffs_files', deleteUserFile, { directory: '/User/' }],
  ['delete_files', deleteEdfRamdiskFile, { access_area: 'ramdisk_edf' }],
])('%s removes the one file, and tells when it could not', async (action, remove, place) => {
  const { main, url, user } = await openUnit()
  for (const trouble of [{ error: XmlErrorCode.FAILED_TO_OPEN_FILE }, 'missing-error'] as const) {
    main.trouble(trouble)
    await expect(remove([user, url, 'plan.png', t])).rejects.toThrow('t3536')
  }

  await remove([user, url, 'plan.png', t])
  expect(NAMES.filter((name) => main.files.has(`user/${name}`))).toEqual(['notes.txt'])
  expect(main.commands(action).at(-1)?.children).toMatchObject([
    { name: 'file', attributes: { filename: 'plan.png', ...place } },
  ])
})
