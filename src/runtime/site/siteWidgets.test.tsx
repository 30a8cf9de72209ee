import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import en from '../messages/en.json'
import { HttpsUnitLinkNotice } from './HttpsUnitLinkNotice'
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

const LOCAL_NETWORK = en.t5342
const CERTIFICATE = en.t3474

test.for([
  ['192.168.1.5:8443', 'local-network', 'denied', [LOCAL_NETWORK]],
  // The name in the first browsers that asked.
  ['10.0.0.5', 'local-network-access', 'denied', [LOCAL_NETWORK]],
  ['127.0.0.1:8443', 'local-network', 'denied', [LOCAL_NETWORK]],
  ['100.127.0.1', 'local-network', 'denied', [LOCAL_NETWORK]],
  ['100.128.0.1', 'local-network', 'denied', [CERTIFICATE]],
  ['203.0.113.5:443', 'local-network', 'denied', [CERTIFICATE]],
  ['store.test', 'local-network', 'denied', [LOCAL_NETWORK, CERTIFICATE]],
  ['192.168.1.5', 'local-network', 'prompt', [CERTIFICATE]],
  ['192.168.1.5', 'geolocation', 'denied', [CERTIFICATE]],
] as const)('a silent unit at %s, with %s %s', async ([unitIp, known, state, titles]) => {
  vi.spyOn(navigator.permissions, 'query').mockImplementation(async ({ name }) => {
    if (name !== known) throw new TypeError(`${name} is not a valid enum value`)
    return { state } as PermissionStatus
  })
  const { container } = await render(<HttpsUnitLinkNotice unitIp={unitIp} />)
  const shown = [LOCAL_NETWORK, CERTIFICATE].filter((title) =>
    container.textContent?.includes(title),
  )
  expect(shown).toEqual(titles)
})
