/*
 * Scans the raw source text for quoted message keys and looks each one up in the English
 * catalogue.
 */
import { expect, test } from 'vitest'
import en from './en.json'

const sources = import.meta.glob<string>(
  ['/src/**/*.{ts,tsx}', '!**/*.test.*', '!/src/catalogue/**'],
  { query: '?raw', import: 'default', eager: true },
)

test('English has a text for every key that the code uses', () => {
  const uses = Object.entries(sources).flatMap(([file, source]) =>
    [...source.matchAll(/(?<=['"`])t\d+(?=['"`])/g)].map(([key]) => ({ file, key })),
  )

  // A scan that found nothing would let the next check pass.
  expect(uses).not.toEqual([])
  expect(uses.filter(({ key }) => !(key in en))).toEqual([])
})
