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

/** 1 when `a` is the higher; a missing part counts as 0. Nothing when either is unknown. */
export function compareDottedVersions(a?: string | null, b?: string | null): number | undefined {
  if (!a || !b) return undefined
  const [partsOfA, partsOfB] = [a.split('.'), b.split('.')]
  const numberAt = (parts: string[], index: number) => Number.parseInt(parts[index] ?? '', 10) || 0
  for (let index = 0; index < Math.max(partsOfA.length, partsOfB.length); index++) {
    const difference = numberAt(partsOfA, index) - numberAt(partsOfB, index)
    if (difference !== 0) return Math.sign(difference)
  }
  return 0
}
