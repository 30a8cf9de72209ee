// Bundled on its own and run in the page, so that the canvas is timed without a screen around it.
import { GraphCanvas } from '@/graphics/core/canvas/GraphCanvas'
import { buildGraphModelXml } from '@/unit/graphics/drawing/buildGraphModelXml'

declare global {
  var timeCanvas: typeof measure
}

// A bundle run by a script tag hands nothing back, so the caller in the page reaches the function
// through this global.
globalThis.timeCanvas = measure

async function measure(labelCount: number, changeCount: number) {
  // The labels stand in rows of 20: index 45 gets x = 5 * 80 = 400 and y = 2 * 60 = 120.
  const value = Array.from({ length: labelCount }, (_, index) => ({
    name: `Case ${index}`,
    x: (index % 20) * 80,
    y: Math.floor(index / 20) * 60,
  }))
  const { xml, cellIds } = await buildGraphModelXml({ value, backgroundImage: paintPicture() })
  const container = document.createElement('div')
  container.style.cssText = 'width:1200px;height:750px'
  document.body.replaceChildren(container)
  // Only the first `changed` labels get the other value. Going from texts(0) to texts(30)
  // therefore alters 30 labels, and giving texts(30) again alters none.
  const texts = (changed: number) =>
    cellIds.map((cellId, index) => ({
      cellId,
      value: `Case ${index}\n${index < changed ? '-18.25' : '4.5'} °C`,
      fontSize: '14',
    }))

  const canvas = new GraphCanvas(container)
  const drawing = await timeToFrame(() => canvas.setContent(xml, { isFitted: true }).applyGraph())
  const firstPoll = await timeToFrame(() => canvas.setTextsInGraph(texts(0)))
  const poll = await timeToFrame(() => canvas.setTextsInGraph(texts(changeCount)))

  // The callback stays empty because takeRecords() empties the queue in the same task. An await
  // before it would let the records go to the callback, and the count would be 0.
  const observer = new MutationObserver(() => {})
  observer.observe(container, { subtree: true, childList: true, attributes: true })
  canvas.setTextsInGraph(texts(changeCount))
  return { drawing, firstPoll, poll, redrawn: observer.takeRecords().length }
}

async function timeToFrame(work: () => void) {
  await new Promise(requestAnimationFrame)
  const start = performance.now()
  work()
  // A timer that is set in a frame's callback runs once that frame is painted.
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}

/** About 500 KB of PNG. */
function paintPicture() {
  const bitmap = Object.assign(document.createElement('canvas'), { width: 1600, height: 900 })
  const pen = bitmap.getContext('2d') as CanvasRenderingContext2D
  for (let index = 0; index < 12_000; index++) {
    pen.fillStyle = `hsl(${index} 40% 80%)`
    pen.fillRect((index * 131) % 1600, (index * 71) % 900, 12, 8)
  }
  // Keeps what follows the comma of the data URL, which is the bare base64 text.
  return bitmap.toDataURL().split(',')[1]
}
