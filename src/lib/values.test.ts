import { afterEach, expect, test, vi } from 'vitest'
import { addDays, addUtcDays, fromUtcDate, toUtcDate } from './dates'
import { withErrorHandling } from './errorHandling'
import { NETWORK_PATTERNS } from './network'
import { compareLocaleInsensitive, compareValues, padValue } from './text'
import { collectTreeIds, findTreeItemById } from './trees'
import { compareDottedVersions, getLowerVersion } from './versions'

afterEach(() => {
  vi.unstubAllEnvs()
})

test.each([
  ['G08.091', 'G08.045', 'G08.045'],
  ['G08.9', 'G08.10', 'G08.9'],
  ['G08.045', 'G08.045.1', 'G08.045'],
  ['G08.045.1', 'G08.045', 'G08.045'],
  ['G08.45', 'G08.045', 'G08.045'],
  ['G08.x.1', 'G08.045.2', 'G08.x.1'],
  ['', 'G10.010', 'G10.010'],
  ['G10.010', undefined, 'G10.010'],
])('the lower of %j and %j is %j', (a, b, lower) => {
  expect(getLowerVersion(a, b)).toBe(lower)
})

test.each([
  ['4.1.9', -1],
  ['4.2', 0],
  ['4.10.0', 1],
  ['', undefined],
])('%j against 4.2.0 is %s', (version, order) => {
  expect(compareDottedVersions(version, '4.2.0')).toBe(order)
})

test.each([
  ['IP', ['10.0.0.5', '010.000.255.09'], ['10.0.0.256', '10.0.0', '10.0.0.5:80', '10x0.0.5']],
  ['PORT', ['0', '0080', '10000', '65535'], ['', '00080', '65536', '80 ']],
] as const)('the pattern %s', (name, good, bad) => {
  const passes = (text: string) => NETWORK_PATTERNS[name].test(text)
  expect([...good, ...bad].filter(passes)).toEqual(good)
})

test('calendar days stay the same day west of Greenwich, also when the clocks change', () => {
  vi.stubEnv('TZ', 'America/New_York')
  const evening = new Date(2024, 2, 9, 23, 30)

  expect(toUtcDate(evening).toISOString()).toBe('2024-03-09T00:00:00.000Z')
  expect(fromUtcDate(toUtcDate(evening))).toEqual(new Date(2024, 2, 9))
  expect(addDays(evening, 2)).toEqual(new Date(2024, 2, 11))
  expect(addUtcDays(new Date('2024-01-31'), -31)).toEqual(new Date('2023-12-31'))
})

test('texts sort as their locale does, whatever their case', () => {
  expect(compareLocaleInsensitive('éCLAIR', 'Eclair', 'en')).toBe(0)
  expect(compareLocaleInsensitive('Århus', 'Berlin', 'en')).toBeLessThan(0)
  expect(compareLocaleInsensitive('Århus', 'Berlin', 'da')).toBeGreaterThan(0)
})

test.each([
  [
    compareLocaleInsensitive,
    ['10.0.0.9', '10.0.0.10', 'Kühlregal 1', 'Kühlregal 2', 'Kühlregal 10'],
  ],
  [compareValues, ['-', '-22 °C', '-3 °C', '3.25 bar', '3.3 bar', '12 K', '1,013 mbar', 'Open']],
])('numbers in texts sort as numbers', (compare, texts) => {
  expect(texts.toReversed().sort((a, b) => compare(a, b, 'de'))).toEqual(texts)
})

test('zero is padded, a missing value is not', () => {
  const pad = (value?: string | number) => padValue({ value, padString: '0', targetLength: 2 })
  expect([5, 0, 123, '', undefined].map(pad)).toEqual(['05', '00', '123', null, null])
})

test('a tree is walked with each node before its children', () => {
  type Node = { id: string; items?: Node[] }
  const tree: Node[] = [{ id: 'a', items: [{ id: 'b', items: [{ id: 'c' }] }] }, { id: 'd' }]
  expect(collectTreeIds(tree)).toEqual(['a', 'b', 'c', 'd'])
  expect(findTreeItemById('c', tree)).toEqual({ id: 'c' })
})

test('a handled failure yields the last result, a given value, or the failure', async () => {
  const onError = vi.fn()
  const parse = (text: string): unknown => JSON.parse(text)
  const lenient = withErrorHandling(parse, onError)

  expect([await lenient('{'), await lenient('1'), await lenient('{')]).toEqual([undefined, 1, 1])
  expect(await withErrorHandling(parse, onError, { returns: 0 })('{')).toBe(0)
  await expect(withErrorHandling(parse, onError, { shouldPropagate: true })('{')).rejects.toThrow()
  expect(onError).toHaveBeenCalledTimes(4)
})
