/*
 * Runs a redirect and a navigation against each other in a browser: the old menu asks to lead on
 * while the page that the user chose is still waiting for its data.
 */
import { use, useState } from 'react'
import { Link, useLocation } from 'react-router'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DataHashRouter } from '@/runtime/routing/DataHashRouter'
import { deferred } from '../../../testing/deferred'
import { useRedirect } from './useMenuLocation'

test('a menu that still stands leads nobody back who has chosen another page', async () => {
  const { promise, resolve } = deferred<string>()

  function Menu() {
    const [isRead, setRead] = useState(false)
    const { pathname } = useLocation()
    useRedirect(isRead && pathname === '/' ? '/first-list' : undefined, null)
    return <input type="button" value={pathname} onClick={() => setRead(true)} />
  }
  // `use` suspends the other page until the promise resolves, which holds the navigation open.
  function Screens() {
    const { pathname } = useLocation()
    return pathname === '/other' ? use(promise) : <Menu />
  }
  await render(
    <DataHashRouter>
      <Link to="/other">Other</Link>
      <Screens />
    </DataHashRouter>,
  )

  // The order matters: the button sets `isRead` after the link was clicked but before `resolve`,
  // while the menu still sees '/' and therefore wants '/first-list'.
  await page.getByText('Other').click()
  await page.getByRole('button').click()
  resolve('Other page')
  await expect.element(page.getByText('Other page')).toBeVisible()
  expect(location.hash).toBe('#/other')
})
