/*
 * Covers dialogs that belong to a screen, from the hook through the provider to the outlet. Small
 * screens open and update a dialog whose button text shows its properties and the context it was
 * drawn in, so one list of texts proves order, content and place. The last test delays a dialog's
 * code to see what the page does meanwhile.
 */
import { createContext, type ReactNode, use } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { deferred } from '../../../testing/deferred'
import { lazyComponent } from '../routing/lazyComponent'
import { ModalOutlet, type ModalProps, ModalProvider, useIsAnyModalOpen } from './ModalProvider'
import { useModal } from './useModal'

/**
 * A dialog reads "inside" only if it is drawn at the outlet, below this context, and not at the
 * provider.
 */
const InnerStore = createContext('outside')

function Dialog({ onClose, name = '', note = '' }: ModalProps & { name?: string; note?: string }) {
  return (
    <dialog open style={{ position: 'static' }}>
      <button type="button" onClick={onClose}>{`${name}${note} ${use(InnerStore)}`}</button>
    </dialog>
  )
}

function Screen({ id, name = id }: { id: string; name?: string }) {
  // The skipped second item is the closing function; here the dialog's own button closes it.
  const [open, , update] = useModal(Dialog, { name })
  return (
    <>
      <input type="button" value={`open ${id}`} onClick={open} />
      <input type="button" value={`update ${id}`} onClick={() => update({ note: 'updated' })} />
    </>
  )
}

/** Only for the type check. */
export function useDialogWithoutItsName() {
  // @ts-expect-error: a required property must not be left out
  return useModal((props: ModalProps & { name: string }) => <Dialog {...props} />)
}

/**
 * Stands beside the outlet and reads only the provider's flag.
 */
function Status() {
  return <output>{useIsAnyModalOpen() ? 'paused' : 'polling'}</output>
}

function app(...screens: ReactNode[]) {
  return (
    <ModalProvider>
      <Status />
      <InnerStore value="inside">
        <ModalOutlet />
        {screens}
      </InnerStore>
    </ModalProvider>
  )
}

const click = (name: string) => page.getByRole('button', { name }).click()
const dialogs = () =>
  expect.poll(() =>
    page
      .getByRole('dialog')
      .elements()
      .map((e) => e.textContent),
  )

test('dialogs are drawn once each, in the order of their screens, and end with them', async () => {
  const [a, b] = [<Screen key="a" id="a" />, <Screen key="b" id="b" />]
  const { rerender } = await render(app(a, b))
  // Screen a was mounted first and has the lower key, so its dialog comes first although b was
  // opened before it. Opening a again changes nothing, as it is open already.
  for (const name of ['open b', 'open a', 'open a']) await click(name)
  await dialogs().toEqual(['a inside', 'b inside'])

  await click('a inside')
  await dialogs().toEqual(['b inside'])
  await expect.element(page.getByRole('status')).toHaveTextContent('paused')

  // Screen b leaves with its dialog still open; the cleanup of its effect takes the dialog away.
  await rerender(app(a))
  await dialogs().toEqual([])
  await expect.element(page.getByRole('status')).toHaveTextContent('polling')
})

test('a dialog opens with the latest properties, and keeps them until they are replaced', async () => {
  const named = (name: string) => app(<Screen key="a" id="a" name={name} />)
  const { rerender } = await render(named('first'))
  await rerender(named('second'))
  await click('open a')
  // The dialog is open by now, so the new name does not reach it and "second" stays.
  await rerender(named('third'))
  await dialogs().toEqual(['second inside'])

  await click('update a')
  // The update carries a note and no name. All properties are replaced, so the name falls back to
  // empty and "second" is gone.
  await dialogs().toEqual(['updated inside'])
})

test('a dialog whose code is on its way shows a spinner over a page that still works', async () => {
  const code = deferred()
  // The load hangs until the test resolves the promise, which holds the dialog in its waiting
  // state.
  const LateDialog = lazyComponent(async () => {
    await code.promise
    return Dialog
  })
  const spinner = page.getByTestId('spinner-wrapper')
  function LateScreen() {
    return <input type="button" value="open late" onClick={useModal(LateDialog)[0]} />
  }
  await render(app(<Screen key="a" id="a" />, <LateScreen key="late" />))
  await click('open late')
  await expect.element(spinner).toBeVisible()
  // This click only works if the spinner does not block the page.
  await click('open a')
  await dialogs().toEqual(['a inside'])

  code.resolve()
  // The late dialog was given no name, so its text starts with the space. Its screen was mounted
  // second, so it stays behind a.
  await dialogs().toEqual(['a inside', ' inside'])
  expect(spinner.query()).toBeNull()
})
