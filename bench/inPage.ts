import type { Locator, Page } from 'playwright'

/** The browser reports only tasks over 50 ms; the gaps between timers show shorter ones. */
export function findLongestTask(page: Page, duration: number) {
  return page.evaluate(async (duration) => {
    let longest = 0
    const end = performance.now() + duration
    for (let last = performance.now(); last < end; last = performance.now()) {
      await new Promise((resolve) => setTimeout(resolve))
      longest = Math.max(longest, performance.now() - last)
    }
    return longest
  }, duration)
}

/** How many elements change in so many milliseconds, apart from the time of the last read. */
export function countRedrawn(time: Locator, duration: number) {
  return time.evaluate(async (time, duration) => {
    const changed = new Set<Node>()
    const observer = new MutationObserver((changes) => {
      for (const { target } of changes) if (!time.contains(target)) changed.add(target)
    })
    observer.observe(document.body, {
      subtree: true,
      childList: true,
      attributes: true,
      characterData: true,
    })
    await new Promise((resolve) => setTimeout(resolve, duration))
    // Or it would keep all that changes later from being collected.
    observer.disconnect()
    return changed.size
  }, duration)
}

/** From a click to the end of the frame that answers it. */
export async function timeClick(target: Locator) {
  const drawn = target.page().evaluate(async () => {
    const click = await new Promise<Event>((resolve) => addEventListener('click', resolve, true))
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - click.timeStamp
  })
  await target.click()
  return drawn
}

export async function timeKey(field: Locator, key = 'x') {
  await field.focus()
  const drawn = field.page().evaluate(async () => {
    const press = await new Promise<Event>((resolve) => addEventListener('keydown', resolve, true))
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - press.timeStamp
  })
  await field.press(key)
  return drawn
}
