import type { MouseEvent } from 'react'

const ONE_TEXT = 'td, th, [role=cell], li'

/** A line that is set tighter than its font overhangs by this much, with nothing lost. */
const OVERHANG = 2

/**
 * For `onMouseOver` of a table or a tree: a cut text under the pointer becomes its own hover title.
 * Only then is it measured, so that drawing and scrolling cost nothing.
 */
export function titleCutText({ target }: MouseEvent) {
  if (!(target instanceof HTMLElement) || target.closest('[title]')) return
  const outermost = target.closest(ONE_TEXT)
  let holder = target
  for (
    let box: HTMLElement | null = target;
    box && outermost?.contains(box);
    box = box.parentElement
  ) {
    // The box that cuts a branch's text also holds the rows under it.
    if (!box.querySelector(ONE_TEXT)) holder = box
    if (isCutting(box)) return giveTitle(holder)
  }
}

/** The same for a small control, whose label or value may lie under something else. */
export function titleCutParts({ currentTarget: control }: MouseEvent<HTMLElement>) {
  const cut = [control, ...control.querySelectorAll<HTMLElement>('*')].filter(
    (part) => isCutting(part) && getComputedStyle(part).textOverflow === 'ellipsis',
  )
  if (cut.length > 0) control.title = cut.map(({ textContent }) => textContent).join('\n')
  else control.removeAttribute('title')
}

function isCutting(box: HTMLElement) {
  const overflows =
    box.scrollWidth > box.clientWidth || box.scrollHeight > box.clientHeight + OVERHANG
  return overflows && getComputedStyle(box).overflow === 'hidden'
}

/** Until the pointer leaves: by its next visit a poll may have changed the text. */
function giveTitle(holder: HTMLElement) {
  if (holder.querySelector(ONE_TEXT)) return
  // biome-ignore lint/performance/useDomNodeTextContent: two lines of a cell must not run together
  holder.title = holder.innerText.trim()
  holder.addEventListener('mouseleave', () => holder.removeAttribute('title'), { once: true })
}
