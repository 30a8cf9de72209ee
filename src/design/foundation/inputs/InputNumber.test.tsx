/*
 * These browser tests type into a number field with real key events and check two things: the text
 * left on show and the exact sequence of reports to `onChange`. Most run twice, once with the
 * value held by a parent and once by the field itself, since both must behave alike. The last ones
 * cover fallback to a committed value, read-only fields and the caret in grouped digits.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { InputNumber, type InputNumberProps } from './InputNumber'
import { NumberFields } from './Inputs.gallery'

const field = page.getByRole('spinbutton')

/**
 * `defaultValue` only seeds the parent's state. The field gets `value` even while that is
 * undefined, so it counts as controlled from the start.
 */
function Owned({ defaultValue, ...props }: InputNumberProps) {
  const [value, setValue] = useState(defaultValue)
  return (
    <InputNumber
      {...props}
      value={value}
      onChange={(next) => {
        setValue(next)
        props.onChange?.(next)
      }}
    />
  )
}

const OWNERS = [
  { owner: 'its owner', Field: Owned },
  { owner: 'itself', Field: InputNumber },
]

test.each(OWNERS)('held by $owner: reports while typing, clamps on leaving', async ({ Field }) => {
  const heard: unknown[] = []
  await render(
    <Field
      max={100}
      onChange={(value) => heard.push(value)}
      onBlur={({ target }) => heard.push(`left ${target.value}`)}
    />,
  )
  await field.click()
  await userEvent.keyboard('{Tab}')
  await field.click()
  await userEvent.keyboard('150{Tab}')
  await expect.element(field).toHaveValue('100')
  // Leaving the empty field reports no change. Typing reports 150 although it exceeds `max`;
  // leaving then reports 100 before the blur handler runs, and that handler already reads "100".
  expect(heard).toEqual(['left ', 1, 15, 150, 100, 'left 100'])
})

test.each(OWNERS)('held by $owner: arrow keys step within the bounds', async ({ Field }) => {
  const onChange = vi.fn()
  await render(<Field defaultValue={5} max={20} onChange={onChange} />)
  await field.click()
  await userEvent.keyboard(
    '{ArrowDown}{Control>}{ArrowUp}{/Control}{Shift>}{ArrowUp}{ArrowUp}{/Shift}{ArrowUp}',
  )
  await expect.element(field).toHaveValue('20')
  // 5 - 1 = 4, Ctrl adds 0.1, Shift adds 10 to give 14.1, and the second Shift step would reach
  // 24.1 but stops at 20. The last key changes nothing, so five steps make four reports.
  expect(onChange.mock.calls.flat()).toEqual([4, 4.1, 14.1, 20])
})

test.each(OWNERS)('held by $owner: a narrowed bound is reported', async ({ Field }) => {
  const onChange = vi.fn()
  const screen = await render(<Field defaultValue={80} max={100} onChange={onChange} />)
  // Nobody touches the field here: the new `max` alone must bring 80 down to 50, and be reported
  // exactly once.
  await screen.rerender(<Field defaultValue={80} max={50} onChange={onChange} />)
  await expect.element(field).toHaveValue('50')
  expect(onChange.mock.calls).toEqual([[50]])
})

test.each(OWNERS)('held by $owner: a comma typed key by key', async ({ Field }) => {
  const onChange = vi.fn()
  await render(<Field step={0.1} autoFocus onChange={onChange} />)
  // Neither 1 nor 1000 is accepted for "1,000", and with no earlier value the field ends up empty.
  // "-1,5" below does count as a decimal.
  await userEvent.keyboard('1,000{Tab}')
  await expect.element(field).toHaveValue('')
  expect(onChange).toHaveBeenLastCalledWith(undefined)

  await field.click()
  await userEvent.keyboard('-1,5{Tab}')
  await expect.element(field).toHaveValue('-1.5')
  expect(onChange).toHaveBeenLastCalledWith(-1.5)
})

test.each(OWNERS)('held by $owner: an exponent typed key by key', async ({ Field }) => {
  const onChange = vi.fn()
  await render(<Field onChange={onChange} />)
  await field.click()
  await userEvent.keyboard('3.4e38{Tab}')
  // JavaScript writes numbers from 1e21 upwards with a signed exponent, hence the added plus.
  await expect.element(field).toHaveValue('3.4e+38')
  expect(onChange).toHaveBeenLastCalledWith(3.4e38)
})

test.each(OWNERS)('held by $owner: a strict field keeps what is no number', async ({ Field }) => {
  const onChange = vi.fn()
  await render(<Field isStrict defaultValue={7} onChange={onChange} />)
  await field.fill('4x00123')
  // The arrow key must not step from the leading 4, and leaving must not replace the text.
  await userEvent.keyboard('{ArrowUp}{Tab}')
  await expect.element(field).toHaveValue('4x00123')
  await field.click()
  await userEvent.keyboard('{End}{Backspace}{Tab}')
  await expect.element(field).toHaveValue('4x0012')
  expect(onChange).toHaveBeenLastCalledWith('4x0012')
})

test('a text gives way to the last committed value', async () => {
  const onChange = vi.fn()
  await render(<InputNumber defaultValue={2} step={0.5} onChange={onChange} />)
  await field.fill('abc')
  await userEvent.keyboard('{Tab}')
  // The step of 0.5 gives the shown text one decimal, while the report stays the number 2.
  await expect.element(field).toHaveValue('2.0')
  expect(onChange.mock.calls.flat()).toEqual(['abc', 2])
})

test('a read-only field shows a value clamped, reports nothing and ignores keys', async () => {
  const heard = vi.fn()
  await render(
    <InputNumber
      value={150}
      max={100}
      readOnly
      autoFocus
      onChange={heard}
      onKeyDown={heard}
      onPressEnter={heard}
    />,
  )
  // `autoFocus` makes the keys reach the field, so the silence of all three handlers means
  // something.
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.element(field).toHaveValue('100')
  expect(heard).not.toHaveBeenCalled()
})

test('the caret stays with the typed digit while the text is regrouped', async () => {
  await render(<NumberFields />)
  const energy = page.getByLabelText('Energy')
  await energy.click()
  // The caret starts behind the 1 of "1,234,567". The 8 and the 9 must land next to each other
  // there, with the x deleted again and the exclamation mark not kept.
  await userEvent.keyboard('{Home}{ArrowRight}8x{Backspace}!9')
  await expect.element(energy).toHaveValue('189,234,567')
})
