import { domToCanvas } from 'modern-screenshot'
import type { Snapshot } from './pdfPages'

/** A phone's chart, blown up to the width of a page, would be higher than the page. */
const LEAST_WIDTH = 960
/** The pictures reach from edge to edge of the paper, where no printer does. */
const SIDE_SHARE = 0.05
const END_PADDING = 2

/** The charts on the screen, and then their legend. */
export async function takeSnapshots(): Promise<Snapshot[]> {
  const elements = [...document.querySelectorAll<HTMLElement>('[id$="-chart"], #legendTable')]
  if (!elements[0]?.querySelector('canvas')) throw new Error('There is no chart on the screen')

  const restore = layOutForPaper(elements)
  try {
    // One frame tells the charts of their new size, and in the next they draw.
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
    const snapshots: Snapshot[] = []
    for (const element of elements) snapshots.push(await takeSnapshot(element))
    return snapshots
  } finally {
    restore()
  }
}

/** On the elements themselves: a snapshot's copy keeps every size that it finds. */
function layOutForPaper(elements: HTMLElement[]) {
  const scrollBoxes = elements.flatMap((element) => [
    ...element.querySelectorAll<HTMLElement>('[style*="max-height"]'),
  ])
  const before = [...elements, ...scrollBoxes].map(({ style }) => [style, style.cssText] as const)
  for (const { style } of elements) {
    style.minWidth = `${LEAST_WIDTH}px`
    // Or its height leaves out its first child's margin, and the picture loses as much at the foot.
    style.display = 'flow-root'
  }
  for (const { style } of scrollBoxes) style.maxHeight = 'none'
  return () => {
    for (const [style, text] of before) style.cssText = text
  }
}

async function takeSnapshot(element: HTMLElement): Promise<Snapshot> {
  const side = Math.round(SIDE_SHARE * element.offsetWidth)
  const canvas = await domToCanvas(element, {
    scale: 2,
    backgroundColor: '#ffffff',
    width: element.offsetWidth + 2 * side,
    height: element.offsetHeight + 2 * END_PADDING,
    style: { padding: `${END_PADDING}px ${side}px` },
    filter: (node) => !(node instanceof Element && node.hasAttribute('data-no-snapshot')),
  })
  return { image: canvas.toDataURL('image/png'), width: canvas.width, height: canvas.height }
}
