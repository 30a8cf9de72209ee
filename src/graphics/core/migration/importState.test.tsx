/*
 * Checks the import hooks and the storing screen at the points where timing matters: a result
 * after the time limit, effects doubled by strict mode, and two confirmations within one click.
 * The modules that read and store are mocked, so each test decides when and how they answer. The
 * session and unit hooks return fixed values, which lets the providers run without a login.
 */
import { type PropsWithChildren, StrictMode } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { render, renderHook } from 'vitest-browser-react'
import en from '@/runtime/messages/en.json'
import {
  type LocalGraphic,
  readLocalGraphicsFromZip,
  writeLocalGraphicsToUnit,
} from '@/unit/graphics/migration/localImport'
import { storeMigratedViews } from '@/unit/graphics/migration/storeViews'
import { readViewsFromUnit } from '@/unit/graphics/migration/viewsFromUnit'
import { readViewsFromZip } from '@/unit/graphics/migration/viewsFromZip'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { XmlError } from '@/unit/wire/xmlError'
import { deferred } from '../../../../testing/deferred'
import { GraphicLocalViewModalProvider, useLocalViewModal } from './GraphicLocalViewModalProvider'
import { GraphicMigrationProvider } from './GraphicMigrationProvider'
import { StoringScreen } from './screens'
import { useFlpImport } from './useFlpImport'

// With `spy` the real functions stay in place and are only recorded, so the previews in the last
// test are really built. The modules mocked below without a factory have their functions replaced
// by empty ones.
vi.mock('@/unit/graphics/migration/localImport', { spy: true })
vi.mock('@/unit/graphics/migration/viewsFromUnit')
vi.mock('@/unit/graphics/migration/viewsFromZip')
vi.mock('@/unit/graphics/migration/storeViews')
vi.mock('@/runtime/routing/useLeaveGuard')
vi.mock('@/runtime/session/keepAlive', () => ({ useKeepSessionAlive: () => () => {} }))
vi.mock('@/runtime/session/AuthProvider', () => ({ useAuth: () => ({ user: null }) }))
vi.mock('@/runtime/session/useXmlUrl', () => ({ useXmlUrl: () => ({ url: 'unit' }) }))
vi.mock('@/runtime/session/lostSession', () => ({ useLostSessionLogout: () => () => {} }))
vi.mock('@/runtime/site/UnitProvider', () => ({
  useUnit: () => ({ units: [{ software: 'G09.002.004' }], failedNetworks: [], unreadNetworks: [] }),
}))

afterEach(() => void vi.useRealTimers())

type FlpImport = ReturnType<typeof useFlpImport>

// Each row gives a time limit, the reader to hold back, the call that starts it and the answer
// that comes too late. The numbers repeat PARSE_TIME_LIMIT_MS and SYNC_TIME_LIMIT_MS, so changing
// those means changing these.
test.each([
  [180_000, readViewsFromZip, (it: FlpImport) => it.parseFile([]), { projects: [], records: [] }],
  [800_000, readViewsFromUnit, (it: FlpImport) => it.setMethod('sync'), []],
])('a result after %i ms is dropped', async (limitMs, read, start, answer) => {
  const late = deferred<never>()
  vi.mocked(read).mockReturnValue(late.promise)
  const { result, act } = await renderHook(() => useFlpImport(), { wrapper: StrictMode })
  // Faked only after the hook has rendered, and only the two timer functions, so that the time
  // limit starts on the fake clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })

  await act(() => void start(result.current))
  // One millisecond before the limit, at 179,999 for the zip, the work must still be loading; the
  // next millisecond ends it.
  await act(() => vi.advanceTimersByTimeAsync(limitMs - 1))
  expect(result.current).toMatchObject({ error: null, isLoading: expect.any(String) })
  await act(() => vi.advanceTimersByTimeAsync(1))
  // The answer arrives after the failure and must not fill parsedProjectFiles or clear the error.
  await act(async () => late.resolve(answer as never))
  expect(result.current).toMatchObject({
    error: { message: en.t3101 },
    isLoading: null,
    parsedProjectFiles: null,
  })
})

// StoringScreen starts storing from an effect, and strict mode runs that effect twice on mounting.
// The second run must not reach the storage, or the views would be written twice.
test('the views are stored once, though strict mode runs each effect twice', async () => {
  await render(
    <GraphicMigrationProvider cancelCallBack={() => {}} completeCallBack={() => {}}>
      <StoringScreen storage={{} as ViewStorage} />
    </GraphicMigrationProvider>,
    { wrapper: StrictMode },
  )
  expect(storeMigratedViews).toHaveBeenCalledOnce()
})

test('the local import writes the files that are set in the same click, once', async () => {
  const files = ['a', 'b'].map(
    (name): LocalGraphic => ({
      filename: name,
      imageParsed: Uint8Array.of(1),
      b64: { name, b64: 'AQ==' },
    }),
  )
  vi.mocked(readLocalGraphicsFromZip).mockResolvedValue(files)
  // The write resolves with a failure instead of rejecting. It therefore ends in importStatus, and
  // the dialog stays at 'storage' rather than going to the error step.
  const write = vi.mocked(writeLocalGraphicsToUnit).mockResolvedValue({
    succeeded: false,
    error: new XmlError({ code: 107 }),
    failedFiles: ['b'],
  })
  const wrapper = ({ children }: PropsWithChildren) => (
    <GraphicLocalViewModalProvider cancelCallBack={() => {}}>
      {children}
    </GraphicLocalViewModalProvider>
  )
  const { result, act } = await renderHook(useLocalViewModal, { wrapper })

  await act(async () => result.current.setImportFile([]))
  expect(result.current).toMatchObject({
    modalContentState: 'importComplete',
    showImportImages: ['data:image/jpeg;base64,AQ==', 'data:image/jpeg;base64,AQ=='],
  })
  // All three calls use the same rendered value, before React renders again. The confirmation must
  // still see the list set just before it, and the second one must not write again.
  await act(async () => {
    result.current.setFileList(files.slice(1))
    result.current.okCallBack(true)
    result.current.okCallBack(true)
  })
  // The fourth argument holds the files to write: one call, with 'b' alone, because slice(1) drops
  // 'a'.
  expect(write.mock.calls.map((call) => call[3])).toEqual([files.slice(1)])
  expect(result.current).toMatchObject({
    modalContentState: 'storage',
    importStatus: { error: { message: en.t2107 }, failedFiles: ['b'] },
  })
})
