/*
 * Checks that a label built from live news shows no stored reading, that a controller's address
 * does not depend on where its place comes from, and that font sizes stay within the range on
 * offer. The translation function returns its key, so `t128` in an expected label is the offline
 * text.
 */
import { expect, test } from 'vitest'
import { Rule } from '../model/Rules'
import { buildGraphNode, stepFontSizes } from './buildNodes'
import { type PointNews, type PointPlace, toLiveNodeData } from './liveNodes'

const t = (key: string) => key
const id = 'misc_12-2-4-0-0-1-3'
const rule = new Rule('Air').import({
  dataSource: { sourceId: id },
  display: { assetName: true, unit: true, address: true },
})
/**
 * Carries a full old reading, so that a part of it leaking into the result would fail the
 * comparison.
 */
const stored = {
  ...buildGraphNode({ cell: {}, isEditMode: false, t }).data,
  ...{ label: 'Dairy\n88.8 °C', assetName: 'Dairy', value: '88.8', alarm: {}, defrost: 1 },
}
const state = { id, deviceName: 'Dairy 1', value: '0', _: '0 °C' }

// The stored name 'Dairy' stays until a state brings 'Dairy 1'. The awaited label is empty because
// the stored node is not newly added and so has no waiting text.
test.each<[string, Partial<PointNews>, string]>([
  ['awaited', { rule, isAwaited: true }, ''],
  ['offline', { rule }, 'Dairy\nt128'],
  ['live before its device is found', { rule, state }, 'Dairy 1\n0 °C'],
  ['live', { rule, state, place: { node: '4', device: { addr: '12-4' } } }, 'Dairy 1\n0 °C\n12-4'],
  ['without a rule', {}, 'N/A'],
])('a label that is %s shows nothing of the stored reading', (_, news, label) => {
  expect(toLiveNodeData(stored, { isAwaited: false, ...news }, t)).toMatchObject({
    label,
    value: news.state?.value ?? '',
    host: news.rule ? '12' : '',
    alarm: null,
    defrost: 0,
    isNewlyAdded: Boolean(news.isAwaited),
  })
})

test("a controller's address is the same whether its place comes from a list of points or of devices", () => {
  const controller = new Rule('').import({
    dataSource: { sourceId: 'generic_0-16-28-0-0-0-0-0-0-0-1-2532' },
  })
  const places: PointPlace[] = [
    { node: '28', device: { node: '28' } },
    { device: { addr: '00-28', node: '28' } },
  ]
  const addresses = places.map(
    (place) => toLiveNodeData(stored, { rule: controller, place, isAwaited: false }, t).address,
  )
  expect(addresses).toEqual(['28', '28'])
})

test('each label steps its text size within 8 and 60', () => {
  const rules = ['8', '58', '60'].map((size) => new Rule('').setStyles('fontSize', size))
  const sizes = () => rules.map(({ styles }) => styles.fontSize)
  // A step down from 8 would give 6, so the first label stays at 8 and the next line takes it to
  // 10.
  stepFontSizes(rules.slice(0, 1), false)
  stepFontSizes(rules, true)
  expect(sizes()).toEqual(['10', '60', '60'])
})
