import { expect, test } from 'vitest'
import en from './en.json'

const catalogues = import.meta.glob<Record<string, string>>('./*.json', {
  import: 'default',
  eager: true,
})
const english: Record<string, string> = en

const placeholders = (text: string) => (text.match(/\{\{.*?\}\}/g) ?? []).sort().join()

// A key that a language lacks is no fault: English fills the gap, and `npm run texts` lists it.
test.each(Object.entries(catalogues))('%s fits English, text by text', (_, texts) => {
  const misfits = Object.entries(texts).filter(([key, text]) => {
    const original = english[key]
    return original === undefined || !text.trim() || placeholders(text) !== placeholders(original)
  })
  expect(misfits).toEqual([])
})
