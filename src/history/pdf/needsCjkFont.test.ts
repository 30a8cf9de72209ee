import { expect, test } from 'vitest'
import { needsCjkFont } from './needsCjkFont'

test.each([
  ['eng', { title: 'Łódź, Молоко, Ψύξη, -18 °C, −18 ℃, CO₂' }, false],
  ['chi', { title: 'Dairy' }, true],
  ['eng', { pages: [[['Dairy', undefined, '冷藏柜']]] }, true],
  [undefined, { rows: [{ name: 'ケース', unit: null }] }, true],
  ['eng', { title: 'Dairy（1）' }, true],
  ['eng', { title: 'Rack Ⅱ' }, true],
  ['eng', { title: 'Fish ≤ 2 °C' }, true],
])('in the language %s, %j needs the large font: %s', (language, data, isNeeded) => {
  expect(needsCjkFont(language, data)).toBe(isNeeded)
})
