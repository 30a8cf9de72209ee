import { expect, test } from 'vitest'
import { encodePieces, toJsonPieces } from './jsonInTurns'

test('long texts come back whole wherever they are cut, and as they were at the call', async () => {
  // Of five characters, so that one of the cuts falls inside the pair that makes the last.
  const long = '"\\ä🧊'.repeat(600_000)
  const value = { name: 'Hall', long, inner: [{ long: `<${long}` }, 7] }
  const expected = JSON.stringify(value)

  const pieces = toJsonPieces(value)
  Object.assign(value, { name: 'Roof', long: '' })
  const text = new TextDecoder().decode(await encodePieces(pieces))
  expect(JSON.stringify(JSON.parse(text)) === expected).toBe(true)
})
