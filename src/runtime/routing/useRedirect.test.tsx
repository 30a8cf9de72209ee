import { useEffect, useLayoutEffect, useState } from 'react'
import { Link, useLocation } from 'react-router'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DataHashRouter } from './DataHashRouter'
import { Redirect } from './useRedirect'

test('a click that waits until a redirect is drawn is not undone by it', async () => {
  function Screens() {
    const { pathname } = useLocation()
    return pathname === '/views' ? <Views /> : <p>{`At ${pathname}`}</p>
  }
  function Views() {
    const [isRead, setRead] = useState(false)
    useEffect(() => void setTimeout(() => setRead(true)), [])
    return isRead && <FirstView />
  }
  function FirstView() {
    useLayoutEffect(() => (page.getByText('To home').element() as HTMLElement).click(), [])
    return <Redirect to="/views/first" />
  }
  await render(
    <DataHashRouter>
      <Link to="/views">To the views</Link>
      <Link to="/home">To home</Link>
      <Screens />
    </DataHashRouter>,
  )

  await page.getByText('To the views').click()
  await expect.element(page.getByText('At /')).toHaveTextContent('At /home')
})
