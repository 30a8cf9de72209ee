/*
 * Drives the text fields and the check box in a real browser and judges them by computed styles,
 * focus and accessible roles. A label's font size tells its state: 14px at rest, 12px when it
 * floats. The tests render either the gallery or one component, act through the page or the
 * keyboard, and then wait with `expect.element`, which retries until the style has settled.
 * `forcePseudoClass` goes through the browser's debugging protocol for a state that no user action
 * in a test can bring about.
 */
import { createRef } from 'react'
import { expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { defaultTheme } from '../theme/theme'
import { Checkbox } from './Checkbox'
import { TextFields } from './Inputs.gallery'
import { TextInput } from './TextInput'

const { palette } = defaultTheme

test('the label floats while the field has the focus or a text', async () => {
  await render(<TextFields />)
  const label = page.getByText('Site name')
  await expect.element(label).toHaveStyle({ fontSize: '14px' })
  await page.getByLabelText('Site name').click()
  await expect.element(label).toHaveStyle({ fontSize: '12px' })
  // Tab takes the focus away after the letter, and the next line makes sure of it, so the last
  // check sees the label held up by the text alone.
  await userEvent.keyboard('a{Tab}')
  await expect.element(page.getByLabelText('Case name')).toHaveFocus()
  await expect.element(label).toHaveStyle({ fontSize: '12px' })
})

test('the label floats over a saved login that the browser still hides from the page', async () => {
  await render(<TextInput label="User" id="saved" />)
  const label = page.getByText('User')
  await expect.element(label).toHaveStyle({ fontSize: '14px' })
  // Forcing the state changes no value, so the label has to react to the pseudo-class itself.
  await forcePseudoClass('#saved', 'autofill')
  await expect.element(label).toHaveStyle({ fontSize: '12px' })
})

test('sizes, addons and the error look', async () => {
  await render(<TextFields />)
  await expect.element(page.getByLabelText('Case name')).toHaveStyle({ height: '42px' })
  // `size` is also a native attribute of inputs, where it means a width in characters, so the prop
  // must not reach the element.
  await expect.element(page.getByLabelText('Case name')).not.toHaveAttribute('size')
  await expect
    .element(page.getByLabelText('User'))
    .toHaveStyle({ height: '50px', paddingLeft: '40px' })

  const address = page.getByLabelText('Address')
  // The hover comes first to show that the error colour holds against the pointer.
  await address.hover()
  await expect
    .element(address)
    .toHaveStyle({ borderColor: palette.error.main, color: palette.error.main })
  await expect.element(page.getByRole('alert')).toHaveTextContent('An address has no blanks.')
  await address.fill('store12')
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
  await expect.element(address).toHaveStyle({ borderColor: palette.grey[100] })
})

test('a cut label is the hover title', async () => {
  await render(
    <div style={{ width: 120 }}>
      <TextInput label="Name of the refrigerated case" />
    </div>,
  )
  // The pointer goes to the input, not to the label, and the box of 120px is what makes the label
  // too long.
  await page.getByRole('textbox').hover()
  await expect.element(page.getByTitle('Name of the refrigerated case')).toBeVisible()
})

test('a text that a form writes into the registered input floats the label', async () => {
  const input = createRef<HTMLInputElement>()
  const screen = await render(<TextInput label="Name" elRef={input} />)
  // Written to the element directly, so no input event tells the component; the rerender is its
  // occasion to notice the text.
  if (input.current) input.current.value = 'Dairy'
  await screen.rerender(<TextInput label="Name" elRef={input} />)
  await expect.element(page.getByText('Name')).toHaveStyle({ fontSize: '12px' })
})

test('a check box follows a click at once, but waits for an owner who holds it checked', async () => {
  const onChange = vi.fn()
  const box = page.getByRole('checkbox')
  const screen = await render(<Checkbox name="logged" checked={false} onChange={onChange} />)
  await box.click()
  // The mock never passes a new value back, so this tick is the box's own while `checked` is still
  // false.
  await expect.element(box).toBeChecked()

  await screen.rerender(<Checkbox name="logged" checked onChange={onChange} />)
  // The space key relies on the focus that the click left on the box.
  await userEvent.keyboard(' ')
  await expect.element(box).toBeChecked()
  // Both wishes reach the owner, even the second one, which the box did not follow.
  expect(onChange.mock.calls.map(([change]) => change.target)).toMatchObject([
    { name: 'logged', checked: true },
    { name: 'logged', checked: false },
  ])

  await screen.rerender(<Checkbox checked={false} indeterminate disabled onChange={onChange} />)
  // Without `force` the click would wait for the disabled box to become enabled, until it timed
  // out.
  await box.click({ force: true })
  await expect.element(box).toBePartiallyChecked()
  expect(onChange).toHaveBeenCalledTimes(2)
})

/**
 * The order matters: the CSS domain needs the DOM domain enabled before it.
 */
async function forcePseudoClass(selector: string, name: string) {
  const client = cdp()
  await client.send('DOM.enable')
  await client.send('CSS.enable')
  await client.send('DOM.getDocument')
  // The search gives only an id and a count; the nodes have to be fetched with a second call.
  const { searchId, resultCount } = await client.send('DOM.performSearch', { query: selector })
  const { nodeIds } = await client.send('DOM.getSearchResults', {
    searchId,
    fromIndex: 0,
    toIndex: resultCount,
  })
  for (const nodeId of nodeIds)
    await client.send('CSS.forcePseudoState', { nodeId, forcedPseudoClasses: [name] })
}
