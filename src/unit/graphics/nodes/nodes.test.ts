/*
 * Checks how a stored drawing, a graph model or a list of nodes, becomes the nodes on screen, and
 * how the rules that go with it are made. The first tests read drawings with drawingToNodes, then
 * compare the two label builders on the same values. The later ones go through the rule functions:
 * records of a file matched to mappings, looks copied from nodes to rules, and rules for dropped
 * points. Rules and nodes meet in the shape identifier, which has to equal a node's id.
 */
import { expect, test } from 'vitest'
import { POINT_LABEL_STYLE, SVG_IMAGE_STYLE_PREFIX } from '../drawing/styles'
import type { ProjectDataPoint } from '../formats/projectDataPoint'
import type { DisplayRecord } from '../model/Display'
import { Rule, type RuleStyles, Rules } from '../model/Rules'
import { View } from '../model/View'
import {
  copyRules,
  createLocalRuleForPoint,
  createRuleForPoint,
  createUnitFileRuleForPoint,
  dataPointsToLocalRules,
  dataPointsToRules,
  findRuleByShapeId,
} from '../points/pointRules'
import { drawingToNodes } from './buildNodes'
import { buildCellLabel, buildNodeLabel } from './labels'

/**
 * Gives one key a text of its own, so that a translated word can be told from a key passed through
 * unchanged.
 */
const t = (key: string) => (key === 't128' ? 'Off' : key)
const ALL = { assetName: true, parameterName: true, unit: true, address: true }
const showing = (display: DisplayRecord) => new Rule('').import({ display })

test('a graph model gives its picture and labels as nodes, and nothing else', () => {
  // A size of '0' and an empty background count as not set: the node below gets '12' and
  // '#ffffff', while the given colour stays.
  const rule = new Rule('').import({
    mappings: { mappings: [{ shapeIdentifier: 'live' }] },
    styles: { fontSize: '0', color: '#123456', backgroundColor: '' },
  })
  // Only the picture, the cell that the rule names and the one in the point label style become
  // nodes. The line, the ellipse and the group have no node, and the icon inside 'unknown' gets
  // none of its own.
  const drawing = `<mxGraphModel><root><mxCell id="0"/><mxCell id="1" parent="0"/>
    <mxCell id="plan" style="shape=image;image=x"/>
    <mxCell id="live" value="Dairy"><mxGeometry x="4.5" y="?" width="90" height="40"/></mxCell>
    <mxCell id="line" style="edgeStyle=none"/><mxCell id="shape" style="ellipse" value="Till"/>
    <mxCell id="group" vertex="1"><mxGeometry x="20" y="30"/></mxCell>
    <mxCell id="unknown" style="${POINT_LABEL_STYLE}" value="Till" vertex="1" parent="group">
    <mxGeometry x="1" y="2"/></mxCell><mxCell style="${SVG_IMAGE_STYLE_PREFIX}AA" parent="unknown">
    <mxGeometry x="-20"/></mxCell>
    </root></mxGraphModel>`

  const picture = { label: '', base64Image: 'shape=image;image=x' }
  const look = { fontSize: '12', color: '#123456', backgroundColor: '#ffffff', width: '90' }
  // No rule names this cell, so its stored value 'Till' gives way to 'N/A'.
  const unknown = { selectable: true, data: { label: 'N/A' } }
  // The array must have exactly three entries, though each may have further fields. The unreadable
  // y becomes 0, and 'unknown' adds the place of its group to its own: 20 + 1 = 21 and 30 + 2 =
  // 32.
  expect(drawingToNodes(drawing, [rule], true, t)).toMatchObject([
    { id: 'plan', zIndex: 0, draggable: false, selectable: true, data: picture },
    { position: { x: 4.5, y: 0 }, selectable: false, data: { label: 'Dairy', ...look } },
    { id: 'unknown', zIndex: 1001, draggable: true, position: { x: 21, y: 32 }, ...unknown },
  ])
})

test('a node list keeps its fields, and forgets the state of the editor that saved it', () => {
  // Every flag here is the opposite of what a view at rest should have, except that the picture
  // stays selectable.
  const editing = { selected: true, draggable: true, selectable: true }
  const stored = [
    { ...editing, id: 'plan', data: { base64Image: 'x' } },
    { ...editing, id: 'live', width: 80, data: { isNewlyAdded: true, configurable: true } },
  ]
  const resting = { selected: false, draggable: false }
  const data = { isNewlyAdded: false, configurable: false }
  expect(drawingToNodes(JSON.stringify(stored), [], false, t)).toMatchObject([
    { ...resting, selectable: true },
    { ...resting, selectable: false, width: 80, data },
  ])
})

const LIVE = { assetName: 'Dairy', name: 'Air', value: '0', valueWithUnits: '0 °C', address: '12' }

// The builders differ when a value is lacking. With units asked for and only '3' known, the node
// falls back to the bare value, but the cell reads 'Off'. With nothing known, the cell also leaves
// out the address, so it has three lines and not four.
test.each([
  [ALL, LIVE, 'Dairy\nAir\n0 °C\n12', 'Dairy\nAir\n0 °C\n12'],
  [{}, LIVE, '0', '0'],
  [{ unit: true }, { value: '3' }, '3', 'Off'],
  [ALL, {}, 'Off\nOff\nOff\nOff', 'Off\nOff\nOff'],
])('showing %j of %j', (display, live: Partial<typeof LIVE>, ofNode, ofCell) => {
  // The cell builder takes the device name and the text with units from other fields than the node
  // builder, and the address as an argument.
  const point = { ...live, deviceName: live.assetName, _: live.valueWithUnits }
  expect(buildNodeLabel(showing(display), live, t)).toBe(ofNode)
  expect(buildCellLabel(showing(display), point, live.address, t)).toBe(ofCell)
})

test('two labels of one point each keep their own look', () => {
  // Points with the same paramId are handed out in order: 'first' takes the size of 20, 'second'
  // that of 0. The point between them has no paramId, so no mapping takes it.
  const points = [
    { paramId: 'a', iSize: 20, iUnits: 1, iColor: '#ff0000' },
    { iSize: 1 },
    { paramId: 'a', iSize: 0, iAddress: 1 },
  ] as ProjectDataPoint[]
  const mappings = ['first', 'second'].map((cellId) => ({ cellId, paramId: 'a' }))

  expect(dataPointsToRules(mappings, points)).toMatchObject([
    { styles: { fontSize: '20', color: '#ff0000' }, display: { unit: true, address: false } },
    { styles: { fontSize: '0' }, display: { unit: false, address: true } },
  ])
  // Here iSize is only a code, zero or not: 20 picks the second size of the pair and 0 the first.
  // That gives '12' and '8' on newer units, '16' and '12' on older ones.
  const sizesOn = (isNewer: boolean) =>
    dataPointsToLocalRules(mappings, points, isNewer).map(({ styles }) => styles.fontSize)
  expect([...sizesOn(true), ...sizesOn(false)]).toEqual(['12', '8', '16', '12'])
})

test('a rule that was stored without a look has that of its node', () => {
  const look = { fontSize: '48', color: '#ffffff', backgroundColor: '#003366' }
  const node = (id: string) => ({ id, data: { ...look, label: '4 °C' } })
  // Without styles a rule counts as stored without a look, which is what makes copyRules search
  // the node list.
  const rule = (id: string, styles?: RuleStyles) => ({
    mappings: { mappings: [{ shapeIdentifier: id }] },
    styles,
  })
  const view = new View('').importView({
    xml: JSON.stringify([node('copied'), node('own'), { id: 'bare' }]),
    rules: [rule('copied'), rule('own', { fontSize: '8' }), rule('bare'), rule('gone')],
  })
  const looksOf = (rules: Rules) => rules.getRules().map(({ styles }) => styles)
  // Only 'copied' is filled in, and without the label of its node. 'own' has a style already,
  // 'bare' has a node without a look, and 'gone' has no node.
  expect(looksOf(copyRules(view))).toEqual([look, { fontSize: '8' }, {}, {}])
  // The looks go to the copy only; the rules of the view itself must stay as they were.
  expect(looksOf(view.rules)).toEqual([{}, { fontSize: '8' }, {}, {}])
})

test('a dropped point gets a rule that fits the kind of view', () => {
  const view = { rules: new Rules() }
  const point = { id: 'generic_0-16-12', name: 'Air', paramIndex: 7 }
  // All three add to the same view, so each rule has to be found again by the id that was returned
  // for its label.
  const made = [
    createRuleForPoint(view, point),
    createUnitFileRuleForPoint(view, point),
    createLocalRuleForPoint(view, point, true),
  ]

  // The first function does not pass on the index of the point, so 7 becomes 0; the other two keep
  // it.
  expect(made.map(({ id }) => findRuleByShapeId(view.rules.getRules(), id))).toMatchObject([
    { name: 'Air', dataSource: { sourceId: point.id, paramIndex: 0 }, display: { address: true } },
    { dataSource: { paramIndex: 7 }, styles: { fontSize: '12', color: '#000000' } },
    { dataSource: { paramIndex: 7 }, styles: { fontSize: '8' }, display: { assetName: true } },
  ])
})
