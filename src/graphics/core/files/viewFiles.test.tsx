/*
 * Runs the hooks that open views and list view files, and the checks of background pictures, in a
 * real browser. The providers around the hooks are replaced by mocks that read the shared object
 * `app` at each call, so a test changes the login's surroundings by assigning to `app` before it
 * renders. Reads of the unit all end in the mocked `readUnitFileChunked`, whose calls are counted
 * to prove that nothing is read twice or needlessly.
 */
import { type PropsWithChildren, StrictMode } from 'react'
import { SWRConfig } from 'swr'
import { afterEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { nextTask } from '@/lib/pause'
import { i18nInstance } from '@/runtime/messages/i18n'
import { ViewKind } from '@/unit/graphics/constants'
import { readUnitFileChunked } from '@/unit/graphics/files/graphicFiles'
import { buildFlpFile } from '@/unit/graphics/formats/containers'
import { View } from '@/unit/graphics/model/View'
import { LoadState } from '@/unit/site/unitsState'
import { XmlError } from '@/unit/wire/xmlError'
import { deferred } from '../../../../testing/deferred'
import { checkBackgroundFile, readFileBytes, readImageWithSize } from './backgroundFile'
import { useFetchView } from './useFetchView'
import { useRemoteSmFiles } from './useRemoteSmFiles'

/**
 * Vitest moves `vi.mock` above the imports, so what its factories use has to be hoisted too. The
 * object itself stands in for the results of both `useAuth` and `useNotices`.
 */
const app = vi.hoisted(() => ({
  user: { user: 'Ann', password: 'p', authtype: '255' },
  site: {} as object,
  versions: {} as object,
  storage: { getViewById: vi.fn(), renew: vi.fn(), update: vi.fn(), revert: vi.fn() },
  showError: vi.fn(),
  logOut: vi.fn(),
  isDialogOpen: false,
}))

vi.mock('@/unit/graphics/files/graphicFiles')
vi.mock('./useSecurityLevel')
vi.mock('@/runtime/session/AuthProvider', () => ({ useAuth: () => app }))
vi.mock('@/runtime/session/useXmlUrl', () => ({ useXmlUrl: () => ({ url: 'unit' }) }))
vi.mock('@/runtime/session/lostSession', () => ({ useLostSessionLogout: () => app.logOut }))
vi.mock('@/runtime/modals/ModalProvider', () => ({ useIsAnyModalOpen: () => app.isDialogOpen }))
vi.mock('@/runtime/site/UnitProvider', () => ({ useUnit: () => app.site }))
vi.mock('@/runtime/hooks/useNotices', () => ({ useNotices: () => app, describeFailure: String }))
vi.mock('@/runtime/graphics-storage/SCADAProvider', () => ({
  useSCADA: () => ({ scadaStorage: { instance: app.storage } }),
}))
vi.mock('@/runtime/updates/useSoftwareVersions', () => ({
  useSoftwareVersions: () => app.versions,
  useRereadInstalledVersions: () => {},
}))

// This resets the mock functions only. Plain values such as `site` and `isDialogOpen` carry over
// into the next test.
afterEach(() => vi.resetAllMocks())

const readFile = vi.mocked(readUnitFileChunked)

/**
 * StrictMode doubles the effects, so the counted reads also prove that a cancelled first run asks
 * nothing. The new Map keeps answers from passing between tests through the SWR cache.
 */
function wrapper({ children }: PropsWithChildren) {
  return (
    <StrictMode>
      <SWRConfig value={{ provider: () => new Map() }}>{children}</SWRConfig>
    </StrictMode>
  )
}

/**
 * Nothing is drawn, but a browser may refuse to convert a canvas that has no context.
 */
function pngOf(width: number, height: number) {
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d')
  return canvas.convertToBlob()
}

/**
 * A rerender with another id moves the same hook to another view. The question about somebody
 * else's work is answered with no.
 */
function openView(viewId: string) {
  app.site = { units: [], loadState: LoadState.DONE }
  return renderHook((id = viewId) => useFetchView(id as string, async () => false), { wrapper })
}

test('a file that arrives after the id has changed is dropped, and a reload of the site reads none', async () => {
  const b64 = buildFlpFile(await readFileBytes(await pngOf(2, 2)))
  // Replaced once the first read has begun, so that the test decides when that file arrives.
  let arrive = () => {}
  readFile.mockImplementation(async ([, , filename]) => {
    if (filename === 'sitefp1.flp') await new Promise<void>((resolve) => (arrive = resolve))
    return { b64, filename }
  })
  const { result, rerender, act } = await openView('sitefp1.flp-1')
  await expect.poll(() => readFile).toHaveBeenCalled()
  expect(result.current.fileLoading).toBe(true)

  await rerender('back-room.flp-3')
  // The view gets place 1, although the id asked for place 3.
  await expect.poll(() => result.current.view?.id).toBe('back-room.flp-1')
  const { view } = result.current
  // The first file arrives after its effect was cleaned up, so its outcome must not replace the
  // view now open.
  await act(async () => arrive())
  for (const loadState of [LoadState.RECONNECTING, LoadState.DONE]) {
    app.site = { units: [], loadState }
    await rerender('back-room.flp-3')
  }
  expect(result.current.view).toBe(view)
  // One read for each id. The way back to `DONE` adds none, because an outcome for this id is
  // already there.
  expect(readFile).toHaveBeenCalledTimes(2)
})

test('a view of the storage is not asked of the unit, and a failed save is told', async () => {
  const stored = new View('Sales floor')
  const failure = { succeeded: false, error: new Error('The store is full') }
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  app.storage.getViewById.mockReturnValue(stored)
  app.storage.update.mockResolvedValue(failure)

  const { result } = await openView(stored.id)
  // The id of a stored view does not contain `flp`, so the file side ends without content and
  // without a read.
  await expect.poll(() => result.current).toMatchObject({ hasError: true, fileLoading: false })
  expect(result.current.view).toBe(stored)
  expect(readFile).not.toHaveBeenCalled()
  // The failure names no rival, so no question is asked and it comes back unchanged.
  expect(await result.current.onSaveView({ xml: '[]', rules: [] })).toEqual(failure)
  expect(app.storage.revert).toHaveBeenCalledOnce()
  expect(app.showError).toHaveBeenCalledWith(
    'Could not save the view. The store is full',
    expect.anything(),
  )
  expect(app.logOut).not.toHaveBeenCalled()
})

// Being kept belongs to the opened view. A dialog over Roof therefore does not protect Sales
// floor, which is opened later, while one over Sales floor protects it even after closing.
test.each([
  { dialogOver: 'none', isKept: false },
  { dialogOver: 'Roof', isKept: false },
  { dialogOver: 'Sales floor', isKept: true },
])(
  'a view that was changed is opened anew, but not behind a dialog: $dialogOver',
  async ({ dialogOver, isKept }) => {
    const [known, other] = [new View('Sales floor'), new View('Roof')]
    // The same id under another name, as if somebody else had stored a new state.
    const changed = new View('Shop').importView({ id: known.id })
    const renewal = deferred()
    let stored = [known, other]
    app.storage.getViewById.mockImplementation((id) => stored.find((view) => view.id === id))
    app.storage.renew.mockReturnValue(renewal.promise)
    app.isDialogOpen = dialogOver !== 'none'
    const first = dialogOver === 'Roof' ? other : known
    const { result, rerender, act } = await openView(first.id)
    await expect.poll(() => result.current.view).toBe(first)

    // What the dialog has begun may go on.
    app.isDialogOpen = false
    await rerender(known.id)
    expect(result.current.view).toBe(known)
    stored = [changed, other]
    // The renewal passes through several promises before the hook hears of it, so the test waits
    // for the next task inside `act`.
    await act(async () => {
      renewal.resolve()
      await nextTask()
    })
    expect(result.current.view).toBe(isKept ? known : changed)
  },
)

// The first visit's read is still running when the others come. Once it ends, the closed visits no
// longer want one, so only the fourth can add a second read, and it does not if its view is kept.
test.each([
  { last: 'stays', reads: 2 },
  { last: 'begins to edit', reads: 1 },
])(
  'four visits while the storage is renewed, of which the last $last, read it $reads times',
  async ({ last, reads }) => {
    const stored = new View('Sales floor')
    const renewal = deferred()
    app.storage.getViewById.mockReturnValue(stored)
    app.storage.renew.mockReturnValue(renewal.promise)
    for (let visit = 1; visit <= 4; visit++) {
      const { result, unmount } = await openView(stored.id)
      // From the second visit on this holds at once, through the first visit's call.
      await expect.poll(() => app.storage.renew).toHaveBeenCalled()
      if (visit < 4) await unmount()
      else if (last === 'begins to edit') result.current.keepOpened()
    }
    renewal.resolve()
    await nextTask()
    expect(app.storage.renew).toHaveBeenCalledTimes(reads)
  },
)

// `useFileForEditing` tells a lost session from other failures and logs out instead of passing the
// error on.
test('a lost session in the file read ends the login', async () => {
  readFile.mockRejectedValue(new XmlError({ code: 100 }))
  await openView('sitefp1.flp-1')
  await expect.poll(() => app.logOut).toHaveBeenCalledOnce()
})

// The main number of the package is compared as a number: 10 passes the minimum of 4, though as
// text it would sort before it, and 3.9.9 fails. The last unit is refused for its generation,
// whatever its package.
test.each([
  ['G09.002.004', '4.1.2', ['a.flp-1', 'b.flp-2']],
  ['G10.000.001', '10.0.0', ['a.flp-1', 'b.flp-2']],
  ['G09.002.004', '3.9.9', []],
  ['G08.045.1', '4.1.2', []],
])('a unit %s with the package %s lists %j', async (software, softwareVersion, ids) => {
  // The heading lines and the spaces around a name must not reach the ids, which count the files
  // from 1.
  const listing = 'Directory\r\n\r\n-----\r\n a.flp \r\nb.flp\r\n'
  readFile.mockResolvedValue({ b64: btoa(listing), filename: '' })
  app.site = { units: [{ software }] }
  app.versions = { currentVersions: { softwareVersion }, isFetchingCurrent: false }

  const { result } = await renderHook(useRemoteSmFiles, { wrapper })
  await expect.poll(() => result.current.isRemoteSMFileLoading).toBe(false)
  expect(result.current.remoteSMFiles.map(({ id }) => id)).toEqual(ids)
  // Two ids give 1 and none gives 0: a unit that cannot have view files is not asked at all.
  expect(readFile).toHaveBeenCalledTimes(Math.sign(ids.length))
})

const { LOCAL_VIEW, REMOTE_VIEW_CLOUD, REMOTE_VIEW_SM } = ViewKind
const bytes = (size: number) => async () => new Uint8Array(size)

// Pairs on either side of a limit: 800 and 801 pixels, and 1,048,576 bytes (1024 x 1024) and one
// more. A picture can exceed the limits without being refused, as the 801 pixels do for
// `REMOTE_VIEW_SM`.
test.each<[string, ViewKind, () => Promise<BlobPart>, string | undefined, boolean]>([
  ['800.png', LOCAL_VIEW, () => pngOf(800, 450), undefined, true],
  ['801.png', LOCAL_VIEW, () => pngOf(801, 450), '800 x 450', false],
  ['801.png', REMOTE_VIEW_SM, () => pngOf(801, 450), undefined, false],
  ['full.vz2', LOCAL_VIEW, bytes(1_048_576), undefined, true],
  ['large.vz2', LOCAL_VIEW, bytes(1_048_577), '<1MB', false],
  ['large.vz2', REMOTE_VIEW_CLOUD, bytes(1_048_577), '.png,.jpg,.jpeg,.gif,.svg', false],
  ['broken.png', REMOTE_VIEW_SM, bytes(10), 'cannot be read', false],
  ['IMG_0815.JPG', REMOTE_VIEW_CLOUD, () => pngOf(2, 2), undefined, true],
])('the background %s for the kind %s', async (name, kind, content, refusal, isWithinLimits) => {
  const file = new File([await content()], name)
  expect(await checkBackgroundFile(file, kind, true, i18nInstance.t)).toEqual({
    refusal: refusal && expect.stringContaining(refusal),
    isWithinLimits,
  })
})

// A missing side follows from the ratio of the viewBox: 600 x 675 / 1200 = 337.5, rounded to 338.
// Millimetres count at 96 pixels an inch, so 210mm gives 794. Without a usable viewBox or size it
// is 300 x 150, the CSS default.
test.each([
  ['viewBox="0 0 1200 675"', [1200, 675]],
  ['viewBox="-5,-5,841.89,595.28" width="100%" height="100%"', [842, 595]],
  ['viewBox="0 0 1200 675" width="600"', [600, 338]],
  ['viewBox="0 0 210 297" width="210mm" height="297mm"', [794, 1123]],
  ['viewBox="0 0 -5 -5"', [300, 150]],
  ['', [300, 150]],
])('an SVG with %s has the size %j', async (attributes, size) => {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${attributes}/>`
  const { width, height } = await readImageWithSize(new Blob([svg], { type: 'image/svg+xml' }))
  expect([width, height]).toEqual(size)
})
