import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { PagesInPanes, Panel, Popover } from './Page.gallery'

const element = (testId: string) => page.getByTestId(testId).element()

test('a page scrolls inside its parent, beside a pane that keeps its width', async () => {
  await page.viewport(240, 600)
  await render(<PagesInPanes />)
  expect(element('pane').clientWidth).toBe(140)
  expect(element('page').clientHeight).toBe(180)
  expect(element('page').scrollHeight).toBeGreaterThan(180)
  expect(getComputedStyle(element('page')).paddingTop).toBe('50px')
  expect(getComputedStyle(element('column')).paddingTop).toBe('0px')
})

test.each([
  { window: 1280, box: { top: 49, left: 0, width: 420 } },
  { window: 400, box: { top: 0, left: 0, width: 400, height: 800 } },
])('the drop-down panel in a window of $window px', async ({ window, box }) => {
  await page.viewport(window, 800)
  await render(<Panel />)
  await page.getByText('Period').click()
  await expect.poll(() => element('panel').getBoundingClientRect()).toMatchObject(box)
})

test('a popover list is hidden, not removed', async () => {
  await render(<Popover />)
  await page.getByText('As CSV').click()
  await expect.element(page.getByText('As CSV')).not.toBeVisible()
})
