/*
 * Runs `usePublishScadaStorage` under the app's own session and SCADA providers, while the opening
 * of the storage is a promise that the test settles by hand. `publishFor` renders the hook and
 * logs in, and `opening` waits for the request with a given number. A test can thus let an answer
 * arrive after the login that asked for it has ended.
 */
import { type PropsWithChildren, StrictMode } from 'react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { ThemeProvider } from '@/design/foundation/theme/ThemeProvider'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { SCADAProvider, useSCADA } from '@/runtime/graphics-storage/SCADAProvider'
import { AppStateProvider } from '@/runtime/session/AppStateProvider'
import { AuthProvider, useAuth } from '@/runtime/session/AuthProvider'
import { UnitsDispatchContext, UnitsStateContext } from '@/runtime/site/UnitProvider'
import { openXmlStorage } from '@/unit/graphics/storage/openStorage'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { LoadState } from '@/unit/site/unitsState'
import { deferred } from '../../../testing/deferred'
import { usePublishScadaStorage } from './useSiteDuties'

// Vitest lifts this above the imports, so the hook's modules get the mock too. It returns nothing
// useful until `beforeEach` gives it an implementation.
vi.mock('@/unit/graphics/storage/openStorage', () => ({ openXmlStorage: vi.fn() }))
vi.mock('@/runtime/settings/settings', async (original) => ({
  ...(await original<object>()),
  isXmlStorage: true,
}))

const ANN = { user: 'Ann', password: 'p', authtype: '255' }

/**
 * In the order of the requests, and emptied before each test so that numbers start at 1.
 */
let openings: ReturnType<typeof deferred<ViewStorage>>[] = []
beforeEach(() => {
  openings = []
  vi.mocked(openXmlStorage).mockImplementation(() => {
    const opening = deferred<ViewStorage>()
    openings.push(opening)
    return opening.promise
  })
})

/**
 * Takes the address of the site's only unit, and returns once the user is logged in. The site is a
 * fixed context value, so no units are loaded.
 */
async function publishFor(unit_addr: string) {
  const units = [{ unit_addr, macAddr: '00:00:5E:00:53:01' }]
  const site = { loadState: LoadState.DONE, units, failedNetworks: [], unauthorizedNetworks: [] }
  const wrapper = ({ children }: PropsWithChildren) => (
    <StrictMode>
      <ThemeProvider theme={defaultTheme}>
        <AuthProvider>
          <SCADAProvider>
            <AppStateProvider>
              <UnitsDispatchContext value={() => {}}>
                <UnitsStateContext value={site}>
                  <MemoryRouter>{children}</MemoryRouter>
                </UnitsStateContext>
              </UnitsDispatchContext>
            </AppStateProvider>
          </SCADAProvider>
        </AuthProvider>
      </ThemeProvider>
    </StrictMode>
  )
  // Joins the hook and the contexts in one render, so the test can read what was published and
  // dispatch to the login.
  const useSubject = () => {
    usePublishScadaStorage()
    return { ...useSCADA(), auth: useAuth() }
  }
  const { result, act } = await renderHook(useSubject, { wrapper })
  const logIn = () =>
    act(() => result.current.auth.dispatch({ type: 'LOGIN_USER_SUCCESS', payload: ANN }))
  await logIn()
  return {
    act,
    logIn,
    dropUser: () => act(() => result.current.auth.dispatch({ type: 'DROP_USER' })),
    // A function, since each render replaces `result.current`; a value taken once would go stale.
    published: () => result.current.scadaStorage,
    user: () => result.current.auth.user,
  }
}

/**
 * Counts from 1 and waits for exactly that many requests, so an extra one fails the test.
 */
async function opening(number: number) {
  await expect.poll(() => openings.length).toBe(number)
  return openings[number - 1] ?? expect.unreachable()
}

test('neither the storage nor the error of one login reaches the next', async () => {
  const { act, logIn, dropUser, published, user } = await publishFor('0')
  // `toEqual` ignores undefined members, so a state with `retry: undefined` matches this too.
  const loading = { instance: null, isLoading: true, storageConnectionError: null }
  const late = await opening(1)
  await dropUser()
  await logIn()
  // The first login's answer comes during the second login, and must leave it loading.
  await act(async () => late.resolve({} as ViewStorage))
  expect(published()).toEqual(loading)

  const error = new Error('Refused')
  ;(await opening(2)).reject(error)
  await expect.poll(published).toEqual({
    ...loading,
    isLoading: false,
    storageConnectionError: error,
    retry: expect.any(Function),
  })
  await act(() => published().retry?.())
  expect(published()).toEqual(loading)
  // The third request stays unanswered, so the next login has to make a fourth.
  await opening(3)
  await dropUser()
  await logIn()
  expect(published()).toEqual(loading)

  const storage = {} as ViewStorage
  ;(await opening(4)).resolve(storage)
  await expect.poll(published).toEqual({ ...loading, isLoading: false, instance: storage })
  await act(() => storage.onSessionLost?.())
  expect([user(), published()]).toEqual([null, loading])
  await logIn()
  // The callback belongs to the ended login's storage, so the new login must survive it.
  await act(() => storage.onSessionLost?.())
  expect(user()).toMatchObject(ANN)
})

test('a site without unit 0 has an error in place of an endless wait', async () => {
  const { published } = await publishFor('1')

  expect(published()).toMatchObject({
    isLoading: false,
    storageConnectionError: new Error('t3803'),
  })
  // Without unit 0 the error comes at once, with no request made.
  expect(openings).toEqual([])
})
