import { describe, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Alert, type AlertProps } from './Alert'
import { Badge } from './Badge'
import { EmptyState } from './EmptyState'
import { Tooltips } from './Feedback.gallery'
import { Spinner } from './Spinner'
import { Tooltip, type TooltipProps } from './Tooltip'

const boxOf = (testId: string) => page.getByTestId(testId).element().getBoundingClientRect()

describe('Tooltip', () => {
  const bubble = page.getByRole('tooltip')
  const trigger = page.getByRole('button', { name: 'Trigger' })
  const elsewhere = page.getByRole('button', { name: 'Elsewhere' })
  const Example = (props: TooltipProps) => (
    <div style={{ padding: 100 }}>
      <Tooltip message="Hint" testId="hint" {...props}>
        <button type="button">Trigger</button>
      </Tooltip>
      <button type="button">Elsewhere</button>
    </div>
  )

  test.each([
    ['top', 'bottom', 'left', 'right'],
    ['bottom', 'top', 'left', 'right'],
    ['left', 'right', 'top', 'bottom'],
    ['right', 'left', 'top', 'bottom'],
  ] as const)(
    'at the %s it stands centred, an arrow away',
    async (placement, facing, start, end) => {
      await render(<Tooltips />)
      await page.getByRole('button', { name: placement }).hover()
      await expect.element(page.getByTestId(`tooltip-message-${placement}`)).toBeVisible()
      const message = boxOf(`tooltip-message-${placement}`)
      const root = boxOf(`tooltip-ClickOutside-${placement}`)
      expect(Math.abs(message[facing] - root[placement])).toBeCloseTo(9, 0)
      expect(message[start] + message[end]).toBeCloseTo(root[start] + root[end], 0)
    },
  )

  test('follows the pointer and the focus, and asks for its message each time', async () => {
    let text = 'First'
    await render(<Example message={() => text} />)
    await trigger.hover()
    await expect.element(bubble).toHaveTextContent('First')
    await elsewhere.click()
    await expect.element(bubble).not.toBeInTheDocument()

    text = 'Second'
    await userEvent.tab({ shift: true })
    await expect.element(bubble).toHaveTextContent('Second')
    await userEvent.tab()
    await expect.element(bubble).not.toBeInTheDocument()
  })

  test.each([{ disableToolTip: true }, { isVisible: false }])(
    'never opens with %j',
    async (props) => {
      await render(<Example {...props} />)
      await trigger.click()
      expect(bubble.query()).toBeNull()
    },
  )

  test.each([false, true])('a touch with isDisabledOnMobile %s', async (isDisabledOnMobile) => {
    await render(<Example isDisabledOnMobile={isDisabledOnMobile} />)
    await elsewhere.hover()
    trigger.element().dispatchEvent(new TouchEvent('touchstart', { bubbles: true }))
    await new Promise(requestAnimationFrame)
    await expect.poll(() => bubble.query() === null).toBe(isDisabledOnMobile)
  })

  test('created visible, it stays so whatever happens', async () => {
    const { rerender } = await render(<Example isVisible />)
    await rerender(<Example isVisible={false} placement="bottom" additionalGap="4px" />)
    await trigger.hover()
    await elsewhere.click()
    expect(boxOf('tooltip-bubble-hint').top - boxOf('tooltip-ClickOutside-hint').bottom).toBe(4)
  })
})

describe('Alert', () => {
  test.each<[AlertProps, string | undefined, string]>([
    [{ type: 'warning' }, 'warning', 'rgb(255, 170, 0)'],
    [{ type: 'success', icon: 'lock' }, 'lock', 'rgb(20, 197, 16)'],
    [{ type: 'error', showIcon: false }, undefined, 'rgb(226, 0, 15)'],
    [{ type: 'primary' as 'info' }, undefined, 'rgb(150, 150, 150)'],
  ])('%j has the glyph %s and the border %s', async (props, glyph, borderColor) => {
    await render(<Alert testId="alert" message="Text" {...props} />)
    expect(document.querySelector('svg')?.id).toBe(glyph)
    expect(getComputedStyle(page.getByTestId('alert').element()).borderColor).toBe(borderColor)
  })

  test('once closed it is gone for good', async () => {
    const onClose = vi.fn()
    const { container, rerender } = await render(<Alert closable message="A" onClose={onClose} />)
    await page.getByRole('button', { name: 'Close' }).click()
    await rerender(<Alert closable message="B" />)
    expect(container.innerHTML).toBe('')
    expect(onClose).toHaveBeenCalledOnce()
  })
})

test('a spinner turns until it is stopped, and its label stays green on a white ring', async () => {
  const { rerender } = await render(<Spinner isTransparent label="Loading" />)
  const ring = page.getByTestId('spinner-wrapper').element().firstElementChild as HTMLElement
  expect(ring.offsetWidth).toBe(48)
  expect(ring.getAnimations()).toHaveLength(1)
  expect(getComputedStyle(ring).borderTopColor).toBe('rgb(255, 255, 255)')
  expect(getComputedStyle(page.getByText('Loading').element()).color).toBe('rgb(20, 197, 16)')

  await rerender(<Spinner isTransparent stopAnimation />)
  expect(ring.getAnimations()).toHaveLength(0)
  expect(getComputedStyle(ring).borderColor).toBe('rgba(255, 255, 255, 0.25)')
})

test.each([
  { props: { size: 'sm' }, diameter: 14, right: 7, top: -7 },
  { props: { iconOnly: true }, diameter: 18, right: 3.6, top: 0 },
] as const)('a round badge with $props sits at the corner', async ({ props, ...expected }) => {
  await render(
    <Badge text="7" isRound animationDisabled {...props}>
      <div style={{ width: 40, height: 40 }} />
    </Badge>,
  )
  const badge = page.getByText('7').element().getBoundingClientRect()
  expect(badge.width).toBeCloseTo(expected.diameter)
  expect(badge.right - boxOf('badge').right).toBeCloseTo(expected.right)
  expect(badge.top - boxOf('badge').top).toBeCloseTo(expected.top)
})

test('an empty state fades its lines in one after the other, and a redraw does not restart it', async () => {
  const lines = () => (
    <EmptyState animationDelay={60_000}>
      <EmptyState.InfoIcon glyph={'unknown' as 'wait'} />
      <EmptyState.Title>Title</EmptyState.Title>
    </EmptyState>
  )
  const { rerender } = await render(lines())
  const [first, second] = document.getAnimations().map(({ effect }) => effect?.getTiming().delay)
  expect(first).toBe(60_000)
  expect(second).toBeGreaterThan(60_000)
  expect(page.getByText('Title').element().checkVisibility({ opacityProperty: true })).toBe(false)

  for (const animation of document.getAnimations()) animation.finish()
  await rerender(lines())
  expect(page.getByText('Title').element().checkVisibility({ opacityProperty: true })).toBe(true)
})
