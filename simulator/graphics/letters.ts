export const LETTER_WIDTH = 6
export const LETTER_HEIGHT = 7

/** Seven rows of five dots, each row one digit of base 32. */
// biome-ignore format: a table reads best with several letters to a line
const LETTERS: Record<string, string> = {
  A: 'ehhvhhh', B: 'uhhuhhu', C: 'ehggghe', D: 'uhhhhhu', E: 'vgguggv', F: 'vgguggg', G: 'ehgnhhf',
  H: 'hhhvhhh', I: 'e44444e', J: '72222ic', K: 'hikokih', L: 'ggggggv', M: 'hrllhhh', N: 'hpljhhh',
  O: 'ehhhhhe', P: 'uhhuggg', Q: 'ehhhlid', R: 'uhhukih', S: 'fgge11u', T: 'v444444', U: 'hhhhhhe',
  V: 'hhhhha4', W: 'hhhllla', X: 'hha4ahh', Y: 'hha4444', Z: 'v1248gv', 0: 'ehjlphe', 1: '4c4444e',
  2: 'eh1248v', 3: 'u11e11u', 4: '26aiv22', 5: 'vgu11he', 6: '68guhhe', 7: 'v124888', 8: 'ehhehhe',
  9: 'ehhf12c',
}

/** The dots of a text in capitals, from its top left corner. */
export function dotsOf(text: string) {
  return [...text.toUpperCase()].flatMap((letter, place) =>
    [...(LETTERS[letter] ?? '')].flatMap((row, y) =>
      [0, 1, 2, 3, 4]
        .filter((column) => Number.parseInt(row, 32) & (16 >> column))
        .map((column) => ({ x: place * LETTER_WIDTH + column, y })),
    ),
  )
}
