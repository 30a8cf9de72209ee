import { StrictMode, useState } from 'react'
import { Link, Navigate, useLocation, useNavigate } from 'react-router'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { deferred } from '../../../testing/deferred'
import { DataHashRouter } from './DataHashRouter'
import { LeaveBlocker } from './LeaveBlocker'
import { askBeforeClosing, getLeaveMode, type LeaveMode, useLeaveGuard } from './useLeaveGuard'

type Modes = (LeaveMode | false)[]

const dialog = page.getByRole('dialog')
const press = (name: string) => page.getByText(name, { exact: true }).click()
const shownPath = () => page.getByTestId('path').element().textContent
const isReloadQuestioned = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }))

function Editor({ mode }: { mode: LeaveMode | false }) {
  const release = useLeaveGuard(mode)
  const navigate = useNavigate()
  function finish() {
    release()
    void navigate('/done')
  }
  return <input type="button" value="Finish" onClick={finish} />
}

function Screens({ modes }: { modes: Modes }) {
  const { pathname, search } = useLocation()
  const navigate = useNavigate()
  const [hasUser, setHasUser] = useState(true)
  function logOut() {
    setHasUser(false)
    void navigate('/login')
  }
  return (
    <>
      <output data-testid="path">{pathname + search}</output>
      {['/list', '/editor', '/editor?tab=2'].map((to) => (
        <Link key={to} to={to}>{`to ${to}`}</Link>
      ))}
      <input type="button" value="Log out" onClick={logOut} />
      {hasUser ? <LeaveBlocker /> : <Navigate to="/login" replace />}
      {hasUser &&
        pathname === '/editor' &&
        modes.map((mode) => <Editor key={String(mode)} mode={mode} />)}
    </>
  )
}

async function openEditor(...modes: Modes) {
  await render(
    <DataHashRouter>
      <Screens modes={modes} />
    </DataHashRouter>,
    { wrapper: StrictMode },
  )
  await press('to /list')
  await press('to /editor')
  await expect.poll(shownPath).toBe('/editor')
}

/** Until the browser has gone back and the router has taken that step back again. */
function goBackInVain() {
  return new Promise<void>((resolve) => {
    addEventListener('popstate', function onPop() {
      if (location.hash !== '#/editor') return
      removeEventListener('popstate', onPop)
      resolve()
    })
    history.back()
  })
}

test.each([
  { way: 'a link', leave: () => press('to /list') },
  { way: 'Back', leave: goBackInVain },
])('"ask" lets the user stay, and then leave by $way', async ({ leave }) => {
  await openEditor('ask')
  await leave()
  await expect.element(dialog).toHaveTextContent('You have unsaved changes')
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
  expect([shownPath(), location.hash, isReloadQuestioned()]).toEqual(['/editor', '#/editor', true])

  await leave()
  await press('Leave')
  await expect.poll(shownPath).toBe('/list')
  await expect.poll(isReloadQuestioned).toBe(false)
})

test('"hold" outranks "ask" and keeps the screen, which may still write its query', async () => {
  await openEditor('ask', 'hold', false)
  await goBackInVain()
  await press('to /list')
  await press('to /editor?tab=2')
  await expect.poll(shownPath).toBe('/editor?tab=2')
  expect([dialog.query(), isReloadQuestioned()]).toEqual([null, true])
})

test('work in the background opens every page, and keeps the window until it has ended', async () => {
  const work = deferred()
  const outcome = askBeforeClosing(work.promise)
  await openEditor(false)
  await press('to /list')
  await expect.poll(shownPath).toBe('/list')
  expect([getLeaveMode(), isReloadQuestioned()]).toEqual([undefined, true])
  work.resolve()
  await outcome
  expect(isReloadQuestioned()).toBe(false)
})

test.each([
  { mode: false, button: 'to /list', path: '/list' },
  { mode: 'hold', button: 'Finish', path: '/done' },
  { mode: 'hold', button: 'Log out', path: '/login' },
  { mode: 'ask', button: 'Log out', path: '/login' },
] as const)('under $mode, $button passes', async ({ mode, button, path }) => {
  await openEditor(mode)
  await press(button)
  await expect.poll(shownPath).toBe(path)
  await expect.poll(isReloadQuestioned).toBe(false)
  expect(dialog.query()).toBeNull()
})
