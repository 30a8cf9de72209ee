import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { withTimeout } from './withTimeout'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test('an operation that ends in time decides the outcome and leaves no timer', async () => {
  await expect(withTimeout(Promise.resolve(7), 100, 'Late')).resolves.toBe(7)
  await expect(withTimeout(Promise.reject(new Error('Refused')), 100, 'Late')).rejects.toThrow(
    'Refused',
  )
  expect(vi.getTimerCount()).toBe(0)
})

test('a slow operation fails with the message', async () => {
  const limited = withTimeout(new Promise(() => {}), 100, 'Late')
  vi.advanceTimersByTime(100)
  await expect(limited).rejects.toThrow('Late')
})
