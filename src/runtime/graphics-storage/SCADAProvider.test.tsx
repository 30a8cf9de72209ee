import { expect, onTestFinished, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { AuthProvider } from '../session/AuthProvider'
import { SCADAProvider, useSCADA } from './SCADAProvider'

test('a connection error that lasts a minute gives way to advice', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const { result, act } = await renderHook(useSCADA, {
    wrapper: ({ children }) => (
      <AuthProvider user={{ user: 'Ann', password: 'p', authtype: '255' }}>
        <SCADAProvider>{children}</SCADAProvider>
      </AuthProvider>
    ),
  })
  const shownError = () => result.current.scadaStorage.storageConnectionError?.message

  const payload = { isLoading: false, storageConnectionError: new Error('Refused') }
  await act(() => result.current.scadaDispatch({ type: 'SET_SCADA_STORAGE', payload }))
  await act(() => vi.advanceTimersByTime(59_999))
  expect(shownError()).toBe('Refused')
  await act(() => vi.advanceTimersByTime(1))
  expect(shownError()).toBe('t3803')
})
