/*
 * Checks the text and icons of a label whose point is awaited, offline, in alarm, clicked or being
 * edited. Each case overrides some of the shared sources and names what it expects. The second
 * rule has no shape, so the single expected entry also shows that such a rule gives no update.
 */
import { expect, test } from 'vitest'
import type { AlarmRecord } from '@/unit/alarms/alarms'
import { buildRules } from '@/unit/graphics/points/pointRules'
import type { LivePointState } from '@/unit/graphics/values/pointStates'
import {
  getAlarmIconSvg,
  getDefrostIconSvg,
  getLoadingIconSvg,
} from '../../core/viewer/statusIcons'
import { buildLabelTexts, getViewLook } from './labelTexts'

const RULES = buildRules([
  {
    dataSource: { sourceId: 'air' },
    mappings: { mappings: [{ shapeIdentifier: 'label' }] },
    display: { unit: true, address: true },
    // As a unit's file has it for a label without a size.
    styles: { fontSize: '0' },
  },
  { name: 'Without a label', dataSource: { sourceId: 'air' } },
]).getRules()
const MARKED: LivePointState = { id: 'air', value: '4', _: '4 °C', defrost: 1 }
const LIVE = '4 °C\n12'

test.for([
  ['awaited', { isAwaited: () => true }, '', [getLoadingIconSvg()]],
  ['offline', {}, 't128', [getAlarmIconSvg()]],
  ['in alarm and defrost', { point: MARKED }, LIVE, [getAlarmIconSvg(), getDefrostIconSvg()]],
  [
    'clicked',
    { point: MARKED, selectedId: 'label' },
    LIVE,
    [getAlarmIconSvg(true), getDefrostIconSvg(true)],
  ],
  ['edited', { point: MARKED, isEditMode: true }, LIVE, []],
] as const)('the label of a point that is %s', ([, state, value, svgIcons]) => {
  const texts = buildLabelTexts(RULES, {
    points: new Map('point' in state ? [['air', state.point]] : []),
    alarms: new Map([['air', {} as AlarmRecord]]),
    // These are the defaults; a case's own state is spread after them and replaces what it names.
    isAwaited: () => false,
    addressOf: () => '12',
    lookOf: getViewLook,
    isEditMode: false,
    // Returns the key itself, which is why the offline case expects 't128'.
    t: (key) => key,
    ...state,
  })
  const isCellSelected = 'selectedId' in state
  // The rule's size '0' is not above zero, so `getViewLook` puts in the default, '14'.
  expect(texts).toEqual([{ cellId: 'label', fontSize: '14', value, svgIcons, isCellSelected }])
})
