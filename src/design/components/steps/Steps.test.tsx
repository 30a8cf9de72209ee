/*
 * Checks in a browser how steps are counted, coloured and clicked. The colour cases read the
 * computed background of the list items and compare it with fixed colours, so a change to those
 * theme colours has to be repeated here.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Step, type StepProps, Steps } from './Steps'

const backgrounds = () =>
  page
    .getByRole('listitem')
    .elements()
    .map((step) => getComputedStyle(step).backgroundColor)
const [COMPLETED, ACTIVE, WAITING] = ['rgb(48, 48, 48)', 'rgb(104, 104, 104)', 'rgb(216, 216, 217)']

// A step's own props win over what activeStep implies. In the last row the third step calls itself
// 4, so at step 3 it still waits while 1 and 2 are completed.
test.each([
  { activeStep: 0, third: {}, expected: [WAITING, WAITING, WAITING] },
  { activeStep: 2, third: {}, expected: [COMPLETED, ACTIVE, WAITING] },
  { activeStep: 1, third: { isActive: true }, expected: [ACTIVE, WAITING, ACTIVE] },
  { activeStep: 3, third: { stepNumber: 4 }, expected: [COMPLETED, COMPLETED, WAITING] },
])('at step $activeStep, the third being $third', async ({ activeStep, third, expected }) => {
  await render(
    <Steps activeStep={activeStep}>
      <Step title="Units" />
      {false}
      <Step title="File" />
      <Step title="Install" {...third} />
    </Steps>,
  )
  expect(backgrounds()).toEqual(expected)
  await expect.element(page.getByRole('listitem').nth(1)).toHaveTextContent('2File')
})

test("a caller's own step reports clicks, except on the active step", async () => {
  const Own = ({ stepNumber = 0, onStepClick }: StepProps) => (
    <button type="button" onClick={() => onStepClick?.(stepNumber)}>
      Step {stepNumber}
    </button>
  )
  const onChange = vi.fn()
  await render(
    <Steps activeStep={1} onChange={onChange}>
      <Own />
      <Own />
    </Steps>,
  )
  await page.getByText('Step 1').click()
  await page.getByText('Step 2').click()
  // Step 1 is the active one, so its click is swallowed and the single call carries 2.
  expect(onChange.mock.calls).toEqual([[2]])
})

test('a bare text is no step', () => {
  // Steps uses no hook, so it can be called as a plain function and its error caught directly.
  expect(() => Steps({ children: 'Units' })).toThrow(
    'Expecting component children to be of type StepProps',
  )
})
