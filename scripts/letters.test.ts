import { readFileSync } from 'node:fs'
import { create, type Font } from 'fontkit'
import { expect, test } from 'vitest'

const catalogues = import.meta.glob<Record<string, string>>('../src/runtime/messages/*.json', {
  import: 'default',
  eager: true,
})

const openFont = (path: string) => create(readFileSync(`node_modules/${path}`)) as Font
const has = (font: Font) => (letter: number) => font.hasGlyphForCodePoint(letter)
const noto = has(openFont('@expo-google-fonts/noto-sans/400Regular/NotoSans_400Regular.ttf'))
const notoCjk = has(
  openFont('@expo-google-fonts/noto-sans-sc/400Regular/NotoSansSC_400Regular.ttf'),
)

/** A browser takes a file for the letters of its range alone, whatever else it holds. */
const pageFaces = [
  ...readFileSync('src/design/foundation/theme/fonts.css', 'utf8').matchAll(
    /url\("(.*-400-normal.*)"\);\s*unicode-range:([^;]*)/g,
  ),
].map(([, path = '', rangeText = '']) => {
  const isInFile = has(openFont(path))
  const ranges = [...rangeText.matchAll(/U\+(\w+)(?:-(\w+))?/g)].map(([, from, to = from]) => ({
    from: Number(`0x${from}`),
    to: Number(`0x${to}`),
  }))
  return (letter: number) =>
    ranges.some(({ from, to }) => from <= letter && letter <= to) && isInFile(letter)
})

test.each(Object.entries(catalogues))('the fonts have every letter of %s', (path, texts) => {
  const all = Object.values(texts).join('').replaceAll('\n', '')
  const letters = [...new Set(all + all.toUpperCase())]
  const lackedBy = (fonts: ((letter: number) => boolean)[]) =>
    letters.filter((letter) => !fonts.some((draws) => draws(letter.codePointAt(0) ?? 0)))

  // On the page, Chinese is drawn with a typeface of the system.
  if (path.endsWith('zh.json')) expect(lackedBy([notoCjk, noto])).toEqual([])
  else expect({ page: lackedBy(pageFaces), pdf: lackedBy([noto]) }).toEqual({ page: [], pdf: [] })
})
