import { expect, test, vi } from 'vitest'
import { isDeepEqual } from './equality'

const withoutPrototype = (fields: object) => Object.assign(Object.create(null), fields)
const shared = { a: 1 }

test.each<[string, unknown, unknown, boolean]>([
  ['members in another order', { a: 1, b: [{ c: 2 }] }, { b: [{ c: 2 }], a: 1 }, true],
  ['elements in another order', [1, 2], [2, 1], false],
  ['a longer list', [1], [1, 2], false],
  ['other keys without values', { a: undefined }, { b: undefined }, false],
  ['a list and a record', [], {}, false],
  ['not-a-number', [Number.NaN], [Number.NaN], true],
  ['a reply and its copy', withoutPrototype({ valueOf: '1' }), { valueOf: '1' }, true],
  ['maps', new Map([[1, { a: 1 }]]), new Map([[1, { a: 2 }]]), false],
  ['sets', new Set([1, 2]), new Set([2, 1]), true],
  ['bytes', Uint8Array.of(1, 2), Uint8Array.of(1, 3), false],
  ['the same time', new Date(5), new Date(5), true],
  ['a millisecond apart', new Date(5), new Date(6), false],
  ['patterns with other flags', /a/g, /a/i, false],
  ['elements of other owners', { $$typeof: 1, _owner: 1 }, { $$typeof: 1, _owner: 2 }, true],
  ['one record held twice', [shared, shared], [{ a: 1 }, { a: 1 }], true],
])('%s', (_, a, b, isEqual) => {
  expect(isDeepEqual(a, b)).toBe(isEqual)
  expect(isDeepEqual(b, a)).toBe(isEqual)
})

test('structures that refer to themselves are unequal, with a warning', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const [a, b]: [unknown[], unknown[]] = [[], []]
  a.push(a)
  b.push(b)

  expect(isDeepEqual(a, b)).toBe(false)
  expect(warn).toHaveBeenCalledOnce()
})
