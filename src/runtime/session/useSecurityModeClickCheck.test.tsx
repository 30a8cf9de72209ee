import { afterEach, expect, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { SecurityMode, setUnitMetadata } from '@/unit/wire/metadata'
import { AuthProvider } from './AuthProvider'
import { useSecurityModeClickCheck } from './useSecurityModeClickCheck'

vi.mock('./useXmlUrl', () => ({ useXmlUrl: () => ({ url: 'http://unit.test/xml.cgi' }) }))
afterEach(() => vi.restoreAllMocks())

test.each([
  [SecurityMode.MIGRATION, 2],
  [SecurityMode.COMPATIBLE, 0],
  [undefined, 0],
])('in the mode %s, two bursts of clicks send %i reads', async (security, reads) => {
  setUnitMetadata('http://unit.test', { mode: { security } })
  const send = vi.spyOn(window, 'fetch').mockRejectedValue(new Error('away'))
  const { unmount } = await renderHook(useSecurityModeClickCheck, {
    wrapper: ({ children }) => (
      <AuthProvider user={{ user: 'Ann', password: 'p', authtype: '255' }}>{children}</AuthProvider>
    ),
  })
  const clock = vi.spyOn(performance, 'now')
  function clickAt(time: number) {
    clock.mockReturnValue(time)
    document.body.click()
  }

  for (const time of [0, 10, 999, 1000, 1500]) clickAt(time)
  await unmount()
  clickAt(5000)

  await new Promise((resolve) => setTimeout(resolve))
  expect(send).toHaveBeenCalledTimes(reads)
})
