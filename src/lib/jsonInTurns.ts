import { nextTask } from './pause'
import { splitText } from './text'
import { createUuid } from './uuid'

const CHARACTERS_PER_TURN = 0x80000

/**
 * The JSON of a value as it is at the call, in pieces. For one that holds texts of megabytes: the
 * page draws between their slices.
 */
export function toJsonPieces(value: object): AsyncIterable<string> {
  const gap = createUuid()
  const longTexts: string[] = []
  const frame = JSON.stringify(value, (_, field: unknown) => {
    if (typeof field !== 'string' || field.length <= CHARACTERS_PER_TURN) return field
    longTexts.push(field)
    return gap
  })
  return fillGaps(frame.split(gap), longTexts)
}

async function* fillGaps(frame: string[], texts: string[]) {
  for (const [position, part] of frame.entries()) {
    yield part
    for (const slice of splitText(texts[position] ?? '', CHARACTERS_PER_TURN)) {
      await nextTask()
      yield JSON.stringify(slice).slice(1, -1)
    }
  }
}

/** As UTF-8. */
export async function encodePieces(pieces: AsyncIterable<string>): Promise<Uint8Array> {
  const encoded: Uint8Array[] = []
  for await (const piece of pieces) encoded.push(new TextEncoder().encode(piece))
  const bytes = new Uint8Array(encoded.reduce((sum, { length }) => sum + length, 0))
  let end = 0
  for (const piece of encoded) {
    bytes.set(piece, end)
    end += piece.length
  }
  return bytes
}
