/*
 * Checks the dialog in a real browser, alone and through the gallery's demonstrations: who is
 * asked to close, which dialog is on top, where the focus goes, how quick double presses are
 * treated, and how the box is sized. `isOpen` belongs to the owner, so a test that draws `Modal`
 * directly has to rerender it to close it. Boxes are read at once, whereas `expect.element` waits
 * until its condition holds.
 */
import { StrictMode, useState } from 'react'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { type Locator, page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { countPressesAsSafari, tap } from '../../../../testing/tap'
import { Modal } from './Modal'
import { Confirmation, FullPage, OneOverAnother } from './Modal.gallery'
import { ModalHeader } from './ModalHeader'

/**
 * Exact, because `Start` would otherwise also match `Start defrost`, which stays in the page
 * behind the dialog.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * Without a name it matches any dialog, so it suits only tests with a single one in the page.
 */
const dialog = (name?: string) => page.getByRole('dialog', { name })
const boxOf = (locator: Locator) => locator.element().getBoundingClientRect()
/**
 * Takes the first overlay in the page and clicks near its corner, where a centred box does not
 * reach.
 */
const clickOverlay = () =>
  userEvent.click(document.querySelector('.modal-frame__overlay') as Element, {
    position: { x: 5, y: 5 },
  })

test("every way to close asks the owner, not the header's own callback", async () => {
  const warn = vi.spyOn(console, 'warn')
  const [onClose, onHeaderClose, onAfterOpen] = [vi.fn(), vi.fn(), vi.fn()]
  // `Modal` clones its header with its own `onClose`, so this callback is replaced.
  const header = <ModalHeader title="Title" onClose={onHeaderClose} />
  // Nobody reacts to `onClose`, so the dialog stays open and all three ways can be tried in turn.
  // Strict mode runs effects twice, which would bring a double registration to light as a warning
  // or a second `onAfterOpen`.
  await render(<Modal isOpen {...{ header, onClose, onAfterOpen }} />, { wrapper: StrictMode })
  await userEvent.keyboard('{Escape}')
  await button('Close').click()
  await clickOverlay()
  expect(onClose).toHaveBeenCalledTimes(3)
  expect(onHeaderClose).not.toHaveBeenCalled()
  expect(onAfterOpen).toHaveBeenCalledOnce()
  expect(warn).not.toHaveBeenCalled()
  await expect.element(dialog('Title')).toHaveStyle({ opacity: '1' })
})

test("an owner's further properties do not reach the dialog", async () => {
  // The `role` matters as well: if it got through, the dialog would no longer be found by its own
  // role.
  const record = { id: 'case-1', role: 'supervisor', data: { name: 'Dairy' } }
  await render(<Modal isOpen {...record} />)
  await expect.element(dialog()).not.toHaveAttribute('id')
})

// Both buttons cover the whole window, one in the page and one in a dialog. Whatever the first
// press uncovers therefore lies exactly under the second.
describe('on one spot', () => {
  const pressed: string[] = []
  // Emptied in place, because the component writes to this one array.
  beforeEach(() => void pressed.splice(0))
  function OnOneSpot() {
    const [isOpen, setOpen] = useState(false)
    const spot = (name: string) => (
      <button
        type="button"
        style={{ position: 'fixed', inset: 0, width: '100%' }}
        onClick={() => {
          // Noted on each press that gets through, so a swallowed press leaves no trace in the
          // list.
          pressed.push(name)
          setOpen(!isOpen)
        }}
      >
        {name}
      </button>
    )
    return isOpen ? <Modal isOpen>{spot('Done')}</Modal> : spot('Open')
  }

  test('the second half of a double click presses nothing that the first has uncovered', async () => {
    await render(<OnOneSpot />)
    await button('Open').dblClick({ delay: 50 })
    await button('Done').dblClick({ delay: 50 })
    await button('Open').click()
    // Five clicks, three presses: the second half of each double click lands on the button that
    // has just appeared and is dropped. The single click at the end must count again.
    expect(pressed).toEqual(['Open', 'Done', 'Open'])
  })

  test('nor does that of a double tap on an iPad, but a quick tap elsewhere does', async () => {
    countPressesAsSafari()
    await render(<OnOneSpot />)
    // The second tap is a few pixels off, as a finger would be, and still belongs to the first.
    await tap([100, 100], [110, 95])
    expect(pressed).toEqual(['Open'])
    // Just as soon, but 200 px away, so it is a press of its own.
    await tap([300, 100])
    expect(pressed).toEqual(['Open', 'Done'])
    // A press from the keyboard must get through, too.
    await userEvent.keyboard('{Tab}{Enter}')
    expect(pressed).toEqual(['Open', 'Done', 'Open'])
  })
})

test('the dialog opened last lies on top, and Escape closes only that one', async () => {
  await render(<OneOverAnother />)
  await button('Show log').click()
  // The log ignores clicks on its overlay; had it closed, Clear would be gone for the next step.
  await clickOverlay()
  await button('Clear').click()
  // Can be clicked only if the question lies above the log. Opening it a second time below checks
  // that it comes out on top again.
  await button('Keep it').click()

  await button('Clear').click()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog('Clear the log?')).not.toBeInTheDocument()
  // The focus returns to the control that had it before the question opened.
  await expect.element(button('Clear')).toHaveFocus()

  // Also after the focused control has gone away.
  await button('Clear').click()
  // Waits for the dialog to take the focus, as a blur before that would do nothing.
  await expect.element(dialog('Clear the log?')).toHaveFocus()
  // The focus falls to the page, where the kit does not hear Escape. The frame's own listener on
  // the document takes over, and only the topmost dialog may answer it, so the log stays.
  dialog('Clear the log?').element().blur()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog('Clear the log?')).not.toBeInTheDocument()
  await expect.element(dialog('Event log')).toBeVisible()

  await userEvent.keyboard('{Escape}')
  await expect.element(dialog()).not.toBeInTheDocument()
})

test('it stays drawn while it fades out, takes no more clicks, and can be opened again', async () => {
  // A minute of fading keeps the dialog in its closing state for the whole test.
  const { rerender } = await render(<Modal isOpen animationTiming={60_000} />)
  await rerender(<Modal isOpen={false} animationTiming={60_000} />)
  await expect.element(dialog()).toHaveClass('ReactModal__Content--before-close')
  // The middle of the window, where the box is. The fading overlay must let the pointer through to
  // the page.
  expect(document.elementFromPoint(640, 400)?.closest('.modal-frame')).toBeNull()
  // Opening again counts as a new opening and draws a fresh dialog instead of reviving the fading
  // one. The default timing of 0 then applies, so the last closing takes effect at once.
  await rerender(<Modal isOpen />)
  await expect.element(dialog()).toHaveStyle({ opacity: '1' })
  await rerender(<Modal isOpen={false} />)
  await expect.element(dialog()).not.toBeInTheDocument()
})

test('in a small window long content scrolls and the buttons stay in view', async () => {
  await page.viewport(300, 400)
  await render(<OneOverAnother />)
  await button('Show log').click()
  // The box is limited to the window's height, and of its parts only the content gives way.
  expect(boxOf(dialog())).toMatchObject({ width: 300, height: 400 })
  expect(boxOf(button('Clear')).bottom).toBeLessThan(400)
})

test('action buttons share the row equally, 8 px apart', async () => {
  await render(<Confirmation />)
  await button('Start defrost').click()
  const [cancel, start] = [boxOf(button('Cancel')), boxOf(button('Start'))]
  expect(start.width).toBeCloseTo(cancel.width, 0)
  expect(start.left - cancel.right).toBeCloseTo(8, 0)
})

test('a full-page dialog fills the window', async () => {
  await render(<FullPage />)
  await button('Open wizard').click()
  // Relies on a window of 1280 by 800, which this test does not set itself.
  expect(boxOf(dialog())).toMatchObject({ width: 1280, height: 800 })
})

// The theme's first breakpoint separates the two: 499 px is a phone, where the box overrides the
// 300 px from `style`; at 500 px that width holds.
test.each([
  [499, 499],
  [500, 300],
])('with fillsPhone, it is in a window of %i px %i px wide', async (window, width) => {
  // Set before drawing: the width is read at once on the first drawing, but later changes only
  // after a pause, and the box below is not polled.
  await page.viewport(window, 600)
  await render(<Modal isOpen fillsPhone style={{ content: { width: 300 } }} />)
  expect(boxOf(dialog()).width).toBe(width)
})

test.each([
  [true, '8px 40px'],
  [false, '8px'],
])('a header with showCloseButton %s has the padding %s', async (showCloseButton, padding) => {
  await render(
    <ModalHeader testId="header" title="Unused" showCloseButton={showCloseButton}>
      Own
    </ModalHeader>,
  )
  const header = page.getByTestId('header').element()
  expect(getComputedStyle(header).padding).toBe(padding)
  // Children take the place of the title, and the close button adds no text of its own.
  expect(header.textContent).toBe('Own')
})
