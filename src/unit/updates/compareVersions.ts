/** What the SECOND version is, seen from the first: "larger" means that it is newer. */
export type VersionComparison = 'equal' | 'larger' | 'lower'

export function compareSoftwareVersions(
  first: string | null | undefined,
  second: string | null | undefined,
): VersionComparison {
  if ((first ?? '') === (second ?? '')) return 'equal'
  if (!first) return 'larger'
  if (!second) return 'lower'

  // Versions without a prefix came after all those with one.
  if (PREFIX.test(first) !== PREFIX.test(second)) return PREFIX.test(first) ? 'larger' : 'lower'

  const firstParts = toParts(first)
  const secondParts = toParts(second)
  for (let index = 0; index < Math.max(firstParts.length, secondParts.length); index++) {
    // A missing part counts as the greatest, which puts a release after its pre-releases.
    const ofFirst = firstParts[index] ?? Number.POSITIVE_INFINITY
    const ofSecond = secondParts[index] ?? Number.POSITIVE_INFINITY
    if (ofSecond > ofFirst) return 'larger'
    if (ofSecond < ofFirst) return 'lower'
  }
  // Two different texts are never "equal", not even "1.0" and "1.00".
  return 'larger'
}

const PREFIX = /^(SM)?G/

function toParts(version: string): number[] {
  return version
    .replace(PREFIX, '')
    .replace('-alpha', '.0.')
    .replace('-beta', '.1.')
    .replace(' ', '')
    .replace('SMG', '')
    .replace('GSM', '')
    .replace('SM', '')
    .split('.')
    .map(Number)
}
