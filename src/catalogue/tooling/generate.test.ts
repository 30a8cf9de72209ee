/*
 * Runs `generateCatalogue` on the real source and on small folders written for one test. The real
 * source is held to a digest and to known sizes. The small folders show how installed tables are
 * merged in, and how mistakes in either kind of input are reported.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { sha256Hex } from '@/lib/digest'
import { specimenRows } from '../specimens'
import { generateCatalogue } from './generate'
import { readSource } from './source'

// A changed cell is a wrong address or limit on a controller. Renew the digest only when you mean it.
test('the documented tables are byte for byte as they were taken over', () => {
  const documented = readSource(join(import.meta.dirname, '../source'))
    .filter(({ origin }) => origin === 'documented')
    .map(({ name, text }) => `${name} ${text}\n`)

  // Checked before the digest, so a table lost or added shows up as a plain number.
  expect(documented).toHaveLength(147)
  // Sorted first, so the digest depends on names and texts but not on the order in which they were
  // read.
  expect(sha256Hex(documented.sort().join(''))).toBe(
    '0b1a2d5c56c2bf44a37062ff2ceffb6bafdeef917b24f894ede5f4bda3355bb6',
  )
})

test('the inferred gas detectors have the sizes that are known of them', () => {
  const tables = generateCatalogue({ installed: 'none' })
  // The map holds each table as JSON text, so these lengths count characters and not rows.
  const sizes = ['14', '17', '19', '21'].map((code) => tables.get(`996Q01${code}_011x`)?.length)
  expect(sizes).toEqual([3323, 3323, 3321, 3322])
})

test('installed tables join unchanged and in order, and replace a stand-in', () => {
  // The final line break is there to show that installed text is passed on as it stands, not
  // parsed and written anew.
  const text = `${JSON.stringify(specimenRows({ min: -327.68, max: 6553.5 }))}\n`
  const installed = folderWith({
    '100A0001_017x.json': '[]',
    '100A0001_017B.json': '[]',
    '990Q0001_012x.json': text,
    'notes.txt': 'Not a table',
  })

  // "B" sorts before "x" although it was written second, and `notes.txt` is left out.
  expect([...generateCatalogue({ installed })].slice(0, 3)).toEqual([
    ['100A0001_017B', '[]'],
    ['100A0001_017x', '[]'],
    ['990Q0001_012x', text],
  ])
})

test('one report names every broken file and row', () => {
  // In Latin-1 "é" is a single byte that is not valid UTF-8 here, so the third file fails on its
  // encoding.
  const installed = folderWith({
    '100A0001_010x.json': JSON.stringify(specimenRows({}, { min: 2 })),
    '100A0001_groups.json': '[{"number":1',
    '100A0002_groups.json': Buffer.from('[{"number":1,"name":"Réglage","hidden":false}]', 'latin1'),
    'cold room.json': '[]',
  })
  // Each expectation looks for its part in the message of a fresh run, so together they show that
  // one error names all four files.
  const generate = () => generateCatalogue({ installed })

  expect(generate).toThrow('100A0001_010x.json: row 2: min 2 is above max 1')
  expect(generate).toThrow('100A0001_groups.json: not JSON')
  expect(generate).toThrow('100A0002_groups.json: not UTF-8')
  expect(generate).toThrow('cold room.json: the name must be like')
})

test.for([
  ['params/base.txt', '2|Name|W|101|0|0|1', 'base.txt:2: expected number|name'],
  ['params/base.txt', '2|Name|W|101||0|1|1', 'base.txt:2: default must be a number'],
  ['variants.txt', '  7 max=2', 'variants.txt:2: there is no row "7"'],
  ['variants.txt', '  1 maks=2', 'variants.txt:2: there is no column "maks"'],
  ['variants.txt', '  1 min=2', 'sets.txt:1 (later): row 1: min 2 is above max 1'],
  ['groups.txt', 'plain: Service', 'groups.txt:2: "plain" is defined twice'],
  ['sets.txt', '100A0002 | 010x=bass | - | inferred', 'sets.txt:2: "bass" is not defined'],
  ['sets.txt', '100A0002 | 010x=base | plain', 'sets.txt:2: the origin must be'],
] as const)('a slip in %s is reported with its line: %s', ([file, line, report]) => {
  const files = {
    'params/base.txt': '1|Name|W|100|0|0|1|1\r\n',
    'variants.txt': 'later = base\r\n',
    'groups.txt': 'plain: -Invisible|Service\r\n',
    'sets.txt': '100A0001 | 010x=base 011x=later | plain | documented\r\n',
  }
  const source = folderWith({ ...files, [file]: files[file] + line })

  expect(() => generateCatalogue({ source, installed: 'none' })).toThrow(report)
})

/**
 * Works only inside a running test, as `onTestFinished` needs one; the folder is removed whether
 * the test passes or fails.
 */
function folderWith(files: Record<string, string | Buffer>) {
  const folder = mkdtempSync(join(tmpdir(), 'catalogue-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  for (const [name, text] of Object.entries(files)) {
    // A name may contain a folder, as `params/base.txt` does.
    mkdirSync(dirname(join(folder, name)), { recursive: true })
    writeFileSync(join(folder, name), text)
  }
  return folder
}
