import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { licenseTexts } from './build/licenses'

const IMPORT = /(?:\bfrom |^import |\bimport\(|url\()['"]((?:@[\w-]+\/)?[a-z][\w.-]*)(?=[/'"])/gm

test('the licence text of each library that the program contains goes with it', () => {
  const sections = licenseTexts().split(/^## (?=\S+@\d)/m)
  const textOf = (name: string) =>
    sections.filter((section) => section.startsWith(`${name}@`)).join('')

  const imported = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(tsx?|css)$/.test(file) && !/\.(test|gallery)\./.test(file))
    .flatMap((file) => [...readFileSync(`src/${file}`, 'utf8').matchAll(IMPORT)])
    .map(([, name = '']) => name)
  const missing = new Set(imported.filter((name) => !textOf(name)))
  // The desktop window runs in Electron, which is not part of the pages.
  expect([...missing]).toEqual(['electron'])
  expect(
    sections.slice(1).filter((text) => !/Permission|Redistribution|Apache/.test(text)),
  ).toEqual([])

  // What comes by way of other libraries, has several texts, or keeps them elsewhere.
  for (const [name, text] of [
    ['yoga-layout', 'By Meta Open Source'],
    ['murmurhash', 'Copyright (c) 2020 Gary Court'],
    ['hyphen', 'Gerard D.C. Kuiken'],
    ['echarts', 'This product includes software developed at'],
    ['echarts', 'Mike Bostock'],
    ['@expo-google-fonts/noto-sans-sc', 'SIL OPEN FONT LICENSE'],
  ] as const) {
    expect(textOf(name)).toContain(text)
  }
})
