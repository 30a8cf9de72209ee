// The device description files of a unit and of an update, made to differ in every way they can.
import { createHash } from 'node:crypto'

export interface EdfFile {
  name: string
  /** "2024-02-14" */
  date: string
  size: number
}

export const INSTALLED_DATE = '2024-02-14'
const PACKAGED_DATE = '2024-06-03'

/** So many are only on the unit, and as many only in the package. */
const ONE_SIDED = 3
const NEWER = 5
/** Three pieces of an upload. */
const LARGE_SIZE = 187_500

export function installedEdfFiles(count = 40): EdfFile[] {
  return Array.from({ length: count }, (_, index) => edfFile(index + 1))
}

/** For a unit with as many: first the newer files, then the equal ones, then those that it lacks. */
export function packagedEdfFiles(count = 40): EdfFile[] {
  return Array.from({ length: count }, (_, index) => {
    const file = edfFile(ONE_SIDED + index + 1)
    if (index >= NEWER && index < count - ONE_SIDED) return file
    return { ...file, date: PACKAGED_DATE, size: index === 0 ? LARGE_SIZE : file.size + 512 }
  })
}

/** What the usual package has that the usual unit has not, or not as new. */
export const CHANGED_EDF_NAMES = packagedEdfFiles()
  .filter(({ date }) => date === PACKAGED_DATE)
  .map(({ name }) => name)

export function isEdfName(name: string) {
  return /\.ed[34]$/.test(name)
}

export function edfContent({ name, date, size }: EdfFile) {
  return noise(`${name} ${date}`, size)
}

/** In the morning, where a clock of twelve hours and one of twenty-four agree. */
export function writtenAt(date: string) {
  return new Date(`${date}T09:30`)
}

/** Bytes that never repeat, so that a piece sent twice or out of turn shows. */
export function noise(seed: string, size: number) {
  return createHash('shake128', { outputLength: size }).update(seed).digest()
}

function edfFile(number: number): EdfFile {
  return {
    name: `997Q${String(number).padStart(4, '0')}.${number % 2 ? 'ed3' : 'ed4'}`,
    date: INSTALLED_DATE,
    size: 2048 + 96 * ((number * 37) % 50),
  }
}
