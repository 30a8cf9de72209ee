/*
 * Runs drawings through a real canvas in the browser and compares what is saved, what is drawn and
 * where cells end up. Most tests open a canvas on a small drawing, call its methods and read
 * cells, styles or page elements back. The last one mounts the React hook instead, since it is
 * about one canvas taking over from another. Poses of live data are made by calling the setters
 * repeatedly, as polling would.
 */
import { StrictMode, useRef } from 'react'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { cellIdOf, readDrawing } from '@/unit/graphics/drawing/drawing'
import { SVG_IMAGE_STYLE_PREFIX } from '@/unit/graphics/drawing/styles'
import { createBackgroundNode } from '@/unit/graphics/model/graphNode'
import { Rules } from '@/unit/graphics/model/Rules'
import { drawingOf, openCanvas, shape } from '../../../../testing/exampleCanvas'
import { getAlarmIconSvg, getDefrostIconSvg } from '../viewer/statusIcons'
import { styleEntryOf, styleTextOf } from './cellStyles'
import type { GraphCanvas } from './GraphCanvas'
import { KeyCode } from './keys'
import { useGraphCanvas } from './useGraphCanvas'

/**
 * Has no ";base64", because a ";" would end the style entry that holds it. The "==" at its end
 * checks that an entry is split at its first "=" only. The drawn address gets ";base64" back.
 */
const PICTURE = 'data:image/gif,R0lGODlhAQABAIAAAP///wAAACH5BAEAAAAALAAAAAABAAEAAAICRAEAOw=='
/**
 * Collects what a careless reader or writer loses: a bare style name, the coordinate "20.50", an
 * id with leading zeros, a line whose source comes after it, unfamiliar attributes and a wrapped
 * cell. The logo has an icon's style but a positive x, so it must be saved as part of the drawing.
 */
const FOREIGN = drawingOf(
  shape('picture', [0, 0, 600, 400], `shape=image;imageAspect=0;image=${PICTURE};`),
  '<mxCell id="line" style="labelstyle;endArrow=none" edge="1" parent="1" source="007">',
  '<mxGeometry relative="1" as="geometry"><mxPoint x="300" y="300" as="targetPoint"/>',
  '<Array as="points"><mxPoint x="200" y="20.50"/></Array></mxGeometry></mxCell>',
  '<mxCell id="3" parent="0"/>',
  '<mxCell id="007" value="007&#xa;4 °C" node="007" paramId="misc_0-2" vertex="1" parent="3">',
  '<mxGeometry x="10" y="10" width="90" height="40" as="geometry"/></mxCell>',
  '<object id="wrapped" label="Pack" zone="&lt;i&gt;B" aisle="7" link="x" placeholders="1"',
  ' tooltip="&lt;b&gt;In %aisle%&lt;/b&gt;&lt;img src=x onerror=alert(1)&gt;">',
  '<mxCell vertex="1" parent="3"><mxGeometry x="400" y="100" width="90" height="40" as="geometry"/>',
  '</mxCell></object>',
  shape('logo', [60, 0, 20, 20], `${SVG_IMAGE_STYLE_PREFIX}AA;`).replace('"1">', '"wrapped">'),
)
const text = (cellId: string, value: string, more = {}) => ({
  cellId,
  value,
  fontSize: '14',
  ...more,
})

test('a drawing comes back from the canvas as it went in, and an edit changes only its own part', () => {
  const { canvas, container, cell } = openCanvas(FOREIGN)
  // Adding icons and undoing it must leave nothing behind in the saved text.
  canvas.setSvgIconsInCell(cell('007'), [getAlarmIconSvg()]).undo()
  // Both sides are parsed first, so differences in mere notation between the two texts do not
  // count.
  expect(readDrawing(canvas.getGraphXml())).toEqual(readDrawing(FOREIGN))
  expect(container.querySelector('image')?.href.baseVal).toBe(PICTURE.replace(',', ';base64,'))

  canvas.graph.setSelectionCells([cell('line'), cell('007'), cell('wrapped')])
  // The line moves as a whole, so its target goes from 300 to 301 and its way point from 200 to
  // 201. Its geometry is now written anew, which turns "20.50" into "20.5", while "007" keeps its
  // zeros.
  const saved = canvas.nudge(KeyCode.RIGHT).setFillColor('#123456').getGraphXml()
  expect(saved).toContain('style="labelstyle;endArrow=none;fillColor=#123456;"')
  expect(saved).toContain(
    '<mxPoint x="301" y="300" as="targetPoint"/><Array as="points"><mxPoint x="201" y="20.5"/>',
  )
  expect(saved).toMatch(
    /source="007".*node="007".*<object id="wrapped" label="Pack" zone=.*x="401"/s,
  )
})

// The last case names a parent "9" that does not exist; the cell has to turn up in a layer all the
// same.
test.each([
  ['a node list', JSON.stringify([{ ...createBackgroundNode(PICTURE, 60, 40), id: 'a' }])],
  ['a wrapped model', `<mxfile><diagram>${drawingOf(shape('a', [0, 0]))}</diagram></mxfile>`],
  ['a cell without its parent', drawingOf(shape('a', [0, 0]).replace('parent="1"', 'parent="9"'))],
])('%s is drawn and saved', (_, xml) => {
  const { canvas, cell } = openCanvas(xml)
  // A view state with a shape shows that the cell was drawn, not merely read into the model.
  expect(canvas.graph.view.getState(cell('a'))?.shape).toBeTruthy()
  expect(readDrawing(canvas.getGraphXml()).cells.map(cellIdOf)).toContain('a')
})

test('a tooltip shows the data of a wrapped cell, and runs none of it', async () => {
  const { container } = openCanvas(FOREIGN)
  await userEvent.hover(container, { position: { x: 410, y: 110 } })
  // The tooltip's own markup stays, with %aisle% filled in, but the picture loses its onerror
  // attribute. The zone is listed as data, so its tag appears as text.
  await expect
    .poll(() => document.querySelector('.graph-tooltip > div')?.innerHTML)
    .toBe(
      '<div class="tooltip-text"><b>In 7</b><img src="x"></div>' +
        '<div><b>aisle:</b> 7</div><div><b>zone:</b> &lt;i&gt;B</div>',
    )
})

test('live labels keep their corner, show as typed, and are passed over by undo', () => {
  const { canvas, container, cell, placeOf } = openCanvas(drawingOf(shape('a', [103, 57])))
  canvas.graph.setSelectionCell(cell('a'))
  canvas.nudge(KeyCode.DOWN)
  // The second line runs from 0 to 29 characters and starts over, so the label both grows and
  // shrinks. Any rounding that added up would move the corner away from 103, 58. The id "gone"
  // matches no cell and must do no harm.
  for (let poll = 0; poll < 50; poll++) {
    canvas.setTextsInGraph([text('gone', ''), text('a', `<b>x</b>\n${'8'.repeat(poll % 30)}`)])
    expect(placeOf('a')).toEqual([103, 58])
  }
  // The first undo takes the nudge back, past fifty live updates. The second finds nothing left to
  // undo.
  canvas.undo().undo()
  expect(placeOf('a')).toEqual([103, 57])
  // Each line of the label is a text element of its own, and the tags in the first are shown as
  // characters.
  const [first, second] = container.querySelectorAll('text')
  expect(first?.textContent).toBe('<b>x</b>')
  expect(cell('a').geometry?.width).toBeGreaterThan(second?.getBBox().width ?? Number.NaN)
  expect(styleTextOf(cell('a'))).toBe(
    'rounded=1;whiteSpace=wrap;html=1;opacity=70;strokeColor=#000;fontColor=#000;strokeWidth=1;fillColor=#686868;fontSize=14;',
  )
})

test('icons follow their list, and an equal poll changes nothing in the page', () => {
  const { canvas, container, cell } = openCanvas(drawingOf(shape('a', [100, 50])))
  const [alarm, defrost] = [getAlarmIconSvg(), getDefrostIconSvg()]
  const poll = (svgIcons?: string[]) => {
    // The selected state wins over the given background: the fill becomes white, not #0f0.
    canvas.setTextsInGraph([
      text('a', '4', { svgIcons, isCellSelected: true, backgroundColor: '#0f0' }),
    ])
    return cell('a').children.map((icon) => [icon.geometry?.x, styleTextOf(icon)])
  }
  const at = (x: number, svg: string) => [x, `${SVG_IMAGE_STYLE_PREFIX}${svg};`]
  // Icons are 20 wide with a gap of 5, placed leftwards from the label's edge: the first at -20,
  // the second at -20 - 5 - 20 = -45.
  expect(poll([alarm, defrost])).toEqual([at(-20, alarm), at(-45, defrost)])
  // An icon's style also holds a picture, yet it must not be taken for the background.
  expect(canvas.getBackgroundCell()).toBeUndefined()
  expect(styleEntryOf(cell('a'), 'fillColor')).toBe('white')

  const observer = new MutationObserver(() => {})
  observer.observe(container, { subtree: true, childList: true, attributes: true })
  poll([alarm, defrost])
  // `takeRecords` hands over pending changes at once, so there is no need to wait for the
  // observer's callback.
  expect(observer.takeRecords()).toEqual([])
  expect(poll([alarm])).toEqual([at(-20, alarm)])
  expect(poll()).toEqual([])
})

test('icons grow with a text that is larger than usual', () => {
  const { canvas, cell } = openCanvas(drawingOf(shape('a', [100, 50])))
  const svgIcons = [getAlarmIconSvg(), getDefrostIconSvg()]
  const places = () =>
    cell('a').children.map(({ geometry }) => [geometry?.x, geometry?.width, geometry?.height])
  // Above 14 the icons scale with the font: 56 is four times 14, so 20 becomes 80 and the gap 20,
  // which puts the second at -80 - 20 - 80 = -180. Below 14 they stay at 20.
  for (const [fontSize, expected] of [
    [
      '8',
      [
        [-20, 20, 20],
        [-45, 20, 20],
      ],
    ],
    [
      '56',
      [
        [-80, 80, 80],
        [-180, 80, 80],
      ],
    ],
  ] as const) {
    canvas.setTextsInGraph([text('a', '4', { svgIcons, fontSize })])
    expect(places()).toEqual(expected)
  }
  // Fourteen steps up from 56 give 70, five times 14. The icons are then 100 wide with a gap of
  // 25, hence -225. They have to follow a font step without a new poll.
  for (let step = 0; step < 14; step++) canvas.changeFontSize(true, [])
  expect(places()[1]).toEqual([-225, 100, 100])
})

test('a font step goes into the rule, starts from 14 and stops at 1', () => {
  const { canvas, cell } = openCanvas(
    drawingOf(shape('a', [0, 0]), shape('b', [0, 99], 'fontSize=1')),
  )
  const rules = new Rules()
  // This rule has no mapping, so the font step must get past it to the one that belongs to "a".
  rules.addRule('unmapped')
  const rule = rules.addRule('a')
  rule.mappings.addMapping().setShapeIdentifier('a')
  const sizes = () => ['a', 'b'].map((id) => styleEntryOf(cell(id), 'fontSize'))
  canvas.changeFontSize(false, rules.getRules())
  // Cell "a" has no size of its own and counts as 14, so it goes to 13. Cell "b" is already at 1
  // and stays there.
  expect(sizes()).toEqual(['13', '1'])
  canvas.changeFontSize(true, rules.getRules())
  expect([...sizes(), rule.getStyles().fontSize]).toEqual(['14', '2', '14'])
})

test('a background goes behind the cells, and a later one replaces it', () => {
  const { canvas } = openCanvas(drawingOf(shape('a', [0, 0])))
  // The widths in drawing order: the background comes first, as 600 or 30, and the shape "a" is
  // the 100.
  const layer = () => canvas.graph.layers[0]?.children.map(({ geometry }) => geometry?.width)
  canvas.setBackgroundImage(PICTURE, 600, 400).applyGraph()
  expect(layer()).toEqual([600, 100])
  // The last argument keeps the geometry, so the picture changes while the width stays 600 and the
  // given 30 by 20 is ignored.
  canvas.setBackgroundImage('data:image/svg+xml,AAAA', 30, 20, true)
  expect([layer(), canvas.getGraphXml().includes('svg+xml,AAAA"')]).toEqual([[600, 100], true])
  canvas.setBackgroundImage(PICTURE, 30, 20)
  expect(layer()).toEqual([30, 100])
  // One undo for each of the three pictures; the last also removes the cell that the first picture
  // had inserted.
  canvas.undo().undo().undo()
  expect(layer()).toEqual([100])
})

// A drawing 1600 wide in 800 pixels ends near half size, and an empty one at 3. With a width of 0
// no fit can be worked out, so the 1.2 from `zoomIn` stays.
test.each([
  ['an empty drawing', [], 800, 3],
  ['a drawing twice as wide', [shape('a', [-300, 70, 1600, 100], 'strokeColor=none')], 800, 0.497],
  ['a container without room', [shape('a', [0, 0, 1600, 100])], 0, 1.2],
])('fitting %s', (_, cells, width, scale) => {
  const { canvas, container } = openCanvas(drawingOf(...cells))
  container.style.width = `${width}px`
  const { view } = canvas.zoomIn().applyGraph().graph
  expect(view.scale).toBeCloseTo(scale, 2)
  // 400 is the middle of the 800 pixels; without a width there is no middle to check.
  if (width) expect(view.getGraphBounds().getCenterX()).toBeCloseTo(400, 0)
})

test('a drawing that is loaded fitted is drawn once', () => {
  const { canvas, container } = openCanvas(drawingOf())
  canvas.setContent(drawingOf(shape('a', [0, 0, 1600, 900]), shape('wide-text', [0, 50, 20])), {
    isFitted: true,
  })
  // Taken before `applyGraph`. If that call drew the cells again, this element would have been
  // replaced and no longer be in the page.
  const text = container.querySelector('text')
  const { view } = canvas.applyGraph().graph
  expect([text?.isConnected, view.scale.toFixed(2)]).toEqual([true, '0.49'])
})

test('the hook replaces its canvas with the drawing, and tells of one that cannot be read', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Written on each render, so the polls below see what the hook returned last.
  let latest: ReturnType<typeof useGraphCanvas> | undefined
  function Screen({ xml }: { xml: string }) {
    const ref = useRef(null)
    latest = useGraphCanvas(ref, { xml, lock: false })
    return <div ref={ref} style={{ height: 300 }} />
  }
  // Strict mode runs the effects of a new component twice in development, so a canvas that is not
  // cleaned up would show as a second svg.
  const screen = (xml: string) => (
    <StrictMode>
      <Screen xml={xml} />
    </StrictMode>
  )
  const { container, rerender } = await render(screen(drawingOf(shape('first', [0, 0]))))
  await expect.poll(() => latest?.graph?.getCell('first')).toBeTruthy()
  const first = latest?.graph as GraphCanvas
  // The spy is on the replaced canvas: a key listener that it left behind would call this.
  const undo = vi.spyOn(first, 'undo')

  await rerender(screen(drawingOf(shape('second', [0, 0]))))
  await expect.poll(() => container.textContent).toBe('second')
  await userEvent.keyboard('z')
  expect(undo).not.toHaveBeenCalled()
  // A screen's effect may come before it has heard of the new canvas.
  first
    .setTextsInGraph([text('first', 'late')])
    .setContent(FOREIGN)
    .applyGraph()
  expect([container.textContent, container.querySelectorAll('svg').length]).toEqual(['second', 1])

  // The empty drawing in between clears the error, so the second damaged text cannot pass on the
  // error of the first.
  for (const damaged of ['<mxGraphModel><root>', '§ no drawing']) {
    await rerender(screen(damaged))
    await expect.poll(() => latest?.error).toBeTruthy()
    await rerender(screen(''))
    await expect.poll(() => latest?.error).toBeUndefined()
  }
  vi.restoreAllMocks()
})
