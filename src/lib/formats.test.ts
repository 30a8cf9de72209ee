import { randomBytes } from 'node:crypto'
import { describe, expect, test } from 'vitest'
import { base64ToBytes, binaryStringToText, bytesToBase64, readFileAsDataUrl } from './base64'
import { aesDecryptText, aesEncryptText } from './cipher'
import { parseCsv } from './csv'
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
})
