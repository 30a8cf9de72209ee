import { readFileSync } from 'node:fs'
import { deflateRawSync } from 'node:zlib'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startPageServer } from '../../../../simulator/http/pages'
import { createBackgroundNode, type GraphNode } from '../model/graphNode'
import { View } from '../model/View'
import { buildGraphModelXml } from './buildGraphModelXml'
import { cellIdOf, cellValueOf, readDrawing, writeDrawing } from './drawing'
import { isEncodedGraphXml } from './encoding'
import { formatXml } from './formatXml'
import { GraphModelHelper } from './GraphModelHelper'
import { writeNodeGraphModelXml } from './nodeGraphModel'
import { toShortDataUrl } from './styles'

const STUB = readFileSync('public/scada-view-image-extractor-stub-img.png').toString('base64')
const LOCKED = 'shape=image;selectable=0;connectable=0;editable=0;movable=0;image='

const model = (cells: string) => `<mxGraphModel><root>${cells}</root></mxGraphModel>`
const wrap = (content: string) => `<mxfile><diagram id="d">${content}</diagram><diagram/></mxfile>`
const pack = (text: string) => deflateRawSync(encodeURIComponent(text)).toString('base64')

const FOREIGN = [
  '<mxGraphModel dx="5"><root><mxCell id="0"/>',
  '<mxCell id="p" style="image=data:image/png,AA==;"><mxGeometry x="1.50" as="geometry"/></mxCell>',
  '<object id="w" label="Kühlraum" tooltip="a &lt; b"><mxCell vertex="1" parent="0"/></object>',
  '<mxCell id="007" value="007&#xA;  /> xmlns=&quot;x&quot; -->" edge="1">',
  '<mxGeometry relative="1" as="geometry"><mxPoint x="1" as="sourcePoint"/>',
  '<Array as="points"><mxPoint x="2"/></Array><mxPoint x="3" as="targetPoint"/></mxGeometry>',
  '<Note as="value">a &amp; b</Note></mxCell></root></mxGraphModel>',
].join('')

test.each([
  ['plain', FOREIGN, false],
  ['pretty-printed', `<?xml version="1.0"?>\n${formatXml(FOREIGN)}`, false],
  ['file-wrapped', wrap(FOREIGN), false],
  ['compressed', pack(FOREIGN), true],
  ['compressed and file-wrapped', wrap(`\n  ${pack(FOREIGN)}\n`), true],
])('a %s drawing is written back without loss', (_, text, isEncoded) => {
  const drawing = readDrawing(text)

  expect(isEncodedGraphXml(text)).toBe(isEncoded)
  expect(writeDrawing(drawing)).toBe(FOREIGN)
  expect(drawing.cells.slice(2).map((cell) => [cellIdOf(cell), cellValueOf(cell)])).toEqual([
    ['w', 'Kühlraum'],
    ['007', '007\n  /> xmlns="x" -->'],
  ])
})

test.each([FOREIGN.slice(0, -9), pack(FOREIGN).slice(0, 40), pack('<svg/>'), '[{"id":1}]'])(
  'a damaged or foreign text is no drawing (%#)',
  (text) => expect(() => readDrawing(text)).toThrow(),
)

test.each([
  ['<a> <b/><c>text</c><d></d></a>', undefined, '<a>\n\t<b/>\n\t<c>text</c>\n\t<d></d>\n</a>'],
  ['<?xml v="1"?><a><!-- <b> --><b/></a>', 2, '<?xml v="1"?>\n<a>\n  <!-- <b> -->\n  <b/>\n</a>'],
  ['<a xmlns="u"><b/></a>', '2', '<a\n    xmlns="u">\n    <b/>\n</a>'],
  ['</a><b><c/></b>', '..', '</a>\n<b>\n..<c/>\n</b>'],
])('pretty-prints %s', (text, indent, pretty) => {
  expect(formatXml(text, indent)).toBe(pretty)
})

test('a drawing is built from points, over a picture of its true size', async () => {
  const value = [
    { x: 5, y: 6, name: '<Dairy>', host: 0, iColor: undefined, paramId: 'p' },
    { x: 7, y: 8 },
    { x: 9, y: 0, name: '', paramId: 'p' },
  ]
  const { xml, mappings, cellIds } = await buildGraphModelXml(
    { value, backgroundImage: STUB },
    true,
  )
  const [, , picture, ...labels] = readDrawing(xml).cells

  expect(picture?.attributes.style).toContain(`;image=data:image/jpeg,${STUB};`)
  expect(picture?.geometry?.attributes).toMatchObject({ width: '210', height: '30' })
  expect(xml).toContain(
    `vertex="1" parent="1" id="${cellIds[0]}" value="&lt;Dairy>" host="0" paramId="p">` +
      '<mxGeometry x="5" y="6" width="90" height="40" as="geometry"/>',
  )
  expect(labels.map(cellValueOf)).toEqual(['<Dairy>', 'N/A', ''])
  expect(mappings).toEqual([0, 2].map((at) => ({ cellId: cellIds[at], paramId: 'p' })))

  expect((await buildGraphModelXml({})).xml).toBe(
    model('<mxCell id="0"/><mxCell id="1" parent="0"/>'),
  )
  await expect(buildGraphModelXml({ backgroundImage: btoa('no picture') })).rejects.toThrow()
})

test('a background is replaced, but never added', () => {
  const helper = new GraphModelHelper()
  const image = toShortDataUrl('data:image/svg+xml;charset=utf-8;base64,Qg==')
  const replace = (xml: string, keepsGeometry: boolean) => {
    const changed = helper.setBackgroundImage(
      helper.createModelFromXml(xml),
      image,
      8,
      9,
      keepsGeometry,
    )
    return changed && helper.transformModelIntoXml(changed)
  }
  const kept = FOREIGN.replace('image=data:image/png,AA==;', `${LOCKED}data:image/svg+xml,Qg==`)

  expect(replace(FOREIGN, true)).toBe(kept)
  expect(replace(FOREIGN, false)).toBe(kept.replace('x="1.50"', 'x="0" y="0" width="8" height="9"'))
  expect(replace(model('<mxCell id="0"/>'), false)).toBe(false)
})

test('nodes are written in two layers, all texts in the look of the second node', () => {
  const picture = { ...createBackgroundNode('data:image/png,AA==', 800, 600), id: 'p' }
  const text = (id: string, changes: object, data: object) =>
    ({ id, position: { x: 45.5, y: 0 }, width: 120, height: 40, ...changes, data }) as GraphNode
  const style =
    'rounded=1;whiteSpace=wrap;html=1;opacity=70;strokeColor=#000;strokeWidth=1;' +
    'fontSize=16;fillColor=#eee;fontColor=#111'

  const xml = writeNodeGraphModelXml([
    picture,
    text('a', {}, { fontSize: '16', backgroundColor: '#eee', label: 'A\n"B"', color: '#111' }),
    text('b', { width: 0 }, { label: '', color: '#f00' }),
    text('c', { position: { x: null, y: 1 } }, {}),
  ])

  expect(xml).toBe(`<mxGraphModel>
\t<root>
\t\t<mxCell id="0"/>
\t\t<mxCell id="1" parent="0"/>
\t\t<mxCell id="3" parent="0"/>
\t\t<mxCell id="p" vertex="1" style="${LOCKED}data:image/png,AA==" parent="1">
\t\t\t<mxGeometry width="800" height="600" x="0" y="0" as="geometry"/>
\t\t</mxCell>
\t\t<mxCell id="a" vertex="1" parent="3" style="${style}" value="A&#xA;&quot;B&quot;">
\t\t\t<mxGeometry width="120" height="40" x="45.5" y="0" as="geometry"/>
\t\t</mxCell>
\t\t<mxCell id="b" vertex="1" parent="3" style="${style}"/>
\t\t<mxCell id="c" vertex="1" parent="3" style="${style}"/>
\t</root>
</mxGraphModel>`)
})

test('pictures from the web are inlined, and a missing one becomes the mark beside the page', async () => {
  const host = await startPageServer({ folder: '.' })
  const folder = `${host.url('http:')}public/`
  vi.stubGlobal('location', { href: `${folder}index.html#/graphic-viewer/a` })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => {
    vi.unstubAllGlobals()
    return host.stop()
  })
  const styles = [
    `image=${folder}scada-view-image-extractor-stub-img.png;opacity=5`,
    'image=http://127.0.0.1:1/gone.png;opacity=5',
    'link=http://127.0.0.1:1/',
  ]
  const view = new View('')
  view.xml = model(styles.map((style) => `<mxCell style="${style}"/>`).join(''))

  await view.replaceUrlImagesWithBase64()

  expect(readDrawing(view.xml).cells.map((cell) => cell.attributes.style)).toEqual([
    `image=data:image/png,${STUB};opacity=5`,
    `image=data:image/png,${STUB};opacity=5;imageWidth=210;imageHeight=30;`,
    styles[2],
  ])
})
