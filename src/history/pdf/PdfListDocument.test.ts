import { renderToBuffer } from '@react-pdf/renderer'
import { createElement } from 'react'
import { expect, test, vi } from 'vitest'
import { readPdf } from '../../../testing/readPdf'
import { registerFonts } from './fonts'
import { PdfListDocument } from './PdfListDocument'

vi.setConfig({ testTimeout: 60_000 })

const noto = 'node_modules/@expo-google-fonts/noto-sans/400Regular/NotoSans_400Regular.ttf'
registerFonts({ fontUrls: { noto, notoCjk: noto, roboto: noto }, usesCjkFont: false })

const numbered = (name: string, length: number) =>
  Array.from({ length }, (_, index) => `${name}${index}`)

async function write(pages: string[][][]) {
  const columns = [{ title: 'Name', width: '10%' }, { title: 'Cases' }]
  const document = createElement(PdfListDocument, { title: 'Store', columns, pages })
  return readPdf(await renderToBuffer(document as Parameters<typeof renderToBuffer>[0]))
}

test('33 rows fit a page under its title', async () => {
  const names = numbered('Row', 33)
  const pages = await write([names.map((name) => [name]), [['Last']]])

  expect(pages.map(({ lines }) => lines)).toEqual([
    ['Store', 'Name Cases', ...names, 'Page 1 of 2'],
    ['Store', 'Name Cases', 'Last', 'Page 2 of 2'],
  ])
})

test('tall rows run on to further pages, and no line is lost or lies under the footer', async () => {
  const cases = [numbered('a', 23), numbered('b', 23), numbered('c', 23), numbered('d', 184)]
  const pages = await write([cases.map((names) => ['Row', names.join('\n')])])

  const textsOf = ({ texts }: (typeof pages)[number]) =>
    texts.filter(({ text }) => /^[a-d]\d/.test(text))
  expect(pages.flatMap(textsOf).map(({ text }) => text)).toEqual(cases.flat())
  expect(pages.slice(0, 1).flatMap(textsOf)).toHaveLength(46)
  for (const [index, { lines }] of pages.entries()) {
    expect(lines.slice(0, 2)).toEqual(['Store', 'Name Cases'])
    expect(lines.at(-1)).toBe(`Page ${index + 1} of ${pages.length}`)
  }
})

test('a word that is wider than its cell is broken without a hyphen', async () => {
  const [page] = await write([[['Tiefkuehlinselvorderseiteabschnitt']]])

  expect(page?.lines.slice(2, -1)).toEqual(['Tiefkuehlinselvorder', 'seiteabschnitt'])
})
