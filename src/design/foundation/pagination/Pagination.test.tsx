import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Pagination } from './Pagination'

const button = (name: string) => page.getByRole('button', { name, exact: true })
const currentPage = () => document.querySelector('[aria-current=page]')?.textContent

test('mouse and keyboard step, jump and stop at the end', async () => {
  const onChange = vi.fn()
  await render(<Pagination total={200} defaultCurrent={14} onChange={onChange} />)
  await button('Later pages').click()
  await button('19').click()
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(button('Next page')).toBeDisabled()
  await button('Earlier pages').click()
  await button('Previous page').click()
  expect(onChange.mock.calls.map(([page]) => page)).toEqual([19, 20, 15, 14])
})

test.each([
  { props: { current: 1 }, calls: [[2, 10]] },
  { props: { current: undefined }, calls: [[2, 10]] },
  { props: { disabled: true }, calls: [] },
])('with $props a click does not turn the page', async ({ props, calls }) => {
  const onChange = vi.fn()
  await render(<Pagination total={11} onChange={onChange} {...props} />)
  await button('2').click()
  expect(onChange.mock.calls).toEqual(calls)
  expect(currentPage()).toBe('1')
})

test('a larger page size cuts the page for good; a single page needs no pager', async () => {
  const { rerender, container } = await render(<Pagination total={100} defaultCurrent={8} />)
  await rerender(<Pagination total={100} pageSize={25} />)
  await rerender(<Pagination total={100} pageSize={10} />)
  expect(currentPage()).toBe('4')
  await rerender(<Pagination total={10} />)
  expect(container).toBeEmptyDOMElement()
})
