/*
 * Opens a busy dialog from a screen that leaves at once, then tries to end it by keys, by a click
 * beside it and by logging out. The dialog lives in the provider and is drawn by the outlet, so it
 * does not depend on its opener. A spy counts how often its work begins.
 */
import { useEffect, useState } from 'react'
import { MemoryRouter } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { logoutUser } from '@/unit/session/logout'
import { AuthProvider, useAuth } from '../session/AuthProvider'
import { BusyDialog, useBusyDialog } from './BusyDialog'
import { ModalOutlet, type ModalProps, ModalProvider } from './ModalProvider'

const USER = { user: 'Ann', password: 'p', authtype: '255' }
const dialog = page.getByRole('dialog', { name: 'Installing' })

afterEach(() => sessionStorage.clear())

test('stays through Escape, the overlay and the end of its opener, until its work lets it go', async () => {
  await start()
  await userEvent.keyboard('{Escape}')
  // Hits the corner of the element around the dialog, not the dialog itself.
  await userEvent.click(dialog.element().parentElement as Element, { position: { x: 2, y: 2 } })
  // Two buttons, "Finish" and "Log out", mean that the dialog is still there and offers no close
  // button.
  expect(dialog.getByRole('button').elements()).toHaveLength(2)

  // Finishing hands `onDismiss` to the frame, so the same Escape that was ignored before now
  // closes it.
  await dialog.getByText('Finish').click()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
})

test('ends with the login, and its work is not begun again on the login page', async () => {
  const begin = await start()
  await dialog.getByText('Log out').click()
  await expect.element(dialog).not.toBeInTheDocument()
  // A second call would mean that the dialog was mounted again by the new outlet.
  expect(begin).toHaveBeenCalledOnce()
})

async function start() {
  const begin = vi.fn()
  await render(
    <AuthProvider user={USER}>
      <ModalProvider>
        <Pages begin={begin} />
      </ModalProvider>
    </AuthProvider>,
    { wrapper: MemoryRouter },
  )
  await page.getByText('Install').click()
  await expect.element(dialog).toBeVisible()
  return begin
}

/** As in the program, the login page has an outlet of its own. */
function Pages({ begin }: { begin: () => void }) {
  // The outlet's key changes when the user goes, which mounts a new outlet just as a change to the
  // login page would.
  const [hasLeft, setLeft] = useState(false)
  return (
    <>
      <ModalOutlet key={useAuth().user?.user} />
      {!hasLeft && <Opener begin={begin} leave={() => setLeft(true)} />}
    </>
  )
}

function Opener({ begin, leave }: { begin: () => void; leave: () => void }) {
  const [open] = useBusyDialog(Install)
  function install() {
    // Both updates come from one click, so the opener is gone as soon as the dialog shows.
    open({ begin })
    leave()
  }
  return <input type="button" value="Install" onClick={install} />
}

function Install({ begin, onClose }: ModalProps & { begin: () => void }) {
  const { dispatch } = useAuth()
  const [isDone, setDone] = useState(false)
  // Runs once per mount, since the spy stays the same; `void` keeps its result from being taken
  // for a cleanup.
  useEffect(() => void begin(), [begin])
  return (
    <BusyDialog
      title="Installing"
      onDismiss={isDone ? onClose : undefined}
      actionButtons={[
        { children: 'Finish', onClick: () => setDone(true) },
        { children: 'Log out', onClick: () => logoutUser(dispatch) },
      ]}
    />
  )
}
