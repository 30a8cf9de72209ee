import { use } from 'react'
import { MemoryRouter } from 'react-router'
import { SWRConfig } from 'swr'
import { afterEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { ModalContext, ModalProvider } from '../modals/ModalProvider'
import { AuthProvider } from '../session/AuthProvider'
import { usePollingSuspended } from './usePollingSuspended'

afterEach(() => vi.restoreAllMocks())

test.each([
  ['/system/database', false],
  ['/alarms', true],
])('on %s, with a dialog open, a suspension reads as %s', async (path, expected) => {
  vi.spyOn(window, 'fetch').mockImplementation(
    async () => new Response('<resp error="0"><enabled>1</enabled></resp>'),
  )
  const { result, act } = await renderHook(
    () => ({
      isSuspended: usePollingSuspended('http://unit.test/xml.cgi', true, true),
      ...use(ModalContext),
    }),
    {
      wrapper: ({ children }) => (
        <SWRConfig value={{ provider: () => new Map() }}>
          <AuthProvider user={{ user: 'Ann', password: 'p', authtype: '255' }}>
            <MemoryRouter initialEntries={[path]}>
              <ModalProvider>{children}</ModalProvider>
            </MemoryRouter>
          </AuthProvider>
        </SWRConfig>
      ),
    },
  )
  await expect.poll(() => result.current.isSuspended).toBe(true)

  const dialog = { key: '0', Modal: () => null, props: {}, onClose() {} }
  await act(() => result.current.showModalComponent(dialog))
  expect(result.current.isSuspended).toBe(expected)
  await act(() => result.current.hideModalComponent('0'))
  expect(result.current.isSuspended).toBe(true)
})
