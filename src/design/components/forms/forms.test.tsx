/*
 * Checks the form components in a real browser, mostly through the gallery's examples. The picker
 * is tested by small components that draw nothing but its input, as a hook needs a component
 * around it. Where several inputs follow the same rule, a table of cases feeds one test.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DisplayDataItem } from './DisplayDataItem'
import { FormErrorMessage } from './FormErrors'
import { DataItems, FileField, TextField } from './Forms.gallery'
import { useFilePicker } from './useFilePicker'

test('a text field shows its error without growing, and is disabled while its form is sent', async () => {
  // The promise never resolves, so the form stays in its submitting state for the last
  // expectation.
  const { container } = await render(<TextField send={() => new Promise(() => {})} />)
  const input = page.getByTestId('commonName')
  // Measured before any error exists, to be compared once the error line is drawn.
  const height = container.offsetHeight
  await page.getByText('Generate').click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Enter a name')
  await expect.element(input).toHaveStyle({ borderTopColor: 'rgb(226, 0, 15)' })
  expect(container.offsetHeight).toBe(height)

  await input.fill('store.example.com')
  // After a failed submit the form validates again on each change, so filling the input is enough
  // to clear the error.
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
  await page.getByText('Generate').click()
  await expect.element(input).toBeDisabled()
})

test('a file is required, shown once chosen, and can be chosen again after a reset', async () => {
  await render(<FileField />)
  const required = page.getByText('Minimum one file is required')
  // 1536 bytes are 1.5 times 1024, hence the "1.5 KB" expected below. Each call makes a new file
  // of the same name.
  const choose = () =>
    page.getByTestId('inputFile').upload(new File(['x'.repeat(1536)], 'store.pem'))
  await page.getByText('Upload').click()
  await expect.element(required).toBeVisible()
  // The failed submit moves the focus to the field's ref, which is the button and not the hidden
  // input.
  await expect.element(page.getByTestId('form-fileInput-button')).toHaveFocus()

  await choose()
  await expect.element(page.getByText('Size: 1.5 KB')).toBeVisible()
  await expect.element(required).not.toBeInTheDocument()

  await page.getByText('Reset').click()
  await expect.element(page.getByText('No file selected')).toBeVisible()
  // Back without another submit, because the field validates itself when it is emptied after a
  // pick.
  await expect.element(required).toBeVisible()
  // An emptied input is what lets the browser report the same file a second time.
  await expect.element(page.getByTestId('inputFile')).toHaveValue('')

  await choose()
  await page.getByText('Upload').click()
  await expect.element(page.getByText('Sent store.pem')).toBeVisible()
})

test('the picker reports several files, though it empties its input', async () => {
  const onPick = vi.fn<(files: File[]) => void>()
  const Picker = () => useFilePicker({ multiple: true, onPick, testId: 'picker' }).input
  await render(<Picker />)
  await page.getByTestId('picker').upload([new File(['1'], 'a.edf'), new File(['2'], 'b.edf')])
  await expect.element(page.getByTestId('picker')).toHaveValue('')
  // Expects one call holding both files in order. The list was copied before the input was
  // emptied, so the names are still there.
  expect(onPick.mock.calls.map(([files]) => files.map(({ name }) => name))).toEqual([
    ['a.edf', 'b.edf'],
  ])
})

// `told` is the `accept` that ends up on the input, or null where it is left out. Touch points
// separate an iPad from a Mac of the same name, and one ending that is no picture, as in
// ".png,.vz2", is enough to drop the whole hint.
test.each([
  { device: 'iPhone', touchPoints: 5, accept: '.spk', told: null },
  // An iPad calls itself so, too.
  { device: 'Macintosh', touchPoints: 5, accept: '.png,.vz2', told: null },
  { device: 'Macintosh', touchPoints: 5, accept: '.png,.jpg,.svg', told: '.png,.jpg,.svg' },
  { device: 'Macintosh', touchPoints: 0, accept: '.spk', told: '.spk' },
])(
  'a $device with $touchPoints touch points is told $told of $accept',
  async ({ device, touchPoints, accept, told }) => {
    // Both spies must stand before the render, since the hook looks at the device while rendering.
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(`(${device}; like Mac OS X) Safari`)
    vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(touchPoints)
    // Runs even when the test fails, so the pretended device does not leak into the next case.
    onTestFinished(() => void vi.restoreAllMocks())
    const Picker = () => useFilePicker({ accept, onPick() {}, testId: 'picker' }).input
    await render(<Picker />)
    // `getAttribute` returns null for a missing attribute, so the null cases demand that it is
    // absent, not merely empty.
    expect(page.getByTestId('picker').element().getAttribute('accept')).toBe(told)
  },
)

test('an error message has a row per line, and shows only with its flag', async () => {
  const lines = page.getByTestId('form-errorMessage-container')
  const { rerender } = await render(<FormErrorMessage error message={'One\nTwo'} />)
  expect([...lines.element().children].map((line) => line.textContent)).toEqual(['One', 'Two'])
  await rerender(<FormErrorMessage error={false} message="One" />)
  await expect.element(lines).not.toBeInTheDocument()
})

// The cases follow the order of precedence: `value`, then `data`, then the fallback. A failed load
// skips the first two, and loading draws no text.
test.each([
  { props: { value: 'A', data: { model: 'B' } }, shown: 'A' },
  { props: { value: '', data: { model: 'B' } }, shown: 'B' },
  { props: { value: 0 }, shown: '-' },
  { props: { value: 'A', isLoadingFailed: true, fallBackValue: '?' }, shown: '?' },
  { props: { value: 'A', isLoading: true }, shown: '' },
])('a data item with $props shows "$shown"', async ({ props, shown }) => {
  const { container } = await render(<DisplayDataItem dataKey="model" {...props} />)
  expect(container.textContent).toBe(shown)
})

test('a data item explains itself under the pointer', async () => {
  await render(<DataItems />)
  // The title finds the element around the value; the value itself ignores the pointer and could
  // not be hovered.
  await page.getByTitle('Harbour Street').hover()
  await expect.element(page.getByText('Set on the unit')).toBeVisible()
})
