const PAGE_SIZE = 528
const STREAM_SIZE = 512
const LARGEST_DELTA = 124
const LONGEST_REPEAT = 255

enum Code {
  REPEAT = 125,
  NEW_VALUE = -128,
  OFFLINE = -126,
}

export interface LoggedSeries {
  index: number
  /** Of the first sample, and between two, in seconds. */
  start: number
  rate: number
  /** Bytes of a stored value. */
  width: number
  /** `undefined` while the device was offline. */
  samples: (number | undefined)[]
}

/** The pages of one point, newest first as the unit stores them. */
export function encodePages({ index, start, rate, width, samples }: LoggedSeries): Buffer[] {
  const pages: Buffer[] = []
  let position = 0
  while (position < samples.length) {
    const page = Buffer.alloc(PAGE_SIZE)
    const first = position
    let used = 0
    while (position < samples.length && used + 1 + width <= STREAM_SIZE) {
      const value = samples[position]
      const previous = samples[position - 1]
      // A page is read on its own, so it opens with a whole value.
      const continues = position > first
      let covered = 1
      if (continues && value === previous) {
        covered = runLength(samples, position)
        used = page.writeUInt8(covered, page.writeInt8(Code.REPEAT, used))
      } else if (value === undefined) {
        used = page.writeInt8(Code.OFFLINE, used)
      } else if (
        continues &&
        previous !== undefined &&
        Math.abs(value - previous) <= LARGEST_DELTA
      ) {
        used = page.writeInt8(value - previous, used)
      } else {
        used = page.writeIntBE(value, page.writeInt8(Code.NEW_VALUE, used), width)
      }
      position += covered
    }
    page.writeInt32BE(start + first * rate, STREAM_SIZE)
    page.writeInt32BE(start + first * rate, STREAM_SIZE + 4)
    page.writeInt32BE(start + position * rate, STREAM_SIZE + 8)
    page.writeInt16BE(index, STREAM_SIZE + 12)
    page.writeInt16BE(pages.length - 1, STREAM_SIZE + 14)
    pages.push(page)
  }
  return pages.reverse()
}

function runLength(samples: LoggedSeries['samples'], from: number) {
  const run = samples.slice(from, from + LONGEST_REPEAT)
  const change = run.findIndex((sample) => sample !== samples[from])
  return change === -1 ? run.length : change
}
