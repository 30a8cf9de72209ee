// A unit's "history.pge": pages of 528 bytes, each with the compressed samples of one point over one
// stretch of time, and a trailer that says which and when. All numbers are big-endian.
import { toClockOffset, toWholeMinute } from './clocks'
import { convertHistoryValue, isDigitalPoint, type UnitFlags } from './historyValues'
import type { HistoryQueryPoint } from './queries'

export interface HistorySample {
  /** Milliseconds on the computer's clock. */
  time: number
  /** Not-a-number while the point was missing, offline or suspect. */
  dataValue: number
  /** The code that made the sample; without a value, the code that says why. */
  compressionCode: number
}

export interface DecodedSeries {
  cfg: HistoryQueryPoint
  historyData: HistorySample[]
}

/** Every other byte, read with its sign, is added to the value. */
export enum CompressedDataCode {
  CDC_REPEAT_1BYTE = 125,
  CDC_REPEAT_2BYTE = 126,
  CDC_REPEAT_4BYTE = 127,
  CDC_NEW_VALUE = -128,
  CDC_MISS_VALUE = -127,
  CDC_OFFL_VALUE = -126,
  CDC_SUSP_VALUE = -125,
}

/** How a point's value is stored: its `dtype`. */
enum DbValueType {
  DB_BYTE = 0,
  DB_WORD = 1,
  DB_FLOAT = 2,
  DB_SWORD = 3,
  DB_INT = 4,
  DB_STR = 5,
  DB_ARR = 6,
  DB_FLOAT4 = 7,
  DB_FLOAT15 = 15,
}

export const HST_SEGMENT_SIZE = 528
const HST_TRAILER_OFFSET = 512
const TRAILER = { startTime: 516, stopTime: 520, dataPoint: 524 }
const LARGEST_DELTA = 124
const MINUTE_MS = 60_000
/** A damaged count would otherwise use up the memory. */
export const MOST_SAMPLES = 10_000_000

const VALUE_WIDTHS: Partial<Record<number, number>> = {
  [DbValueType.DB_BYTE]: 1,
  [DbValueType.DB_WORD]: 2,
  [DbValueType.DB_FLOAT]: 2,
  [DbValueType.DB_SWORD]: 2,
  [DbValueType.DB_INT]: 4,
  [DbValueType.DB_FLOAT4]: 4,
  [DbValueType.DB_FLOAT15]: 4,
}

const COUNT_WIDTHS: Partial<Record<number, number>> = {
  [CompressedDataCode.CDC_REPEAT_1BYTE]: 1,
  [CompressedDataCode.CDC_REPEAT_2BYTE]: 2,
  [CompressedDataCode.CDC_REPEAT_4BYTE]: 4,
}

/** Directly following pages of one point, the oldest first. */
interface Run {
  cfg: HistoryQueryPoint
  segments: DataView[]
}

/** Told of `count` equal samples from `time` on. `raw` is not-a-number where they have no value. */
type SampleSink = (time: number, count: number, raw: number, code: number) => void

/** A series for each run of pages. Fails with a message key. */
export function decodeHstFile(
  buffer: Uint8Array | undefined,
  points: readonly HistoryQueryPoint[],
  flags: UnitFlags,
): DecodedSeries[] {
  const runs = buffer ? findRuns(buffer, points) : []

  let total = 0
  for (const run of runs) walkRun(run, (_, count) => (total += count))
  if (total > MOST_SAMPLES) throw new Error('t4404')

  return runs.map((run) => {
    const { cfg } = run
    const [step, ptype, isDigital] = [stepOf(cfg), Number(cfg.ptype), isDigitalPoint(cfg)]
    const historyData: HistorySample[] = []
    walkRun(run, (time, count, raw, compressionCode) => {
      const dataValue = isDigital ? raw : convertHistoryValue(raw, ptype, flags)
      closeBeforeHole(historyData, time, step)
      for (let made = 0; made < count; made++) {
        historyData.push({ time: time + made * step, dataValue, compressionCode })
      }
    })
    return { cfg, historyData }
  })
}

/** Ends the last value with a sample without one, unless the point was logged on until `next`. */
export function closeBeforeHole(samples: HistorySample[], next: number, step: number) {
  const last = samples.at(-1)
  if (!last || !isHole(last.time, next, step)) return
  const time = Math.ceil((toWholeMinute(last.time) + step) / MINUTE_MS) * MINUTE_MS
  samples.push({ time, dataValue: Number.NaN, compressionCode: 0 })
}

/** Sound neighbours can be two steps apart, where pages meet. */
export function isHole(time: number, next: number, step: number) {
  return step > 0 && next - time > 2 * step + MINUTE_MS
}

function findRuns(buffer: Uint8Array, points: readonly HistoryQueryPoint[]) {
  if (buffer.length % HST_SEGMENT_SIZE !== 0) throw new Error('t4403')
  const runs: Run[] = []
  let run: Run | undefined
  for (let offset = 0; offset < buffer.length; offset += HST_SEGMENT_SIZE) {
    const segment = new DataView(buffer.buffer, buffer.byteOffset + offset, HST_SEGMENT_SIZE)
    const index = segment.getInt16(TRAILER.dataPoint)
    const cfg = points.find(({ hist_index }) => Number(hist_index) === index)
    if (cfg !== run?.cfg) {
      run = cfg && { cfg, segments: [] }
      if (run) runs.push(run)
    }
    run?.segments.push(segment)
  }
  // The unit writes the newest page first.
  for (const { segments } of runs) segments.reverse()
  return runs
}

function walkRun({ cfg, segments }: Run, sink: SampleSink) {
  for (const segment of segments) walkSegment(segment, cfg, sink)
}

function walkSegment(segment: DataView, cfg: HistoryQueryPoint, sink: SampleSink) {
  const offset = toClockOffset(cfg.mSecsOffset255toPC)
  const timeAt = (place: number) => 1000 * segment.getInt32(place) - offset
  const [stop, step] = [timeAt(TRAILER.stopTime), stepOf(cfg)]
  let time = timeAt(TRAILER.startTime)

  readCodes(segment, VALUE_WIDTHS[Number(cfg.dtype)] ?? 0, (code, value, count, missingCode) => {
    if (time >= stop) return false

    const isMissing = missingCode !== undefined && (count > 0 || code === missingCode)
    if (isMissing) sink(time, count || 1, Number.NaN, missingCode)
    else sink(time, count || 1, value, code)
    time += (count || 1) * step
    return true
  })
}

/** Applies one code after another, for as long as `onCode` wants more. `count` is a repeat's. */
function readCodes(
  segment: DataView,
  valueWidth: number,
  onCode: (code: number, value: number, count: number, missingCode?: number) => boolean,
) {
  let offset = isDelta(segment.getInt8(0)) ? valueWidth : 0
  let value = readSigned(segment, 0, offset)
  let missingCode: number | undefined

  while (offset < HST_TRAILER_OFFSET) {
    const code = segment.getInt8(offset++)
    const isNewValue = code === CompressedDataCode.CDC_NEW_VALUE
    const countWidth = COUNT_WIDTHS[code] ?? 0
    const width = isNewValue ? valueWidth : countWidth
    if (offset + width > HST_TRAILER_OFFSET) return
    const operand = readSigned(segment, offset, width)
    offset += width

    if (isDelta(code)) value += code
    else if (isNewValue) [value, missingCode] = [width ? operand : value, undefined]
    else if (!countWidth) missingCode = code
    const count = countWidth && (operand < 0 ? operand + 256 ** width : operand)
    if (!onCode(code, value, count, missingCode)) return
  }
}

function isDelta(byte: number) {
  return Math.abs(byte) <= LARGEST_DELTA
}

function readSigned(segment: DataView, offset: number, width: number) {
  if (width === 4) return segment.getInt32(offset)
  if (width === 2) return segment.getInt16(offset)
  return width && segment.getInt8(offset)
}

/** The time between two samples in milliseconds. */
export function stepOf({ actual_sample_rate }: HistoryQueryPoint) {
  return 1000 * (Number(actual_sample_rate) || 0)
}
