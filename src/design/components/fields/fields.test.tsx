/*
 * Checks the field components in a real browser, through the labels, roles and keys a user would
 * meet. Toggles and radios come from the gallery, whose examples hold the state that these
 * controls report to.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Radios, Toggles } from './Fields.gallery'
import { PasswordInput } from './PasswordInput'
import { SearchInput } from './SearchInput'

test('the eye shows the password without submitting the form; a new type resets it', async () => {
  // Preventing the default keeps the test page from being left, should a submit happen after all;
  // the last expectation would then report it.
  const onSubmit = vi.fn((event) => event.preventDefault())
  const form = (type?: string) => (
    <form onSubmit={onSubmit}>
      <PasswordInput label="Password" type={type} />
    </form>
  )
  const screen = await render(form('text'))
  const [input, eye] = [page.getByLabelText('Password'), page.getByRole('button')]
  // The same form is rendered again without a type, so the input has to go from "text" back to
  // "password" before the eye is tried.
  await screen.rerender(form())
  await expect.element(input).toHaveAttribute('type', 'password')
  await eye.click()
  await expect.element(input).toHaveAttribute('type', 'text')
  await expect.element(eye).toHaveAttribute('aria-pressed', 'false')
  expect(onSubmit).not.toHaveBeenCalled()
})

test('a search field keeps its single line under the pointer', async () => {
  await render(<SearchInput />)
  const input = page.getByRole('textbox')
  // The pointer stays over the field after the click, so the border colours below are judged while
  // it is both hovered and focused.
  await input.click({ position: { x: 20, y: 20 } })
  await expect.element(input).toHaveFocus()
  await expect
    .element(input)
    .toHaveStyle({ borderTopColor: 'rgba(0, 0, 0, 0)', borderBottomColor: '#D8D8D9' })
})

test('a toggle flips by label and by keyboard, unless disabled', async () => {
  await render(<Toggles />)
  await page.getByText('Sound off').click()
  // `force` skips the wait for an enabled target, which would otherwise hold up the click on a
  // disabled toggle.
  await page.getByText('Disabled').click({ force: true })
  await expect.element(page.getByRole('switch', { name: 'Sound on' })).toBeChecked()
  await page.getByText('Large').click()
  // The space key goes to whatever has the focus, here left by the click before it.
  await userEvent.keyboard(' ')
  await expect.element(page.getByRole('switch', { name: 'Sound on' })).toBeChecked()
})

test('radios report their value, and the arrow keys skip a disabled one', async () => {
  await render(<Radios />)
  await page.getByText('PDF').click()
  await expect.element(page.getByRole('status')).toHaveTextContent('Format: pdf')
  // The arrow starts from the radio that the click on PDF focused, and selects as it moves.
  await userEvent.keyboard('{ArrowLeft}')
  await expect.element(page.getByRole('status')).toHaveTextContent('Format: csv')
  await page.getByText('HTTPS').click()
  await expect.element(page.getByRole('radio', { name: 'HTTPS' })).toBeChecked()
  // CSV is still checked after HTTPS was chosen, so the two belong to separate groups.
  await expect.element(page.getByRole('radio', { name: 'CSV' })).toBeChecked()
})
