/*
 * Drives the question by real keystrokes, since its answers depend on focus, key repetition and
 * which dialog is on top. The first group opens it with a key that is still held and then answers
 * it; the second opens another dialog above it and checks that only the upper one reacts.
 */
import { type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Modal } from '@/design/foundation/modal/Modal'
import { QuestionDialog } from './QuestionDialog'

const dialog = page.getByRole('dialog', { name: 'Delete it?' })

interface RowProps {
  confirmsOnEnter: boolean
  answer: (text: string) => void
}

/** Any key opens the question, which then hears the key's repetitions. */
function Row({ confirmsOnEnter, answer }: RowProps) {
  const [isOpen, setOpen] = useState(false)
  // Records the answer and closes the question, which does not close itself.
  const answerWith = (text: string) => () => {
    answer(text)
    setOpen(false)
  }
  return (
    <>
      <input aria-label="Row" onKeyDown={() => setOpen(true)} />
      <QuestionDialog
        {...{ isOpen, confirmsOnEnter }}
        title="Delete it?"
        onConfirm={answerWith('yes')}
        onClose={answerWith('no')}
      />
    </>
  )
}

// Two tabs reach "Cancel" and three reach "OK". In the third row Enter therefore answers no
// although `confirmsOnEnter` is set: a focused button keeps its own Enter.
test.each([
  { keys: '{Enter}', confirmsOnEnter: true, expected: 'yes' },
  { keys: '{Enter}', confirmsOnEnter: false, expected: undefined },
  // The close button is the first.
  { keys: '{Tab}{Tab}{Enter}', confirmsOnEnter: true, expected: 'no' },
  { keys: '{Tab}{Tab}{Tab}{Enter}', confirmsOnEnter: false, expected: 'yes' },
  { keys: '{Escape}', confirmsOnEnter: true, expected: 'no' },
])('$keys answers $expected (confirmsOnEnter: $confirmsOnEnter)', async (row) => {
  // Four keydowns and a release: the first opens the question, and the other three are repetitions
  // that must neither confirm nor close it.
  for (const held of ['{Enter>4/}', '{Escape>4/}']) {
    const answer = vi.fn()
    const { unmount } = await render(<Row {...row} answer={answer} />)
    await page.getByLabelText('Row').click()
    await userEvent.keyboard(held)
    await expect.element(dialog).toBeVisible()
    expect(answer).not.toHaveBeenCalled()

    await userEvent.keyboard(row.keys)
    // Compares the whole list of calls, so a keystroke that answered twice would fail too.
    expect(answer.mock.calls).toEqual(row.expected ? [[row.expected]] : [])
    await unmount()
  }
})

test.each([
  [
    'question',
    '{Enter}',
    (hear) => <QuestionDialog isOpen confirmsOnEnter title="Go on?" onConfirm={hear} />,
  ],
  [
    'form',
    '{Tab}{Enter}',
    (hear) => (
      <Modal isOpen>
        <form action={hear}>
          <input aria-label="Name" />
        </form>
      </Modal>
    ),
  ],
] satisfies [string, string, (hear: () => void) => ReactNode][])(
  'a %s that opens over the question has the keys',
  async (_, keys, renderUpper) => {
    const [answer, hear] = [vi.fn(), vi.fn()]
    await render(<QuestionDialog isOpen confirmsOnEnter title="Delete it?" onConfirm={answer} />)
    // The lower question began to listen on the window first and so hears each key first; it has
    // to let the key pass because it is not on top.
    await render(renderUpper(hear))
    await userEvent.keyboard(keys)
    // Waits for the upper dialog's reaction, so that the check after it does not run too early.
    await expect.poll(() => hear.mock.calls.length).toBe(1)
    expect(answer).not.toHaveBeenCalled()
  },
)
