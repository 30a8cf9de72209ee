/** "G08" of "G08.045.1"; nothing for a text without a dot. */
export function getVersionMajor(version: string): string | undefined {
  return version.includes('.') ? version.split('.')[0] : undefined
}

/** "045" of "G08.045.1"; nothing for a text without a dot. */
export function getVersionMinor(version: string): string | undefined {
  return version.split('.')[1]
}

/** The empty text stands for "none yet", so the function can be folded over a list. */
export function getLowerVersion(a: string, b: string | undefined): string {
  if (!a || !b) return b || a
  const numbersOfA = toNumbers(a)
  const numbersOfB = toNumbers(b)
  for (const [index, ofA] of numbersOfA.entries()) {
    // A part without digits is not a number, and so neither lower nor higher.
    const ofB = numbersOfB[index] ?? Number.NaN
    if (ofA < ofB) return a
    if (ofA > ofB) return b
  }
  return numbersOfA.length < numbersOfB.length ? a : b
}

function toNumbers(version: string): number[] {
  return version.split('.').map((part) => Number.parseInt(part.replace(/\D/g, ''), 10))
}
