/*
 * Checks the calendar in a real browser under a fixed date: picking by mouse and keyboard, who
 * holds the selection, paging with one or two months, the month list, and formatters. Results are
 * read from roles, labels and the cells' own dates, so the tests hold whatever the markup around
 * them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DatePicker } from './DatePicker'
import { OneDayWithinBounds, RangeOverTwoMonths, WithMonthSelector } from './DatePicker.gallery'

// The picker takes its first year and month from the clock, here 17 June 2026. Without fake timers
// this replaces the date alone, so polling goes on as usual.
beforeEach(() => vi.setSystemTime(new Date(2026, 5, 17)))
afterEach(() => vi.useRealTimers())

/**
 * A name matches as a part of the full label, so weekday and year can be left out.
 */
const day = (name: string) => page.getByRole('button', { name })
const previous = page.getByRole('button', { name: 'Previous Month' })
const next = page.getByRole('button', { name: 'Next Month' })
/**
 * Reads the page once at each call; where a redraw may still be due, it has to be polled.
 */
const selectedDays = () =>
  page
    .getByRole('gridcell', { selected: true })
    .elements()
    .map((cell) => cell.getAttribute('data-day'))

test('a day is picked by mouse or keyboard, within the bounds', async () => {
  await render(<OneDayWithinBounds />)
  await day('March 24th').click()
  // From the 24th, the up arrow goes back a week to the 17th and the right arrow on to the 18th,
  // which Enter picks.
  await userEvent.keyboard('{ArrowUp}{ArrowRight}{Enter}')
  await expect.poll(selectedDays).toEqual(['2024-03-18'])
  await expect.element(day('March 26th')).toBeDisabled()
  await previous.click()
  await expect.element(page.getByTestId('month-day')).toHaveTextContent('February 2024')
  await expect.element(previous).toBeDisabled()
})

test("the selection shown is the owner's, whatever is clicked", async () => {
  // No listener is passed, so a click has no way to change `selected`.
  const march = (date: number) => (
    <DatePicker selected={new Date(2024, 2, date)} defaultMonth={new Date(2024, 2)} />
  )
  const { rerender } = await render(march(5))
  await day('March 9th').click()
  expect(selectedDays()).toEqual(['2024-03-05'])
  await rerender(march(6))
  expect(selectedDays()).toEqual(['2024-03-06'])
})

test('two months share one pair of arrows, which keep the focus while paging', async () => {
  await render(<RangeOverTwoMonths />)
  const [first, second] = [
    page.getByTestId('navbar-range').first(),
    page.getByTestId('navbar-range').last(),
  ]
  await expect.element(first.getByRole('button')).toHaveAccessibleName(/Previous/)
  await expect.element(second.getByRole('button')).toHaveAccessibleName(/Next/)
  // The day's button is transparent, so the colour is read from the cell around it.
  const background = (name: string) =>
    getComputedStyle(day(name).element().parentElement as Element).backgroundColor
  // In order: the day before the range, its first day in the full colour, and a day inside it at
  // half strength.
  expect(['March 18th', 'March 19th', 'March 20th'].map(background)).toEqual([
    'rgb(255, 255, 255)',
    'rgb(48, 48, 48)',
    'rgba(48, 48, 48, 0.5)',
  ])
  await next.click()
  // The click moves from March to April, and Enter moves on to May only if the arrow has kept the
  // focus.
  await userEvent.keyboard('{Enter}')
  await expect.element(first).toHaveTextContent('May 2024')
  await expect.element(second).toHaveTextContent('June 2024')
})

test('the month selector works in the current year until an arrow is used', async () => {
  await render(<WithMonthSelector />)
  const caption = page.getByTestId('month-months')
  // The calendar shows January 2024, yet the list opens at the clock's year.
  await caption.click()
  await expect.element(caption).toHaveTextContent(/^2026$/)
  await caption.click()
  // With the list closed the arrow steps by a month, to December 2023, and the list takes its year
  // from there.
  await previous.click()
  await caption.click()
  await expect.element(caption).toHaveTextContent(/^2023$/)
  // With the list open the same arrow steps by a year, from 2023 to 2022.
  await previous.click()
  await page.getByRole('button', { name: 'Mar' }).click()
  await expect.element(caption).toHaveTextContent('March 2022')
  await expect.element(page.getByTestId('month-picker-months')).not.toBeInTheDocument()
  // Past the next arrow to January and February, not into the covered days.
  await userEvent.keyboard('{Enter}{Tab}{Tab}{Tab}{Enter}')
  await expect.element(caption).toHaveTextContent('February 2022')
})

test('one formatter of the owner leaves the other built in', async () => {
  // The clock stands in June, month 5, hence M5.
  await render(<DatePicker formatters={{ formatCaption: (month) => `M${month.getMonth()}` }} />)
  await expect.element(page.getByText('M5')).toBeVisible()
  await expect.element(page.getByText('We', { exact: true })).toBeVisible()
})
