import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { PrivateNetworkAccessWarning } from './PrivateNetworkAccessWarning'
import { TiledUnits } from './TiledUnits'

test('units and failed networks get a tile each, in a list that scrolls within its height', async () => {
  await render(
    <TiledUnits
      title="Choose units"
      units={[
        { unit_addr: '0', name: 'Main' },
        { addr: '2', name: 'Dead' },
        { unit_addr: '1', name: 'Annex' },
      ]}
      content={({ name }) => name}
      styles={{ list: { maxHeight: 100 }, listItem: { height: 40 } }}
    />,
  )
  const list = page.getByRole('list').element()
  expect([...list.children].map((tile) => tile.textContent)).toEqual(['Main', 'Dead', 'Annex'])
  await expect.element(page.getByTestId('systems-tiledUnits-2-tile')).toHaveTextContent('Dead')
  expect(list.clientHeight).toBe(100)
  expect(list.scrollHeight).toBeGreaterThan(3 * 40)
})

test('the private-network warning offers the desktop version only when it has a link to it', async () => {
  const download = page.getByRole('link', { name: 'Download desktop version' })
  const { rerender } = await render(<PrivateNetworkAccessWarning />)
  expect(download.query()).toBeNull()

  await rerender(<PrivateNetworkAccessWarning link="https://example.com/setup.exe" />)
  await expect.element(download).toHaveAttribute('href', 'https://example.com/setup.exe')
  await expect.element(download).toHaveAttribute('target', '_blank')
})
