import { expect, test, vi } from 'vitest'
import './olderBrowsers'

type Method = 'toReversed' | 'toSorted' | 'toSpliced' | 'with'

/** The engine's own, taken away before the import above runs. */
const own = vi.hoisted(() => {
  const { toReversed, toSorted, toSpliced, with: replaced } = Array.prototype
  const methods = { toReversed, toSorted, toSpliced, with: replaced }
  for (const name of Object.keys(methods)) Reflect.deleteProperty(Array.prototype, name)
  return methods
})

test.for<[name: Method, ...given: unknown[]]>([
  ['toReversed'],
  ['toSorted'],
  ['toSorted', (a: number, b: number) => b - a],
  ['toSorted', 'no function'],
  ['toSpliced'],
  ['toSpliced', 1],
  ['toSpliced', -1, undefined],
  ['toSpliced', 1, 1, 'a', 'b'],
  ['with', 1, 'a'],
  ['with', -3, 'a'],
  ['with', -0.5, 'a'],
  ['with', 3, 'a'],
  ['with', -4, 'a'],
])("%s does as the engine's own", ([name, ...given]) => {
  const added = Array.prototype[name]
  expect(added).not.toBe(own[name])
  expect(outcome(added, given)).toEqual(outcome(own[name], given))
})

test('a loop over an array does not come to them', () => {
  const keys: string[] = []
  for (const key in ['a']) keys.push(key)
  expect(keys).toEqual(['0'])
})

/** What comes back, or the kind of error, and what the list itself then holds. */
function outcome(method: Array<unknown>[Method], given: unknown[]) {
  const list = [10, 4, 9]
  try {
    return [Reflect.apply(method, list, given), list]
  } catch (error) {
    return [(error as Error).name, list]
  }
}
