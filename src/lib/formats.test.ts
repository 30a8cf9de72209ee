import { randomBytes } from 'node:crypto'
import { describe, expect, test } from 'vitest'
import { base64ToBytes, binaryStringToText, bytesToBase64, readFileAsDataUrl } from './base64'
import { aesDecryptText, aesEncryptText } from './cipher'
import { formatCsv, parseCsv } from './csv'
import { sha256Hex } from './digest'
import { createUuid } from './uuid'

describe('encrypted texts', () => {
  // printf 'Kølerum 7 €' | openssl enc -aes-256-cbc -md md5 -a -pass pass:Bøg123
  const FROM_OPENSSL = 'U2FsdGVkX1+otcF/E/FVVr25JEnp2IlI/fJ98hKjrvY='

  test('what OpenSSL encrypted is read', () => {
    expect(aesDecryptText(FROM_OPENSSL, 'Bøg123')).toBe('Kølerum 7 €')
  })

  test('each encryption has its own salt and is read back', () => {
    const texts = [aesEncryptText('Kølerum 7 €', 'a1'), aesEncryptText('Kølerum 7 €', 'a1')]
    expect(texts[0]).not.toBe(texts[1])
    expect(texts.map((text) => aesDecryptText(text, 'a1'))).toEqual(['Kølerum 7 €', 'Kølerum 7 €'])
  })

  test.each([FROM_OPENSSL, '', 'not base64!', btoa('no header')])(
    '%j fails under "other"',
    (text) => {
      expect(() => aesDecryptText(text, 'other')).toThrow()
    },
  )
})

test('the digest is that of the UTF-8 bytes', () => {
  expect(sha256Hex('Bøg123')).toBe(
    '71361e376d9af7eaf7bac21748bd6a029c9bf895fc833b289de57b855f337b26',
  )
})

test('a large file survives Base64 byte for byte', () => {
  const bytes = randomBytes(1_000_001)
  const text = bytesToBase64(bytes)
  expect(text === bytes.toString('base64')).toBe(true)
  expect(bytes.equals(base64ToBytes(text))).toBe(true)
})

test('a file is read as a data URL', async () => {
  const file = new Blob(['hi'], { type: 'text/plain' })
  expect(await readFileAsDataUrl(file)).toBe('data:text/plain;base64,aGk=')
})

test.each([
  ['UTF-8 behind a byte order mark', '\xef\xbb\xbfK\xc3\xb8l'],
  ['Latin-1', 'K\xf8l'],
])('bytes in %s are read as text', (_, bytes) => {
  expect(binaryStringToText(bytes)).toBe('Køl')
})

test('UUIDs are of version 4 and differ', () => {
  expect(createUuid()).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/)
  expect(createUuid()).not.toBe(createUuid())
})

describe('CSV', () => {
  test('names are lower case without blanks, and cells stay trimmed texts', () => {
    expect(parseCsv('File Name, Size\r\n"a, ""b"".edf", 045 \r\n')).toEqual([
      { filename: 'a, "b".edf', size: '045' },
    ])
  })

  test.each(['Title,,,', 'Title', 'Title,3,2,1', 'Title,x,x,x'])(
    'under the header %j the cells keep their order',
    (header) => {
      expect(parseCsv(`${header}\nA,1,2,3`).map(Object.values)).toEqual([['A', '1', '2', '3']])
    },
  )

  test('an empty line keeps its place, except at the end', () => {
    expect(parseCsv('a\n1\n\n3\n\n')).toEqual([{ a: '1' }, { a: '' }, { a: '3' }])
    expect(parseCsv('')).toEqual([])
  })

  // biome-ignore format: a table reads best with one row to a line
  test.each([
    ['text behind a quote', 'a,b\n"Case 1" offline,1\ny,2', ['"Case 1" offline|1', 'y|2']],
    ['a quote that never closes', 'a,b\nx,"open\n"y, z",2', ['x|"open', 'y, z|2']],
    ['a quote inside a cell', 'a,b\n5" pipe,"1,5"\n6" pipe,2', ['5" pipe|1,5', '6" pipe|2']],
    ['blanks around quotes', 'a,b\n "x, y" ,\t"1" ', ['x, y|1']],
    ['mixed line ends', 'a,b\r\nx,1\ny,2\rz,', ['x|1', 'y|2', 'z|']],
    ['a line end within quotes', 'a,b\n"x\ny",1\nz,2', ['x\ny|1', 'z|2']],
    ['a byte-order mark', '\uFEFF"a,\nb",c\nx,1', ['x|1']],
  ])('no row is lost or shifted by %s', (_, text, rows) => {
    expect(parseCsv(text).map((row) => Object.values(row).join('|'))).toEqual(rows)
  })

  test.each(['=1+1', '+A1', '-2+3', '-1/A1', '@SUM(A1)', '\t=1+1', "-1 C|'x'!A0", '- Dairy'])(
    'a spreadsheet is kept from running %j',
    (cell) => expect(formatCsv([['a', cell]])).toBe(`a,'${cell}`),
  )

  test('values with a sign are written as they are', () => {
    const cells = ['-18', '-.5', '-1.5e-3', '-18.0 °C', '+5%', '-3 m³/h', '+00:30', '-', 'a=b']
    expect(formatCsv([cells, [undefined, '-1,5 K']])).toBe(`${cells.join()}\n,"-1,5 K"`)
  })
})
