import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Modal } from '../modal/Modal'
import { SelectInput } from './SelectInput'
import { InsideDialog, States } from './SelectInput.gallery'

const option = (name: string) => page.getByRole('option', { name })

// Firefox knows this property since 119 only.
Reflect.deleteProperty(Element.prototype, 'ariaExpanded')

test('choosing with the mouse, filtering and clearing with the keyboard', async () => {
  await render(<States />)
  const select = page.getByTestId('level')
  await select.click()
  await option('Severe').click({ force: true })
  await option('Critical, with a call-out').click()
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument()
  await expect.element(select.getByText('Critical, with a call-out', { exact: true })).toBeVisible()

  await expect.element(page.getByRole('combobox', { name: 'Alarm level' })).toHaveFocus()
  await userEvent.keyboard('nor{Enter}')
  await expect.element(select.getByText('Normal', { exact: true })).toBeVisible()
  await userEvent.keyboard('{Backspace}{Tab}')
  await expect.element(select.getByText('Normal', { exact: true })).not.toBeInTheDocument()
  await expect
    .element(page.getByText('Alarm level', { exact: true }))
    .toHaveStyle({ fontSize: '14px' })
})

test('a search looks at the labels, not at the values behind them', async () => {
  const options = ['Door', 'Door 1'].map((label, value) => ({ label, value: value + 1 }))
  await render(<SelectInput label="Alarm" searchable options={options} />)
  await page.getByRole('combobox').click()
  await userEvent.keyboard('door 1')
  await expect.element(option('Door 1')).toBeVisible()
  expect(page.getByRole('option').elements()).toHaveLength(1)
})

test('Back closes the menu, which would go on covering the page', async () => {
  const options = [{ label: 'Main', value: 1 }]
  await render(<SelectInput testId="unit" label="Unit" options={options} />)
  await page.getByTestId('unit').click()
  await expect.element(option('Main')).toBeVisible()
  dispatchEvent(new PopStateEvent('popstate'))
  await expect.element(option('Main')).not.toBeInTheDocument()
})

test('a multiple choice grows with its values', async () => {
  await page.viewport(300, 800)
  await render(<States />)
  const select = page.getByTestId('several')
  for (const name of ['Normal', 'Critical']) {
    select.getByRole('combobox').element().focus()
    await userEvent.keyboard('{ArrowDown}')
    await option(name).click()
  }
  expect(select.element().clientHeight).toBeGreaterThan(70)
})

test('a select without a frame shows the focus inside its box, and is no wider than its column', async () => {
  await render(
    <div data-testid="column" style={{ overflow: 'auto', width: 300 }}>
      <SelectInput label="Unit" options={[]} styles={{ input: { borderColor: 'transparent' } }} />
    </div>,
  )
  const column = page.getByTestId('column').element()
  expect(column.scrollWidth).toBe(column.clientWidth)
  await userEvent.keyboard('{Tab}')
  const outlines = [...column.querySelectorAll('*')].map((part) => getComputedStyle(part))
  expect(outlines.filter(({ outlineStyle }) => outlineStyle === 'solid')).toMatchObject([
    { outlineOffset: '-2px' },
  ])
})

test.each([{}, { disabled: true }, { readOnly: true }])(
  'with %o, a cut label is the hover title',
  async (state) => {
    await page.viewport(800, 600)
    await render(
      <div style={{ width: 120 }}>
        <SelectInput testId="cut" label="Level of the alarms to show" options={[]} {...state} />
      </div>,
    )
    await userEvent.hover(page.getByTestId('cut'), { force: true })
    await expect.element(page.getByTitle('Level of the alarms to show')).toBeVisible()
  },
)

test.each(['disabled', 'readOnly'])('a %s select cannot be opened', async (testId) => {
  await render(<States />)
  await page.getByTestId(testId).click()
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument()
})

test('in a dialog the menu is not cut off, and Escape closes the menu before the dialog', async () => {
  await render(<InsideDialog />)
  await page.getByText('Edit alarm').click()
  await page.getByTestId('inDialog').click()
  const last = option('Critical').element()
  const { x, y } = last.getBoundingClientRect()
  expect(last.contains(document.elementFromPoint(x + 5, y + 5))).toBe(true)

  await userEvent.keyboard('{Escape}')
  await page.getByTestId('inDialog').click()
  await option('Normal').click()
  await expect.element(page.getByRole('dialog').getByText('Normal', { exact: true })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('in a dialog in Safari, Tab passes a select that takes no focus', async () => {
  // There the dialog's kit moves the focus itself, from one control that it holds for reachable to the next.
  const browser = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Safari/605.1')
  onTestFinished(() => browser.mockRestore())
  await render(
    <Modal isOpen>
      <input aria-label="Name" />
      <SelectInput label="Model" disabled options={[]} />
      <button type="button">Next</button>
    </Modal>,
  )
  await page.getByRole('textbox', { name: 'Name' }).click()
  await userEvent.keyboard('{Tab}')
  await expect.element(page.getByRole('button', { name: 'Next' })).toHaveFocus()
})

test('with useAutoScroll an opening menu is brought into view', async () => {
  const options = ['a', 'b', 'c'].map((value) => ({ value, label: value }))
  await render(
    <div data-testid="pane" style={{ height: 160, overflow: 'auto' }}>
      <SelectInput
        testId="select"
        options={options}
        useAutoScroll
        menuShouldScrollIntoView={false}
        styles={{ root: { mt: 100 } }}
      />
    </div>,
  )
  await page.getByTestId('select').click()
  await expect.poll(() => page.getByTestId('pane').element().scrollTop).toBeGreaterThan(100)
})

test('a cut value is shown whole on hover, and only then', async () => {
  const value = { value: '1', label: 'Critical, with a call-out' }
  const select = (width: number) => (
    <div style={{ width }}>
      <SelectInput testId="level" name="level" label="Level" options={[value]} value={value} />
    </div>
  )
  const { rerender } = await render(select(120))
  await page.getByTestId('level').hover()
  await expect.element(page.getByTitle(value.label, { exact: true })).toBeVisible()

  await page.getByTestId('level').unhover()
  await rerender(select(280))
  await page.getByTestId('level').hover()
  await expect.element(page.getByTitle(value.label)).not.toBeInTheDocument()
})
