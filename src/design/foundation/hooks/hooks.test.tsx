import { useRef } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import { useClickOutside } from './useClickOutside'
import { useDebounce } from './useDebounce'
import { useDimensions } from './useDimensions'
import { useKeyPress } from './useKeyPress'
import { usePreviousNonNullish } from './usePrevious'
import { useThrottle } from './useThrottle'

afterEach(() => {
  vi.useRealTimers()
})

test('each change restarts the delay of a debounced value', async () => {
  vi.useFakeTimers()
  const { result, rerender, act } = await renderHook((text = 'a') => useDebounce(text, 500))
  for (const text of ['b', 'c']) {
    await rerender(text)
    await act(() => vi.advanceTimersByTime(400))
  }
  expect(result.current).toBe('a')

  await act(() => vi.advanceTimersByTime(100))
  expect(result.current).toBe('c')
})

test('throttled calls are dropped, not deferred', async () => {
  vi.useFakeTimers()
  const operation = vi.fn()
  const { result } = await renderHook(() => useThrottle(operation, 1000))
  for (const time of [0, 400, 1100]) {
    vi.setSystemTime(time)
    result.current(time)
  }
  expect(operation.mock.calls).toEqual([[0], [1100]])
})

test('the previous value skips what was absent', async () => {
  const { result, rerender } = await renderHook((text?: string) => usePreviousNonNullish(text))
  const seen = []
  for (const text of ['a', undefined, 'b']) {
    await rerender(text)
    seen.push(result.current)
  }
  expect(seen).toEqual([undefined, 'a', 'a'])
})

test('Enter does not submit the form, and Backspace reaches no handler', async () => {
  const [onKey, onSubmit, onFieldKey] = [vi.fn(), vi.fn(), vi.fn()]
  function Form() {
    useKeyPress(['Enter', 'Backspace'], ({ key }) => onKey(key))
    return (
      <form action={onSubmit}>
        <input onKeyDown={({ key }) => onFieldKey(key)} />
      </form>
    )
  }
  await render(<Form />)
  await userEvent.type(page.getByRole('textbox'), 'a{Backspace}{Enter}')

  expect(onKey.mock.calls).toEqual([['Enter']])
  expect(onFieldKey.mock.calls).toEqual([['a'], ['Enter']])
  expect(onSubmit).not.toHaveBeenCalled()
})

test('only a click outside the element is reported', async () => {
  const onOutside = vi.fn()
  function Panel() {
    const ref = useRef(null)
    useClickOutside(ref, onOutside)
    return (
      <>
        <p ref={ref}>
          <b>inside</b>
        </p>
        <p>elsewhere</p>
      </>
    )
  }
  await render(<Panel />)
  await page.getByText('inside').click()
  await page.getByText('elsewhere').click()
  expect(onOutside).toHaveBeenCalledOnce()
})

test('an element that comes late is measured, and only a new breakpoint is reported', async () => {
  const onResize = vi.fn()
  function Box({ size }: { size?: number }) {
    const { ref, width, currentBreakpoint } = useDimensions({
      breakpoints: { sm: 0, md: 768 },
      onResize: ({ currentBreakpoint }) => onResize(currentBreakpoint),
    })
    const text = `${currentBreakpoint} ${width}`
    return (
      size && (
        <div ref={ref} style={{ width: size }}>
          {text}
        </div>
      )
    )
  }
  const { rerender } = await render(<Box />)
  for (const [size, text] of [
    [500, 'sm 500'],
    [800, 'md 800'],
    [790, 'md 790'],
  ] as const) {
    await rerender(<Box size={size} />)
    await expect.element(page.getByText(text)).toBeVisible()
  }
  expect(onResize.mock.calls).toEqual([['sm'], ['md']])
})
