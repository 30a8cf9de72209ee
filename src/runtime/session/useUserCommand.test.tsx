import { type PropsWithChildren, StrictMode, useEffect } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { renderHook } from 'vitest-browser-react'
import { raiseLoginNumber } from '@/unit/wire/loginNumber'
import { TimeLimitError } from '@/unit/wire/timeLimit'
import { XmlError } from '@/unit/wire/xmlError'
import { deferred } from '../../../testing/deferred'
import en from '../messages/en.json'
import { AuthProvider, useAuth } from './AuthProvider'
import { useHoldLostSessionLogout, useLostSessionLogout } from './lostSession'
import { type UserCommandOptions, useUserCommand } from './useUserCommand'

const USER = { user: 'Ann', password: 'p', authtype: '255' }
const LOST = new XmlError({ code: 100 })
const noticeTitle = page.getByTestId('title-show-error-notification')
const noticeText = page.getByTestId('description-show-error-notification')

afterEach(() => {
  sessionStorage.clear()
})

test('runs once from an effect in strict mode, drops a double click, and can run again', async () => {
  const answer = deferred<string>()
  const [operation, onSuccess] = [vi.fn((_: number) => answer.promise), vi.fn()]
  const { result, act } = await renderHook(
    () => {
      const command = useUserCommand(operation, { onSuccess })
      useEffect(() => void command.run(1), [command.run])
      return command
    },
    { wrapper },
  )
  expect([await result.current.run(2), result.current.isRunning]).toEqual([false, true])

  await act(async () => answer.resolve('done'))
  expect(result.current.isRunning).toBe(false)
  expect(await result.current.run(3)).toBe(true)
  expect(operation.mock.calls).toEqual([[1], [3]])
  expect(onSuccess.mock.calls).toEqual([
    ['done', 1],
    ['done', 3],
  ])
})

test('with overlap no call is dropped, and it runs until the last has ended', async () => {
  const slow = deferred()
  const { result, act } = await renderCommand({ allowsOverlap: true })
  await act(() => void result.current.run(() => slow.promise))
  await act(async () => expect(await result.current.run(async () => {})).toBe(true))
  expect(result.current.isRunning).toBe(true)
  await act(async () => slow.resolve())
  expect(result.current.isRunning).toBe(false)
})

test.each([
  ['a refusal', new XmlError({ code: 12 }), {}, en.t2012],
  ['no answer', new TimeLimitError('No answer'), {}, en.t2259],
  ['a message key', new Error('t4015'), {}, en.t4015],
  ["the screen's own words", new Error(), { failureNotice: () => 't30' }, en.t30],
  ['a lost session that is declined', LOST, { declinesLogout: true }, en.t2100],
])('%s is one notice, and the user stays', async (_, error, options, text) => {
  const { result, act } = await renderCommand(options)
  const fail = async () => expect(await result.current.run(() => Promise.reject(error))).toBe(false)
  await act(fail)
  await act(fail)
  await expect.element(noticeText).toHaveTextContent(text)
  expect(result.current).toMatchObject({ error, isRunning: false, user: { user: 'Ann' } })
})

test('a lost session ends the login, also on a screen that shows its failures itself', async () => {
  const { result, act } = await renderCommand({ failureNotice: false })
  await act(() => result.current.run(() => Promise.reject(LOST)))
  await expect.element(noticeTitle).toHaveTextContent(en.t2100)
  expect(result.current.user).toBeNull()
})

test.each([
  ['answer', () => {}],
  ['refusal', () => Promise.reject(LOST)],
])("a former login's %s reaches nobody", async (_, outcome) => {
  const told = vi.fn()
  const { result, act } = await renderCommand({ onSuccess: told, onFailure: told })
  await act(() => result.current.run(() => Promise.resolve().then(raiseLoginNumber).then(outcome)))
  expect(told).not.toHaveBeenCalled()
  expect(result.current).toMatchObject({ error: undefined, user: { user: 'Ann' } })
})

test.each([
  ['it is released', false, {}],
  ['it is overruled', true, { ignoresHold: true }],
])('an install holds the logout back until %s', async (_, staysHolding, options) => {
  const onLost = vi.fn()
  const { result, act, rerender } = await renderHook(
    (isHolding: boolean = true) => {
      useHoldLostSessionLogout(isHolding, onLost)
      return { logOut: useLostSessionLogout(), ...useAuth() }
    },
    { wrapper },
  )
  await act(() => result.current.logOut())
  expect([onLost.mock.calls.length, result.current.user?.user]).toEqual([1, 'Ann'])

  await rerender(staysHolding)
  await act(() => result.current.logOut(options))
  expect([onLost.mock.calls.length, result.current.user]).toEqual([1, null])
})

type Operation = () => Promise<void>

function renderCommand(options: UserCommandOptions<[Operation], void>) {
  return renderHook(
    () => ({ ...useUserCommand((operation: Operation) => operation(), options), ...useAuth() }),
    { wrapper },
  )
}

function wrapper({ children }: PropsWithChildren) {
  return (
    <StrictMode>
      <AuthProvider user={USER}>{children}</AuthProvider>
    </StrictMode>
  )
}
