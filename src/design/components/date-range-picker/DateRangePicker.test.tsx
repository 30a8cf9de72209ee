/*
 * Drives the picker in a browser with clicks and keys, and reads the outcome from the box's text,
 * from the focus and from whether the panel or the dialog is in the page. The clock is set before
 * each test, since the presets and the limit on future days both read the current time. The phone
 * cases narrow the viewport and put it back when they finish.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Modal } from '../../foundation/modal/Modal'
import { DateRangePicker } from './DateRangePicker'
import { RangeWithPresets, SingleDay } from './DateRangePicker.gallery'

// Noon of 20 May 2024, as months count from zero. It makes "Last 7 days" start on 13 May and 21
// May the first day in the future.
beforeEach(() => vi.setSystemTime(new Date(2024, 4, 20, 12)))
afterEach(() => vi.useRealTimers())

/**
 * Locators are looked up anew at each use, so they can be shared although the panel is mounted
 * again at each opening.
 */
const box = page.getByRole('combobox')
const panel = page.getByTestId('filterContainer')
const button = (name: string) => page.getByRole('button', { name })

test('a preset fills the box and closes the panel; a click outside closes it too', async () => {
  await render(<RangeWithPresets />)
  await box.click()
  await expect.element(button('Today')).toHaveAttribute('aria-pressed', 'true')
  await button('Last 7 days').click()
  await expect.element(box).toHaveValue('2024-05-13 - 2024-05-20')
  await expect.element(panel).not.toBeInTheDocument()
  // The box got the focus back when the panel closed, so this click opens it by the mouse-down
  // handler and not by focus.
  await box.click()
  await expect.element(button('May 21st')).toBeDisabled()
  await userEvent.click(document.documentElement, { position: { x: 1000, y: 5 } })
  await expect.element(panel).not.toBeInTheDocument()
})

test('a range is picked from its end, in the months paged to; "Date" turns to today and picks one day', async () => {
  await render(<RangeWithPresets />)
  await box.click()
  // Has no reach, so it empties both dates and leaves the calendar at its month.
  await button('From - to').click()
  await expect.element(box).toHaveValue('')
  await button('Previous Month').click()
  // March is now the second of the two months, and a lone day there becomes the end; the missing
  // start leaves two spaces before it.
  await button('March 20th').click()
  await expect.element(box).toHaveValue('  2024-03-20')
  await button('February 14th').click()
  await expect.element(box).toHaveValue('2024-02-14 - 2024-03-20')
  await button('Date').click()
  await expect.element(page.getByTestId('month-range')).toHaveTextContent('May 2024')
  await button('May 15th').click()
  await expect.element(box).toHaveValue('2024-05-15')
  await expect.element(panel).not.toBeInTheDocument()
})

test('in a dialog the panel is whole, the keyboard picks a day, and Escape closes only the panel', async () => {
  const onClose = vi.fn()
  await render(
    <Modal isOpen onClose={onClose}>
      <SingleDay />
    </Modal>,
  )
  await expect.element(page.getByRole('dialog')).toHaveFocus()
  await userEvent.keyboard('{Tab}')
  await expect.element(panel).toBeInViewport({ ratio: 0.99 })
  await expect.element(page.getByRole('list')).not.toBeInTheDocument()
  // Three tabs lead from the box into the days. The arrow moves one day on, and Enter picks it,
  // which closes the panel because a single day is complete.
  await userEvent.keyboard('{Tab}{Tab}{Tab}{ArrowRight}{Enter}')
  await expect.element(box).toHaveValue('03/08/24')
  await expect.element(panel).not.toBeInTheDocument()
  // Reaches the box because closing gave the focus back to it.
  await userEvent.keyboard('{Enter}')
  await expect.element(panel).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(panel).not.toBeInTheDocument()
  expect(onClose).not.toHaveBeenCalled()
})

test.each([false, true])(
  "the owner's disabled days add to the future (allowed: %s)",
  async (allowed) => {
    // `before` leaves out the 10th itself, so 9 May is the last day that the owner shuts off.
    const modifiers = { disabled: { before: new Date(2024, 4, 10) } }
    await render(
      <DateRangePicker
        disableRange
        allowFutureDates={allowed}
        modifiers={modifiers}
        onChange={() => {}}
      />,
    )
    await box.click()
    await expect.element(button('May 9th')).toBeDisabled()
    await expect.element(button('May 10th')).toBeEnabled()
    expect(button('May 21st').element().matches(':enabled')).toBe(allowed)
  },
)

test.for([1280, 400])('at %d px the open box points into a named dialog', async (width) => {
  await page.viewport(width, 800)
  // Runs even when an assertion fails, so the next test starts with the wide window.
  onTestFinished(() => page.viewport(1280, 800))
  await render(<DateRangePicker label="Day" onChange={() => {}} />)
  await box.click()
  // A function, since the id is set only while the box is open and the element has to be sought
  // again at each poll.
  const controlled = () =>
    document.getElementById(box.element().getAttribute('aria-controls') ?? '')
  await expect.poll(controlled).not.toBeNull()
  await expect.element(page.getByRole('dialog', { name: 'Day' })).toContainElement(controlled())
})

test('on a phone a dialog opens, which presets and clicks outside leave open', async () => {
  await page.viewport(400, 800)
  onTestFinished(() => page.viewport(1280, 800))
  await render(<RangeWithPresets />)
  await box.click()
  await expect
    .element(page.getByTestId('filters-ul-range'))
    .toHaveTextContent('TodayLast 7 daysLast monthFrom - to')
  // The index counts the entries shown: without the quarter and the year, 3 is "From - to".
  await page.getByTestId('filters-li-range-3').click()
  await userEvent.click(document.documentElement, { position: { x: 5, y: 5 }, force: true })
  // With one month shown, the first click gives 12 March as both start and end, and the second
  // moves the end to the 15th.
  await button('March 12th').click()
  await button('March 15th').click()
  await button('Close').click()
  await expect.element(box).toHaveValue('2024-03-12 - 2024-03-15')
  await expect.element(box).toHaveFocus()
  await expect.element(page.getByTestId('modal-range')).not.toBeInTheDocument()
})
