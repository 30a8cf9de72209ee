/*
 * Drives a canvas with real keys, wheel, mouse and finger, and checks the cells and the view
 * afterwards. Positions are pixels from the container's corner, which equal drawing units while
 * the view is neither zoomed nor moved. Within a test the steps build on each other: a later
 * expectation counts on the selection, clipboard or pan that earlier ones left.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { dragFinger, dragMouse } from '../../../../testing/dragMouse'
import { addToPage, drawingOf, openCanvas, placeOf, shape } from '../../../../testing/exampleCanvas'
import { getAlarmIconSvg } from '../viewer/statusIcons'
import { labelCellOf } from './cellStyles'
import type { CanvasCell } from './GraphCanvas'

const TWO = drawingOf(shape('a', [100, 100]), shape('b', [400, 300]))
/**
 * The picture covers most of the canvas and lies behind "a", so a press beside the label lands on
 * the picture and not on empty ground.
 */
const PLAN = drawingOf(
  shape('plan', [0, 0, 700, 400], 'shape=image;image=data:image/gif,R0lG'),
  shape('a', [100, 100]),
)
const at = (x: number, y: number) => ({ position: { x, y } })

afterEach(() => void vi.restoreAllMocks())

test('keys nudge, delete, undo and redo, but not from a field or under a dialog', async () => {
  const { canvas, container, cell, placeOf } = openCanvas(TWO)
  const field = addToPage(document.createElement('input'))
  const onDelete = vi.fn()
  canvas.setOnDeleteHandler(onDelete)
  const a = cell('a')
  await userEvent.click(container, at(110, 110))
  // Two steps right and one up, a unit each: 100, 100 becomes 102, 99.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowUp}')
  expect(placeOf('a')).toEqual([102, 99])
  // The plain z takes back the step up, Control+z the second step right, and the plain y brings
  // that one back: 102, 100.
  await userEvent.keyboard('z{Control>}z{/Control}y')
  expect(placeOf('a')).toEqual([102, 100])

  // In the field, Delete removes the second z, and the q replaces the selected rest. The canvas
  // must see none of these keys, or "a" would have moved or gone.
  await userEvent.type(field, 'zz{ArrowLeft}{Delete}{Control>}a{/Control}q')
  expect([field.value, placeOf('a')]).toEqual(['q', [102, 100]])
  await userEvent.click(container, at(110, 110))
  // An open element with aria-modal is what holds the keys back, though the canvas was clicked
  // last.
  const dialog = addToPage(Object.assign(document.createElement('div'), { ariaModal: 'true' }))
  await userEvent.keyboard('{Delete}')
  expect(cell('a')).toBe(a)

  dialog.remove()
  await userEvent.keyboard('{Delete}')
  // One call with one argument, the list of deleted cells.
  expect([cell('a'), onDelete.mock.calls]).toEqual([undefined, [[[a]]]])
  await userEvent.keyboard('z')
  // Undo brings back the same object, not a copy, so references to the cell still hold.
  expect(cell('a')).toBe(a)
})

test('each paste lands a grid step further, and after a cut in the old place', async () => {
  const { canvas, container, cell } = openCanvas(TWO)
  const places = () => canvas.graph.layers[0]?.children.map(placeOf).join(' ')
  canvas.setSvgIconsInCell(cell('a'), [getAlarmIconSvg()])
  await userEvent.click(container, at(110, 110))
  // Copies once and pastes twice, a step of 10 each time: 110, then 120. The last copy stays
  // selected.
  await userEvent.keyboard('{Control>}cvv{/Control}')
  expect(places()).toBe('100,100 400,300 110,110 120,120')
  // Still one image: the copies come without the icon of the label.
  expect(container.querySelectorAll('image')).toHaveLength(1)
  expect([container.querySelector('textarea'), document.activeElement]).toEqual([null, container])

  // Cuts the copy at 120. The next paste puts it back there instead of a step further.
  await userEvent.keyboard('{Control>}x{/Control}')
  expect(places()).toBe('100,100 400,300 110,110')
  await userEvent.keyboard('{Control>}v{/Control}')
  expect(places()).toBe('100,100 400,300 110,110 120,120')
})

// The canvas has two layers, the first of them locked; the last column counts the cells in each
// layer afterwards. In the last case only two of the three cells arrive, none in the locked layer,
// and a third layer is added.
test.each([
  ['other text', '<b>hello</b>', '0 0'],
  ['a cut-off drawing', '<mxGraphModel><root>', '0 0'],
  ['one layer, which goes to the first that is not locked', drawingOf(shape('x', [5, 5])), '0 1'],
  [
    'three layers, of which the first is locked here',
    drawingOf(
      shape('x', [5, 5]),
      ...['2', '3'].map(
        (layer) =>
          `<mxCell id="${layer}" parent="0"/>${shape(`in${layer}`, [5, 5]).replace('parent="1"', `parent="${layer}"`)}`,
      ),
    ),
    '0 1 1',
  ],
])('pasting %s', (_, text, cellsPerLayer) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { canvas, container } = openCanvas(
    drawingOf('<mxCell id="2" parent="0"/>').replace('id="1"', 'id="1" style="locked=1"'),
  )
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  container.dispatchEvent(new ClipboardEvent('paste', { clipboardData }))
  const counts = canvas.graph.layers.map((layer) => layer.children.length).join(' ')
  expect(counts).toBe(cellsPerLayer)
})

test('the wheel, the zoom gesture and a double click zoom, and Escape fits again', async () => {
  const { canvas, container, cell } = openCanvas(TWO)
  const { view } = canvas.graph
  const { left, top } = container.getBoundingClientRect()
  const gesture = (deltaY: number, times: number) => {
    const event = { deltaY, ctrlKey: true, clientX: left + 400, clientY: top + 300 }
    for (let turn = 0; turn < times; turn++) container.dispatchEvent(new WheelEvent('wheel', event))
    return view.scale
  }
  // Each turn is a factor of 1.2, so two give 1.44. Thirty turns out would reach about 0.006 and
  // stop at 0.01; sixty turns in would pass 500 and stop at 160.
  expect([gesture(-1, 2), gesture(1, 30), gesture(-1, 60)]).toEqual([1.44, 0.01, 160])
  // The corner of "b" lies at 400, 300, right under the pointer, and has to stay there through all
  // the zooming.
  expect(view.getState(cell('b'))?.x).toBeCloseTo(400)
  expect(view.getState(cell('b'))?.y).toBeCloseTo(300)

  canvas.lock = false
  await userEvent.keyboard('{Escape}')
  const fitted = view.scale
  // Fitting sets the zoom factor back to 1, whatever scale it arrives at.
  expect([fitted.toFixed(1), canvas.cumulativeZoomFactor]).toEqual(['2.0', 1])
  await userEvent.wheel(container, { delta: { y: 100 } })
  await expect.poll(() => view.scale).toBeCloseTo(fitted / 1.2, 1)

  // Read after the wheel has taken effect, since the click must land 9 pixels inside the label
  // where it is now.
  const shown = view.getState(cell('a'))
  await userEvent.dblClick(container, at((shown?.x ?? 0) + 9, (shown?.y ?? 0) + 9))
  expect(view.scale).toBeGreaterThan(4)
  expect(canvas.cumulativeZoomFactor).toBe(view.scale)
})

test('shapes are dropped into the first layer, a point with its waiting icon into a second', async () => {
  const { canvas, container } = openCanvas(drawingOf())
  const panel = addToPage(document.createElement('div'))
  const row = addToPage(document.createElement('div'))
  row.textContent = 'Air'
  // The second call replaces the first strip, so there are three pictures below and not six.
  canvas.sidebar(panel).sidebar(panel)
  const createRule = vi.fn<(label: CanvasCell) => void>()
  const endSource = canvas.createRule({ container: row, value: 'Air', createRule })
  const offsetTo = (source: Element, x: number, y: number) => {
    const from = source.getBoundingClientRect()
    const to = container.getBoundingClientRect()
    // Drags start 5 pixels inside the source, which is taken off here so that the drop lands
    // exactly on x, y.
    return [to.x + x - from.x - 5, to.y + y - from.y - 5] as const
  }
  const drop = async (source: Element | null, x: number, y: number) => {
    const offset = offsetTo(source as Element, x, y)
    // A short move first, so that the drag has begun before the long one.
    await dragMouse(source as Element, [5, 5], [[9, 0], offset])
    return canvas.graph.getSelectionCell()
  }
  // Until a picture is decoded it may have no size, and the entries after it would still shift.
  await Promise.all([...panel.querySelectorAll('img')].map((icon) => icon.decode()))
  expect(panel.querySelectorAll('img')).toHaveLength(3)

  const circle = await drop(panel.querySelector('[alt=Circle]'), 200, 150)
  expect([circle.id, placeOf(circle)]).toEqual([expect.stringMatching(/^cell-\d+$/), [200, 150]])
  const line = await drop(panel.querySelector('[alt=Line]'), 300, 150)
  // The line is 50 by 50 from 300, 150, and runs from its lower left corner to its upper right
  // one.
  expect(
    canvas.graph.view.getState(line)?.absolutePoints.map((point) => [point?.x, point?.y]),
  ).toEqual([
    [300, 200],
    [350, 150],
  ])
  // The finger goes sideways first, because an up or down move would scroll the list.
  await dragFinger(row, [5, 5], [[20, 0], [60, 0], offsetTo(row, 500, 60)])
  const label = canvas.graph.getSelectionCell()
  expect(canvas.graph.layers.map((layer) => layer.children)).toEqual([[circle, line], [label]])
  expect([placeOf(label), label.children.map(({ id }) => id)]).toEqual([
    [500, 60],
    [`${label.id}-svg_icon`],
  ])

  // This drop misses the canvas, and the next comes after the source has ended, so `createRule`
  // keeps its single call.
  await drop(row, 900, 60)
  endSource()
  await drop(row, 100, 60)
  expect(createRule.mock.calls).toEqual([[label]])
  // The second layer was made in the same step as the label, so one undo removes both.
  await userEvent.keyboard('z')
  expect(canvas.graph.layers).toHaveLength(1)
})

test('in mapping mode a label is outlined and chosen, also by its icon, and the picture pans', async () => {
  const { canvas, container, cell, placeOf } = openCanvas(PLAN)
  const chosen: unknown[] = []
  canvas.setSvgIconsInCell(cell('a'), [getAlarmIconSvg()])
  // With false the handler stays for further choices; without it, as further down, it is used
  // once.
  canvas.setGraphMap((state) => chosen.push(labelCellOf(state.cell).id), false)
  const outlines = () => container.querySelectorAll('[stroke="#99ff33"]').length

  await userEvent.hover(container, at(150, 110))
  expect([outlines(), container.style.cursor]).toEqual([1, 'crosshair'])
  await userEvent.hover(container, at(750, 450))
  expect([outlines(), container.style.cursor]).toEqual([0, 'grab'])
  // Left of the label, which starts at 100, so this hits its icon.
  await userEvent.click(container, at(90, 110))
  await dragMouse(
    container,
    [150, 110],
    [
      [10, 10],
      [30, 20],
    ],
  )
  // Dragging a label chooses it too, and moves it by 30, 20.
  expect([chosen, placeOf('a')]).toEqual([
    ['a', 'a'],
    [130, 120],
  ])

  // Along one axis, and released outside.
  const buttons: boolean[] = []
  canvas.watch('mouseButton', () => buttons.push(canvas.isMouseDown))
  await dragMouse(
    container,
    [650, 300],
    [
      [20, 0],
      [200, 0],
    ],
  )
  // The release is beyond the right edge, yet the canvas still hears of it and ends the press.
  expect([canvas.graph.view.translate.x, buttons]).toEqual([200, [true, false]])
  await dragFinger(
    container,
    [650, 300],
    [
      [-20, 5],
      [-200, 10],
    ],
  )
  // Panned back by 200. The picture's own place has not changed, and panning chose nothing.
  expect([canvas.graph.view.translate.x, placeOf('plan'), chosen.length]).toEqual([0, [0, 0], 2])

  canvas.setGraphMap(() => chosen.push('once'))
  await userEvent.click(container, at(150, 140))
  await userEvent.click(container, at(170, 140))
  expect(chosen).toEqual(['a', 'a', 'once'])
})

test('a locked canvas pans from a cell, and nothing in it changes', async () => {
  const { canvas, container } = openCanvas(TWO)
  const before = canvas.lockGraph(true).getGraphXml()
  await dragMouse(
    container,
    [110, 110],
    [
      [10, 10],
      [30, 20],
    ],
  )
  await userEvent.click(container, at(150, 130))
  await userEvent.keyboard('{Delete}{Control>}v{/Control}')
  // The view moved by the 30 of the drag, while the saved text is the same to the letter.
  expect([canvas.getGraphXml(), canvas.graph.view.translate.x]).toEqual([before, 30])
})
