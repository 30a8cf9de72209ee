import { type PropsWithChildren, StrictMode } from 'react'
import { expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { AuthProvider } from '@/runtime/session/AuthProvider'
import { deferred } from '../../../../testing/deferred'
import { useInstall } from './installHooks'
import { failureKeyOf } from './installTexts'

vi.mock('@/unit/site/absentUnits', () => ({ requireAnswer: async () => {} }))

function wrapper({ children }: PropsWithChildren) {
  return (
    <StrictMode>
      <AuthProvider>{children}</AuthProvider>
    </StrictMode>
  )
}

test('runs once in strict mode, and goes on when its trigger falls back', async () => {
  const end = deferred<undefined>()
  const install = vi.fn(() => end.promise)
  const { result, rerender, act } = await renderHook(
    (trigger = true) => useInstall('unit', trigger, () => install()),
    { wrapper, initialProps: true },
  )
  await rerender(true)
  await rerender(false)
  await act(async () => end.resolve(undefined))

  expect(install).toHaveBeenCalledOnce()
  expect(result.current.phase).toBe('completed')
})

test('a unit without an address fails, and nothing is sent', async () => {
  const install = vi.fn()
  const { result } = await renderHook(() => useInstall(undefined, true, install), { wrapper })

  expect([result.current.phase, failureKeyOf(result.current)]).toEqual(['failed', 't4510'])
  expect(install).not.toHaveBeenCalled()
})
