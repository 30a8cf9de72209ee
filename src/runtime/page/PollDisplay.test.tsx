/*
 * Draws `PollDisplay` in a real browser around a small list with an input, and compares the whole
 * text on screen for each mix of data, error and unread units. `List` builds the poll record by
 * hand, so no request is made.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import en from '../messages/en.json'
import { PollDisplay } from './PollDisplay'

const UNREAD = en.t4121.replace('{{units}}', 'Annex')
const refresh = vi.fn(async () => {})

// The text of the whole container is compared, so a row also proves what is absent: `[]` with an
// error must not read "Nothing", and a spinner adds no text.
test.each<[State, string]>([
  [{}, ''],
  [{ error: true }, `${en.t17}${en.t66}Retry`],
  [{ data: [] }, 'Nothing'],
  [{ data: [], error: true }, `${en.t17}${en.t66}Retry`],
  [{ data: [], unreadUnits: ['Annex'] }, `${en.t17}${UNREAD}Retry`],
  [{ data: ['row'] }, 'row'],
  [{ data: ['row'], error: true }, `${en.t4100}row`],
  [
    { data: ['row'], error: true, unreadUnits: ['Annex'] },
    `${en.t4100} Annex could not be read.row`,
  ],
  [{ data: ['row'], unreadUnits: ['Annex'] }, `${UNREAD}row`],
])('%j reads %j', async (state, text) => {
  const { container } = await render(<List {...state} />)
  expect(container.textContent).toBe(text)
})

test('the retry reads again', async () => {
  await render(<List error />)
  await page.getByRole('button', { name: 'Retry' }).click()
  expect(refresh).toHaveBeenCalledOnce()
})

// The warning is put in before the content in the same frame. Were the content mounted anew by
// that, the uncontrolled input would lose the text and focus that are checked here.
test('an open editor keeps its text and focus when a warning comes and goes', async () => {
  const { rerender } = await render(<List data={['row']} />)
  const editor = page.getByRole('textbox')
  await editor.fill('12')
  await rerender(<List data={['row']} error />)
  await rerender(<List data={['row']} />)
  await expect.element(editor).toHaveValue('12')
  await expect.element(editor).toHaveFocus()
})

interface State {
  data?: string[]
  error?: boolean
  unreadUnits?: string[]
}

function List({ data, error, unreadUnits }: State) {
  const poll = { data, error, refresh, isRefreshing: false }
  return (
    <PollDisplay poll={poll} unreadUnits={unreadUnits} emptyText="Nothing">
      {(rows) => (
        <label>
          {rows}
          <input />
        </label>
      )}
    </PollDisplay>
  )
}
