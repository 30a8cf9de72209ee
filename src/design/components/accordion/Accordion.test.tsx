/*
 * Drives accordions in a browser by click and key, and reads the outcome mainly from the headers'
 * expanded state. Most screens come from the gallery; the test of a later section builds its own,
 * as it has to add one between two renders.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Accordion } from './Accordion'
import { NeverAllClosed, SingleSection } from './Accordion.gallery'
import { AccordionSection } from './AccordionSection'

const header = (name: string) => page.getByRole('button', { name })
/**
 * Gives texts in page order, not in the order of opening. Title and far item run together, hence
 * 'Points3 chosen'.
 */
const openHeaders = () =>
  page
    .getByRole('button', { expanded: true })
    .elements()
    .map((open) => open.textContent)

test('one section at a time; kept content survives closing', async () => {
  await render(<SingleSection />)
  await header('Export').click()
  await expect.element(page.getByText('The last 24 hours')).not.toBeInTheDocument()
  await page.getByLabelText('File name').fill('dairy')
  await header('Export').click()
  expect(openHeaders()).toEqual([])
  await expect.element(page.getByLabelText('File name')).not.toBeVisible()
  await expect.element(page.getByLabelText('File name')).toHaveValue('dairy')
})

test('keys move among the headers, stop at the ends and toggle', async () => {
  await render(<SingleSection />)
  // Tab reaches Period and End goes to Export, where ArrowDown finds no further header. Below,
  // Home returns to Period, ArrowUp stays there, ArrowRight goes to Points, and the space opens
  // it, which closes Export.
  await userEvent.keyboard('{Tab}{End}{ArrowDown}{Enter}')
  expect(openHeaders()).toEqual(['Export'])
  await userEvent.keyboard('{Home}{ArrowUp}{ArrowRight} ')
  expect(openHeaders()).toEqual(['Points3 chosen'])
})

test('a later section gets its default and leaves the others; each change is told', async () => {
  const [onOpen, onClose, onSectionToggle] = [vi.fn(), vi.fn(), vi.fn()]
  const accordion = (hasSecond: boolean) => (
    <Accordion onSectionToggle={onSectionToggle}>
      <AccordionSection name="First" itemProps={7} onOpen={onOpen} onClose={onClose} />
      {hasSecond && <AccordionSection name="Second" defaultOpen />}
    </Accordion>
  )
  const screen = await render(accordion(false))
  await header('First').click()
  await screen.rerender(accordion(true))
  expect(openHeaders()).toEqual(['First', 'Second'])
  // The one `onClose` comes from the first display, when the section was closed. Second opens by
  // default and not by a toggle, so `onSectionToggle` hears of First alone.
  expect([onClose, onOpen, onSectionToggle].map(({ mock }) => mock.calls)).toEqual([
    [[7]],
    [[7]],
    [['First', true]],
  ])
})

test('the open names are given and told as a list, and the last may have to stay open', async () => {
  await render(<NeverAllClosed />)
  // This would leave no section open, so the toggle is dropped.
  await header('Shapes').click()
  expect(openHeaders()).toEqual(['Shapes'])
  await header('Background').click()
  await expect.element(page.getByRole('status')).toHaveTextContent('Open: Background, Shapes')
  await header('Shapes').click()
  expect(openHeaders()).toEqual(['Background'])
})
