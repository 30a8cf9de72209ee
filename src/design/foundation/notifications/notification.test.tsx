import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Modal } from '../modal/Modal'
import { createTheme, defaultTheme as theme } from '../theme/theme'
import { notification } from './notification'

const notices = () => Array.from(document.querySelectorAll('.notification-notice'))
const texts = () => notices().map(({ textContent }) => textContent)
const stacks = () =>
  Array.from(document.querySelectorAll('.notification'), (stack) => stack.getBoundingClientRect())

afterEach(() => {
  vi.useRealTimers()
  notification.destroy()
  notification.config({ top: 24, duration: 4.5 })
})

test("a notice shows its type's glyph in the colours of the theme that came with it", async () => {
  notification.warn({
    message: 'Title',
    testId: 'late',
    className: 'own',
    theme: createTheme({ palette: { warning: { main: '#0000FF' as '#FFAA00' } } }),
  })
  await expect.element(page.getByTestId('title-late')).toHaveTextContent('Title')
  await expect.element(page.getByRole('alert')).toHaveClass('own', 'warning')
  expect(page.getByTestId('description-late').query()).toBeNull()
  const glyph = document.querySelector('#warning #warning_filled') as Element
  expect(getComputedStyle(glyph).color).toBe('rgb(0, 0, 255)')
})

test('each placement has one stack, which keeps its place until it is destroyed', async () => {
  notification.config({ duration: 0 })
  for (const placement of [undefined, 'topLeft', 'bottomLeft', 'anywhere']) {
    notification.open({ message: 'Text', placement, theme })
  }
  notification.config({ top: 100, duration: undefined })
  notification.open({ message: 'Text', placement: 'topRight', theme })
  await expect.poll(notices).toHaveLength(5)
  expect(stacks()).toMatchObject([
    { right: 1264, top: 24, width: 325 },
    { left: 16, top: 24 },
    { left: 16, bottom: 776 },
    { right: 1264, bottom: 776 },
  ])

  notification.destroy()
  notification.open({ message: 'Text', theme })
  await expect.poll(stacks).toMatchObject([{ top: 100 }])
})

test('a notice closes after its duration, which a pointer on it suspends', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const [onDefaultClose, onReadClose] = [vi.fn(), vi.fn()]
  notification.config({ duration: 1000 })
  notification.info({ message: 'Default', onClose: onDefaultClose, theme })
  notification.info({ message: 'Read', duration: 500, onClose: onReadClose, theme })
  notification.info({ message: 'Stays', duration: 0, theme })
  await page.getByText('Read').hover()

  await vi.advanceTimersByTimeAsync(900_000)
  expect(onDefaultClose).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(101_000)
  expect(onDefaultClose).toHaveBeenCalledOnce()
  expect(onReadClose).not.toHaveBeenCalled()
  await expect.poll(texts).toEqual(['Read', 'Stays'])
})

test('a key replaces and closes a notice; the close control reports once', async () => {
  const onClose = vi.fn()
  notification.config({ duration: 0 })
  notification.info({ key: 'upload', message: 'Started', theme })
  notification.error({ key: 'other', message: 'Failed', onClose, theme })
  notification.close('upload')
  notification.success({ key: 'upload', message: 'Done', theme })
  notification.close('unknown')
  await expect.poll(texts).toEqual(['Done', 'Failed'])

  const failure = page.getByRole('alert')
  const close = failure.getByRole('button', { name: 'Close' }).element() as HTMLElement
  const { x, y } = close.getBoundingClientRect()
  const isInTheWay = () => document.elementFromPoint(x, y)?.closest('.notification')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  close.click()
  while (isInTheWay()) await new Promise(requestAnimationFrame)
  expect(texts()).toEqual(['Done', 'Failed'])
  vi.runAllTimers()
  vi.useRealTimers()
  notification.close('other')
  await expect.poll(texts).toEqual(['Done'])
  expect(onClose).toHaveBeenCalledOnce()

  notification.close('upload')
  await expect.poll(texts).toEqual([])
})

/** The count of a quick series of presses at one place. */
function press(target: Element | null | undefined, count: number) {
  for (const type of ['mousedown', 'click']) {
    target?.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail: count }))
  }
}

test('a notice that goes by itself drops none of the quick presses elsewhere', async () => {
  const hear = vi.fn()
  press(document.body, 1)
  addEventListener('click', hear)
  onTestFinished(() => removeEventListener('click', hear))
  notification.info({ message: 'Saved', duration: 0.1, theme })
  await expect.poll(texts).toEqual(['Saved'])
  await expect.poll(texts).toEqual([])
  press(document.body, 2)
  expect(hear).toHaveBeenCalledOnce()
})

test('quick presses close one notice after the other, but not the message of a dialog that went', async () => {
  const pressClose = (count: number) => press(notices()[0]?.querySelector('button'), count)
  notification.config({ duration: 0 })
  for (const message of ['First', 'Second', 'Third']) notification.info({ message, theme })
  await expect.poll(texts).toHaveLength(3)
  pressClose(1)
  await expect.poll(texts).toEqual(['Second', 'Third'])
  pressClose(2)
  await expect.poll(texts).toEqual(['Third'])
  pressClose(3)
  await expect.poll(texts).toEqual([])

  const { rerender } = await render(<Modal isOpen />)
  press(document.body, 1)
  await rerender(<Modal isOpen={false} />)
  notification.error({ message: 'Not saved', theme })
  await expect.poll(texts).toEqual(['Not saved'])
  pressClose(2)
  await new Promise((resolve) => setTimeout(resolve, 400))
  expect(texts()).toEqual(['Not saved'])
})
