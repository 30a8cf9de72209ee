/*
 * Works the time picker in a browser by mouse and keyboard, mostly through the gallery examples.
 * The locators are shared by the tests because they are looked up anew at each use, and not when
 * they are created. What reached the owner is read from the output element of the example or from
 * a mock.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Modal } from '../../foundation/modal/Modal'
import { TimePicker } from './TimePicker'
import { SignedOffset, StepperWithLimits, TwelveHours, TwentyFourHours } from './TimePicker.gallery'

/**
 * The frame and the input inside it carry the same testId; the frame comes first in the document.
 */
const frame = page.getByTestId('timePicker').first()
const box = frame.getByRole('textbox')
const chevron = page.getByTestId('openTimePickerButton-timePicker')
const panel = page.getByTestId('timePicker-content')
/**
 * An output element has the role status, so this finds the value printed by the gallery.
 */
const reported = page.getByRole('status')
const field = (name: string) => page.getByTestId(`${name}-timePickerPanel-timePicker`)
const step = (name: string, way: string) =>
  field(`timeField-${name}`).getByRole('button', { name: way })

test('typed text is reported raw and marked until it is a complete time', async () => {
  const [onChange, onValidStateChange, onBlur] = [vi.fn(), vi.fn(), vi.fn()]
  await render(<TimePicker useMeridiem {...{ onChange, onValidStateChange, onBlur }} />)
  await box.click()
  await expect.element(page.getByText('hh:mm (a|p)m')).toBeVisible()
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
  // The box already has the focus from the click, so the keys go into it.
  await userEvent.keyboard('01:30 p')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Invalid time format')
  await userEvent.keyboard('m{Enter}')
  await expect.element(box).toHaveValue('01:30 PM')
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
  // 1:30 pm becomes 13:30:00 once the last letter completes it; until then the text goes out as
  // typed.
  expect(onChange.mock.calls.slice(-2)).toEqual([['01:30 p'], ['13:30:00']])
  // One call for each change of state, not one for each key.
  expect(onValidStateChange.mock.calls).toEqual([[false], [true]])
  // Enter takes the focus from the box, which is where this single blur comes from.
  expect(onBlur).toHaveBeenCalledOnce()
})

test("the box follows the owner's value, and a cleared box is invalid", async () => {
  const { rerender } = await render(<TimePicker value="9:3" />)
  await expect.element(box).toBeInvalid()
  await rerender(<TimePicker value="09:30:00" />)
  await expect.element(box).toHaveValue('09:30')
  await expect.element(box).toBeValid()
  // Another component at the root makes React mount afresh, so this picker starts from 23:59 and
  // not from the value above.
  await rerender(<TwentyFourHours />)
  await box.clear()
  await expect.element(box).toHaveValue('')
  await expect.element(box).toBeInvalid()
})

test('the steppers wrap, and only Apply reports', async () => {
  await render(<TwentyFourHours />)
  await chevron.click()
  // This takes the hours to 22, and Cancel must drop it: had it been kept, the later Increase
  // would give 23 and not 00.
  await step('hours', 'Decrease').click()
  await field('cancel').click()
  await expect.element(reported).toHaveTextContent('23:59:00')
  await chevron.click()
  await step('hours', 'Increase').click()
  // The minutes go from 59 to 00 without a carry; with one, the hours would end at 01.
  await step('minutes', 'Increase').click()
  await field('apply').click()
  await expect.element(reported).toHaveTextContent('00:00:00')
  await expect.element(panel).not.toBeInTheDocument()
})

test('the panel is worked by the keyboard, and refuses what is no hour or minute', async () => {
  await render(<TwelveHours />)
  // The first Tab reaches the text box, the second the chevron, and Enter opens the panel. The
  // value 00:15:00 reads 12 on this clock.
  await userEvent.keyboard('{Tab}{Tab}{Enter}')
  await expect.element(field('hours')).toHaveValue('12')
  // Focus selects the 12, so 1 replaces it; 13 is no hour here, and the 3 is refused.
  await userEvent.keyboard('{Tab}13')
  await expect.element(field('hours')).toHaveValue('1')
  // The minutes are emptied, x is refused, and ArrowUp from empty gives 01. ArrowDown on the last
  // field turns AM into PM, and Enter applies 1:01 PM.
  await userEvent.keyboard('{Tab}{Backspace}x{ArrowUp}{Tab}{ArrowDown}{Enter}')
  await expect.element(reported).toHaveTextContent('13:01:00')
  await expect.element(chevron).toHaveFocus()
  await expect.element(panel).not.toBeInTheDocument()
})

test('a click into the text closes the panel for typing', async () => {
  await render(<TwentyFourHours />)
  await chevron.click()
  await box.click()
  await expect.element(panel).not.toBeInTheDocument()
  await expect.element(box).toHaveFocus()
})

test('an offset with a plus sign opens from anywhere on its box and changes its sign', async () => {
  await render(<SignedOffset />)
  await expect.element(box).toHaveValue('+ 01:30')
  await frame.click()
  await field('relativeMode').click()
  // A second click on the box must leave the panel open with the new sign in it. Closing and
  // opening again would start from the plus sign.
  await frame.click()
  await field('apply').click()
  await expect.element(reported).toHaveTextContent('-01:30:00')
  await expect.element(box).toHaveValue('- 01:30')
  await chevron.click()
  await expect.element(panel).toBeVisible()
  await chevron.click()
  await expect.element(panel).not.toBeInTheDocument()
})

// The hours of an offset are a plain count: 12 must not turn into 0, nor 0 into 12. One step down
// from 12 gives 11 with the sign unchanged.
test.each([
  ['-12:30:00', '{Enter}', '-12:30:00'],
  ['-12:30:00', '{ArrowDown}{Enter}', '-11:30:00'],
  ['-00:30:00', '{Enter}', '-00:30:00'],
])('on the 12-hour clock the offset %s and the keys %s give %s', async (value, keys, result) => {
  const onChange = vi.fn()
  await render(<TimePicker mode="relative" useMeridiem openByDefault {...{ value, onChange }} />)
  // The keys need the focus in the panel; opening it by default does not count on that here.
  await field('hours').click()
  await userEvent.keyboard(keys)
  // Comparing the whole list of calls also shows that opening and stepping report nothing.
  expect(onChange.mock.calls).toEqual([[result]])
})

test.each([undefined, document.body])(
  'a small dialog neither cuts off nor covers the panel (portal: %s)',
  async (portalContainer) => {
    await render(
      <Modal isOpen>
        <TimePicker dropdownProps={{ portalContainer }} />
      </Modal>,
    )
    await chevron.click()
    await expect.element(panel).toBeInViewport({ ratio: 0.99 })
    await field('apply').click()
    // Applying an untouched, empty picker gives midnight.
    await expect.element(box).toHaveValue('00:00')
  },
)

test('Cancel tells the owner', async () => {
  const onBeforeCancel = vi.fn()
  await render(<TimePicker defaultValue="06:00:00" openByDefault onBeforeCancel={onBeforeCancel} />)
  await field('cancel').click()
  expect(onBeforeCancel).toHaveBeenCalledOnce()
  await expect.element(box).toHaveValue('06:00')
})

test.each(['disabled', 'isReadOnly'])('a picker that is %s does not open', async (flag) => {
  // In relative mode the whole box would open the panel, so the flag alone has to prevent it.
  await render(<TimePicker value="06:00:00" mode="relative" {...{ [flag]: true }} />)
  const { width } = frame.element().getBoundingClientRect()
  // One click lands on the text, the other near the right end, where the chevron sits. Without
  // force the click would wait for the element to become enabled.
  for (const x of [80, width - 20]) await frame.click({ position: { x, y: 25 }, force: true })
  await expect.element(panel).not.toBeInTheDocument()
})

test('a disabled step button says why', async () => {
  await render(<StepperWithLimits />)
  await page.getByRole('button', { name: 'Increase' }).hover({ force: true })
  await expect.element(page.getByRole('tooltip')).toHaveTextContent('At most 3')
})
