/*
 * Checks that unmounting the provider clears the cached reads whose keys hold its `cachedDevices`
 * map, while a read without the map stays. The cache is created outside the screen, so it can be
 * inspected after the screen has gone.
 */
import { MemoryRouter } from 'react-router'
import { SWRConfig } from 'swr'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { ConfigurationProvider, useConfiguration } from './ConfigurationProvider'

function Reads() {
  const { cachedDevices } = useConfiguration()
  // The map stands directly in the first key and nested in the second, as both must be forgotten;
  // the third is there for comparison.
  const answers = [
    usePoll(['menu', cachedDevices], async () => 'menu'),
    usePoll(['all pages', ['list', cachedDevices]], async () => 'pages'),
    usePoll(['units'], async () => 'units'),
  ]
  return answers.map(({ data }) => data).join()
}

test('a visit leaves nothing in the cache that only it could ask for', async () => {
  const cache = new Map()
  const screen = (content: React.ReactNode) => (
    <SWRConfig value={{ provider: () => cache }}>
      <MemoryRouter>{content}</MemoryRouter>
    </SWRConfig>
  )
  const { rerender } = await render(
    screen(
      <ConfigurationProvider>
        <Reads />
      </ConfigurationProvider>,
    ),
  )
  await expect.element(page.getByText('menu,pages,units')).toBeVisible()
  await rerender(screen(null))
  expect([...cache.keys()]).toEqual([
    expect.stringMatching(/^read at @"units"/),
    expect.stringMatching(/^@"units"/),
  ])
})
