/*
 * Encodes a million random bytes and expects the same ones back, and a failure for a stray
 * character.
 */
import { randomBytes } from 'node:crypto'
import { expect, test } from 'vitest'
import { base64ToBytesInTurns } from './base64'

test('a long text decodes across its slices, also with line breaks', async () => {
  const bytes = randomBytes(1_000_000)
  const text = bytes.toString('base64')

  // Five characters end inside a group of four, so one must be carried into the next slice.
  for (const form of [text, text.replace(/.{76}/g, '$&\n')]) {
    expect(bytes.equals(await base64ToBytesInTurns([form.slice(0, 5), form.slice(5)]))).toBe(true)
  }
  await expect(base64ToBytesInTurns([text, '!'])).rejects.toThrow()
})
