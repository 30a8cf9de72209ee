/*
 * Lets a cached read fail under `RequestCacheConfig` and checks what follows for the login, the
 * graphic storage and the notices. `readAndFail` does the common part: it mounts the providers,
 * fills the storage, and only then rejects the read.
 */
import type { PropsWithChildren } from 'react'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderHook } from 'vitest-browser-react'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { XmlError } from '@/unit/wire/xmlError'
import { SCADAProvider, useSCADA } from '../graphics-storage/SCADAProvider'
import en from '../messages/en.json'
import { AuthProvider, useAuth } from '../session/AuthProvider'
import { RequestCacheConfig } from './RequestCacheConfig'
import { usePoll } from './usePoll'

const USER = { user: 'Ann', password: 'p', authtype: '255' }

function wrapper({ children }: PropsWithChildren) {
  return (
    <AuthProvider user={USER}>
      <SCADAProvider>
        <RequestCacheConfig>{children}</RequestCacheConfig>
      </SCADAProvider>
    </AuthProvider>
  )
}

async function readAndFail(error: Error) {
  // The cache outlives a single test, so a new key keeps one test from meeting the error of
  // another.
  const key = crypto.randomUUID()
  // The promise runs its callback at once, so `fail` is the real `reject` before anybody can call
  // it.
  let fail = (_: Error) => {}
  const answer = new Promise((_, reject) => {
    fail = reject
  })
  const { result, act } = await renderHook(
    () => ({ failure: usePoll([key], () => answer).error, ...useAuth(), ...useSCADA() }),
    { wrapper },
  )
  // The storage is marked as loaded first, so that `instance: null` and `isLoading: true` can
  // later come only from a reset.
  const payload = { instance: {} as ViewStorage, isLoading: false }
  await act(() => result.current.scadaDispatch({ type: 'SET_SCADA_STORAGE', payload }))
  fail(error)
  // The very same object has to arrive: after a change of login the read would fail with a new
  // error around it.
  await expect.poll(() => result.current.failure).toBe(error)
  return result
}

afterEach(() => {
  sessionStorage.clear()
})

test('a lost session ends the login, resets the graphic storage and says so', async () => {
  const result = await readAndFail(new XmlError({ code: 100 }))

  await expect.element(page.getByText(en.t2100)).toBeVisible()
  expect(result.current.user).toBeFalsy()
  expect(result.current.scadaStorage).toMatchObject({ instance: null, isLoading: true })
})

// Both errors carry a message of the unit. Code 12 shows a translated text instead, while 777
// shows the message itself.
test.each([
  [12, en.t2012],
  [777, 'Said by the unit'],
])('the unit error %i is shown, and the user stays', async (code, text) => {
  const result = await readAndFail(new XmlError({ code, message: 'Said by the unit' }))

  await expect.element(page.getByText(text)).toBeVisible()
  expect(result.current.user).toBeTruthy()
})
