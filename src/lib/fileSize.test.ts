import { expect, test } from 'vitest'
import { formatFileSize } from './fileSize'

test.each([
  [0, '0 Bytes'],
  [1023, '1023 Bytes'],
  [1024, '1 KB'],
  [1536, '1.5 KB'],
  [3_000_000, '2.86 MB'],
  [1024 ** 3, '1 GB'],
])('%i bytes are %s', (bytes, text) => {
  expect(formatFileSize(bytes)).toBe(text)
})
