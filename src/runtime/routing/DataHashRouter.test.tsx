import { useEffect, useState } from 'react'
import { Link, Navigate, useLocation } from 'react-router'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { deferred } from '../../../testing/deferred'
import { DataHashRouter } from './DataHashRouter'

test('a click that comes while a screen is drawn is not undone by the redirect in it', async () => {
  const [clicked, redirected] = [deferred<void>(), deferred<void>()]

  function Screens() {
    const { pathname } = useLocation()
    return pathname.startsWith('/devices') ? <Devices /> : <p>Home page</p>
  }
  function Devices() {
    useState(clickHomeSoon)
    useEffect(() => redirected.resolve(), [])
    return (
      <>
        {PARTS.map((part) => (
          <SlowPart key={part} />
        ))}
        <Navigate to="/devices/first" replace />
      </>
    )
  }
  function clickHomeSoon() {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      ;(page.getByText('To home').element() as HTMLElement).click()
      clicked.resolve()
    }
    port2.postMessage(null)
  }
  await render(
    <DataHashRouter>
      <Link to="/devices">To devices</Link>
      <Link to="/">To home</Link>
      <Screens />
    </DataHashRouter>,
  )

  await page.getByText('To devices').click()
  await Promise.all([clicked.promise, redirected.promise])
  await expect.element(page.getByText('Home page')).toBeVisible()
  expect(location.hash).toBe('#/')
})

const PARTS = Array.from({ length: 10 }, (_, index) => index)

/** Each is long enough for React to make a pause after it, where it may. */
function SlowPart() {
  const end = performance.now() + 10
  while (performance.now() < end);
  return null
}
