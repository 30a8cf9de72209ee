/*
 * Checks in a real browser when the colour field reports and what its swatch shows.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ColorPickerField } from './ColorPickerField'

/**
 * The label's text and the swatch are siblings, so the swatch is found from the text.
 */
const swatch = () => page.getByText('Font').element().nextElementSibling

test('a choice is shown and reported once, not again when the focus leaves', async () => {
  const onChange = vi.fn()
  await render(<ColorPickerField name="font" label="Font" onChange={onChange} />)
  await page.getByLabelText('Font').fill('#ff0000')
  await userEvent.tab()
  expect(onChange.mock.calls).toEqual([['#ff0000']])
  expect(swatch()).toHaveStyle({ backgroundColor: 'rgb(255, 0, 0)' })
})

test('the field follows its owner, and leaving it reports even an unchanged colour', async () => {
  const onChange = vi.fn()
  const field = (color: string) => (
    <ColorPickerField name="font" label="Font" defaultValue={color} onChange={onChange} />
  )
  const { rerender } = await render(field('#ff0000'))
  await rerender(field('#0000ff'))
  expect(swatch()).toHaveStyle({ backgroundColor: 'rgb(0, 0, 255)' })
  // The first Tab enters the field and the second leaves it; with no choice made in between, the
  // blur does the reporting.
  await userEvent.keyboard('{Tab}{Tab}')
  expect(onChange.mock.calls).toEqual([['#0000ff']])
})
