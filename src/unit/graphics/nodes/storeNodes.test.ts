/*
 * Checks the way back: a drawing is read into nodes, the nodes are changed as a user would, and
 * storeNodes writes the result. DRAWN has a text, a line and a group that the node graph cannot
 * show, so it must stay a graph model in which only the changed cells differ. A drawing without
 * such parts turns into a JSON list of nodes. The helpers build cells, describe edits as functions
 * on the node list, and compare texts line by line.
 */
import { expect, test } from 'vitest'
import { readDrawing } from '../drawing/drawing'
import { formatXml } from '../drawing/formatXml'
import { POINT_LABEL_STYLE, SVG_IMAGE_STYLE_PREFIX } from '../drawing/styles'
import { createBackgroundNode, type GraphNode } from '../model/graphNode'
import { Rule } from '../model/Rules'
import { buildGraphNode, drawingToNodes } from './buildNodes'
import { storeNodes } from './storeNodes'

const t = (key: string) => key
const rules = ['water', 'air'].map((shapeIdentifier) =>
  new Rule('').import({ mappings: { mappings: [{ shapeIdentifier }] } }),
)

/**
 * The place is relative to the parent, which is the ground layer '1' unless another is given.
 */
function cell(id: string, [x, y, width, height]: number[], style: string, parent = '1') {
  const place = `<mxGeometry x="${x}" y="${y}" width="${width}" height="${height}" as="geometry"/>`
  return `<mxCell id="${id}" value="${id}" style="${style}" vertex="1" parent="${parent}">${place}</mxCell>`
}

/**
 * Left open at the end, so that each test can add its own cells before closing the root.
 */
const PLAIN = [
  '<mxGraphModel grid="1"><root><mxCell id="0"/><mxCell id="1" value="Ground" parent="0"/>',
  cell('plan', [0, 0, 800, 600], 'shape=image;image=data:image/png,AA=='),
  cell('water', [10, 20, 90, 40], `${POINT_LABEL_STYLE};fontSize=14;`),
]
/**
 * Formatted beforehand the way storeNodes formats its result; otherwise even an unchanged drawing
 * would differ line by line. The last cell is a second layer, '3', which is where new labels go.
 */
const DRAWN = formatXml(
  [
    ...PLAIN,
    cell('title', [0, 0, 200, 30], 'text;html=1;fontStyle=1'),
    '<mxCell id="pipe" style="endArrow=none" edge="1" parent="1" source="water"><mxGeometry ',
    'relative="1" as="geometry"><mxPoint x="7" as="targetPoint"/></mxGeometry></mxCell>',
    cell('group', [300, 200.5, 100, 80], 'group'),
    cell('logo', [50, 0, 20, 20], `${SVG_IMAGE_STYLE_PREFIX}AA;`, 'group'),
    '<object id="air" label="Air" zone="B"><mxCell vertex="1" parent="group">',
    '<mxGeometry x="5" y="6" width="90" height="40" as="geometry"/></mxCell></object>',
    '<mxCell id="3" parent="0"/></root></mxGraphModel>',
  ].join(''),
)

type Edit = (nodes: GraphNode[]) => GraphNode[]

/**
 * Reads and stores with the same rules, since they decide which cells count as shown and which as
 * hidden.
 */
function edit(drawing: string, change: Edit) {
  return storeNodes(drawing, rules, change(drawingToNodes(drawing, rules, true, t)))
}

const changing =
  (changed: string, change: Partial<GraphNode>): Edit =>
  (nodes) =>
    nodes.map((node) => (node.id === changed ? { ...node, ...change } : node))
const without =
  (...ids: string[]): Edit =>
  (nodes) =>
    nodes.filter(({ id }) => !ids.includes(id))
const picture = createBackgroundNode('data:image/png,BB==', 40, 30)
/**
 * Built without a rule, so its label is 'N/A', the value expected in the stored cell.
 */
const dropped: GraphNode = {
  ...buildGraphNode({ cell: { id: 'new' }, isEditMode: true, t }),
  ...{ position: { x: 1, y: 2 }, width: 50, height: 18 },
}

/** Lines that went, and lines that came. */
function diff(before: string, after: string) {
  const [old, fresh] = [before, after].map((text) => text.split('\n').map((line) => line.trim()))
  // A line counts as lacking only if the other text has it nowhere, so the order of lines is not
  // compared.
  const lacking = (lines: string[] = [], others: string[] = []) =>
    lines.filter((line) => !others.includes(line))
  return [...lacking(old, fresh).map((line) => `- ${line}`), ...lacking(fresh, old)]
}

// Lines that went come first, then the new ones. 'air' starts at 300 + 5 = 305 and 200.5 + 6 =
// 206.5 on the canvas, so a move to 306 and 210.5 is stored as 6 and 10 within its group. The
// deleted 'water' is the source of the pipe and therefore stays as an empty box; its geometry line
// does not change.
test.each<[string, Edit, (string | RegExp)[]]>([
  ['no change', (nodes) => nodes, []],
  [
    'a label that was moved in its group',
    changing('air', { position: { x: 306, y: 210.5 } }),
    [/^- .*x="5" y="6"/, '<mxGeometry x="6" y="10" width="90" height="40" as="geometry"/>'],
  ],
  [
    'a label that was resized',
    changing('water', { style: { width: 120, height: 50.5 } }),
    [
      /^- .*"water"/,
      /^- .*x="10"/,
      /"water".*labelWidth="120" labelHeight="50.5"/,
      /"120".*"50.5"/,
    ],
  ],
  [
    'a deleted label, at which a line ends',
    without('water'),
    [
      /^- .*"water"/,
      '<mxCell id="water" style="fillColor=none;strokeColor=none;" parent="1" vertex="1">',
    ],
  ],
  [
    'a new label',
    (nodes) => [...nodes, dropped],
    [
      /^<mxCell id="new" vertex="1" parent="3" .* value="N\/A">$/,
      /width="50" height="18" x="1" y="2"/,
    ],
  ],
  [
    'another picture',
    changing('plan', { ...picture, id: 'plan' }),
    [/^- .*AA==/, /^- .*"800"/, /"plan" value="plan" style="[^"]*BB=="/, /width="40" height="30"/],
  ],
])('%s leaves all else in a drawing with shapes as it was', (_, change, lines) => {
  const stored = edit(DRAWN, change)
  expect(diff(DRAWN, stored)).toEqual(
    lines.map((line) => (typeof line === 'string' ? line : expect.stringMatching(line))),
  )
  // The next save begins with what this one has stored.
  expect(edit(stored, (nodes) => nodes)).toBe(stored)
})

test('shapes stay without any label, and a new picture lies behind them', () => {
  const bare = edit(DRAWN, () => [picture])
  const ids = [...bare.matchAll(/ id="([^"]*)"/g)].map(([, id]) => id)
  // 'plan', 'logo' and 'air' are gone, as no remaining cell needs them, but 'water' stays for the
  // pipe. The picture comes right after layer '1', and earlier cells are drawn further back.
  expect(ids).toEqual(['0', '1', picture.id, 'water', 'title', 'pipe', 'group', '3'])
})

test('a text keeps its place when the labels around it are deleted', () => {
  // The note lies in 'air', which lies in 'water', so keeping its place takes both boxes, not just
  // the nearest one.
  const nested = [
    ...PLAIN,
    cell('air', [5, 6, 40, 20], POINT_LABEL_STYLE, 'water'),
    cell('note', [1, 2, 9, 9], 'text', 'air'),
    '</root></mxGraphModel>',
  ]
  const { cells } = readDrawing(edit(nested.join(''), without('water', 'air')))
  // Skips the two root cells and the picture, which this edit leaves alone.
  expect(cells.slice(3).map(({ attributes }) => [attributes.id, attributes.parent])).toEqual([
    ['water', '1'],
    ['air', 'water'],
    ['note', 'air'],
  ])
})

test('a drawing that the node graph shows whole becomes a list of nodes', () => {
  // An icon inside a label is shown as part of it, so it does not count as hidden and the drawing
  // can become a list.
  const icon = cell('icon', [-20, 0, 20, 20], `${SVG_IMAGE_STYLE_PREFIX}AA;`, 'water')
  const plain = `${PLAIN.join('')}${icon}</root></mxGraphModel>`
  expect(JSON.parse(edit(plain, without('plan')))).toMatchObject([{ id: 'water' }])
  // Without nodes the result is an empty text, not an empty JSON list, and the same holds for a
  // drawing that was a list already.
  expect(edit(plain, () => [])).toBe('')
  expect(edit('[{"id":"water","data":{}}]', without('water'))).toBe('')
})
