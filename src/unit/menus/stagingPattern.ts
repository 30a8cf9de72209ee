import { type OneOrMany, toArray } from '@/lib/lists'
import type { LoginUser } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import type { XmlRecord } from '../wire/parseXml'
import { textOf } from '../wire/reply'
import { CLIENT_MARKS, XmlAction, XmlTag } from '../wire/vocabulary'
import { toInteger } from './listItem'

// A suction group meets its load in steps. Each step says which compressors and unloaders run.

export enum StagingPatternStepLimit {
  MIN_STEP = 0,
  DEFAULT_STEP = 2,
  MAX_STEP = 80,
}

const DEFAULT_PTRN = '0'

export interface StagingPattern {
  t_step: number
  /**
   * A number for each step. From its lowest bit up, each compressor has a bit for itself and then
   * one for each of its unloaders.
   */
  ptrn: string[]
  comp: Compressor[]
}

export interface Compressor {
  capacity: number
  numOfUnloader: number
  /** The percentage of the capacity that each unloader controls. */
  unloader: number[]
}

export interface StagingPatternRow {
  /** "#00" for the first step. */
  textCount: string
  capacity: number
  columns: StagingPatternColumn[]
}

/** One compressor in one step. */
export interface StagingPatternColumn {
  compressor: Compressor
  compressorStatus: boolean
  /** An unloader that is on keeps its share of the capacity. */
  unloaderStatuses: boolean[]
}

type Steps = readonly StagingPatternRow[]

/** `arg1` names the suction group. */
export async function getPatterns(url: string, user: LoginUser | null, arg1: string | undefined) {
  const reply = await sendXmlCommand({
    url,
    attributes: { ...signed(user), arg1, ...CLIENT_MARKS, action: XmlAction.GET_PATTERNS },
  })
  return toStagingPattern(reply)
}

export function writePatterns(
  user: LoginUser | null,
  url: string,
  arg1: string | undefined,
  steps: number,
  patterns: readonly bigint[],
) {
  return sendXmlCommand({
    url,
    attributes: { ...signed(user), arg1, steps, ...CLIENT_MARKS, action: XmlAction.WRITE_PATTERNS },
    // As texts, since the number 0 would become an empty element.
    items: patterns.map((pattern) => ({ tag: XmlTag.PATTERN, value: String(pattern) })),
  })
}

function signed(user: LoginUser | null) {
  return { user: user?.user, password: user?.password }
}

/** Fails when it is not clear which step or bit is whose: saving would switch other compressors. */
export function toStagingPattern(reply: XmlRecord): StagingPattern {
  const t_step = toInteger(textOf(reply.t_step))
  const t_comp = toInteger(textOf(reply.t_comp))
  const comp = toArray(reply.comp as OneOrMany<XmlRecord>)
    .slice(0, t_comp)
    .map(toCompressor)
  const ptrn = toArray(reply.ptrn).map((step) => textOf(step) ?? '')
  const hasItsSteps = t_step === 0 || ptrn.length === t_step
  const counts = [t_step, ...comp.map(({ numOfUnloader }) => numOfUnloader)]
  if (comp.length !== t_comp || !hasItsSteps || !counts.every((count) => count >= 0)) {
    throw new Error('The staging pattern is incomplete')
  }
  return { t_step, ptrn, comp }
}

function toCompressor({ capacity, t_unld, unld_pct }: XmlRecord): Compressor {
  const toNumber = (field: XmlRecord[string]) => Number(textOf(field)) || 0
  const numOfUnloader = toInteger(textOf(t_unld))
  const unloader = toArray(unld_pct).slice(0, numOfUnloader).map(toNumber)
  return { capacity: toNumber(capacity), numOfUnloader, unloader }
}

/** A group without a pattern starts with two steps in which nothing runs. */
export function normalizePatternReply(reply: StagingPattern): StagingPattern {
  if (reply.t_step !== StagingPatternStepLimit.MIN_STEP) return reply
  const t_step = StagingPatternStepLimit.DEFAULT_STEP
  return { ...reply, t_step, ptrn: Array(t_step).fill(DEFAULT_PTRN) }
}

export function decodeStagingPattern({ t_step, ptrn, comp }: StagingPattern): StagingPatternRow[] {
  return Array.from({ length: t_step }, (_, step) => decodeStep(comp, step, ptrn[step]))
}

/** Fills up to `count` with steps in which nothing runs. */
export function addStagingSteps({ comp }: StagingPattern, count: number, steps: Steps) {
  const length = Math.max(count, steps.length)
  return Array.from({ length }, (_, step) => steps[step] ?? decodeStep(comp, step))
}

export function takeStagingSteps(count: number, steps: Steps): StagingPatternRow[] {
  return steps.slice(0, count)
}

/** Big integers, because eight compressors with four unloaders each take 40 bits. */
export function encodeStagingSteps(steps: Steps, count: number): bigint[] {
  return takeStagingSteps(count, steps).map(({ columns }) =>
    columns
      .flatMap((column) => [column.compressorStatus, ...column.unloaderStatuses])
      .reduceRight((pattern, isOn) => pattern * 2n + BigInt(isOn), 0n),
  )
}

/** A compressor that stops takes its unloaders along. The other steps keep their identity. */
export function toggleCompressor(step: number, compressor: number, steps: Steps) {
  return changeColumn(step, compressor, steps, ({ compressorStatus, unloaderStatuses }) => ({
    compressorStatus: !compressorStatus,
    unloaderStatuses: unloaderStatuses.map((isOn) => isOn && !compressorStatus),
  }))
}

/** Unloaders form a ladder: one goes on with all below it, and off with all above it. */
export function toggleUnloader(step: number, compressor: number, unloader: number, steps: Steps) {
  return changeColumn(step, compressor, steps, ({ unloaderStatuses }) => ({
    compressorStatus: true,
    unloaderStatuses: unloaderStatuses.map((isOn, at) =>
      unloaderStatuses[unloader] ? isOn && at < unloader : at <= unloader,
    ),
  }))
}

function changeColumn(
  step: number,
  compressor: number,
  steps: Steps,
  change: (column: StagingPatternColumn) => Partial<StagingPatternColumn>,
): StagingPatternRow[] {
  const changed = (column: StagingPatternColumn, at: number) =>
    at === compressor ? { ...column, ...change(column) } : column
  return steps.map((row, at) => (at === step ? toRow(step, row.columns.map(changed)) : row))
}

function decodeStep(compressors: readonly Compressor[], step: number, pattern = DEFAULT_PTRN) {
  const bits = [...BigInt(/^\d+/.exec(pattern.trim())?.[0] ?? 0).toString(2)]
  const takeBit = () => bits.pop() === '1'
  const columns = compressors.map((compressor) => ({
    compressor,
    compressorStatus: takeBit(),
    unloaderStatuses: Array.from({ length: compressor.numOfUnloader }, takeBit),
  }))
  return toRow(step, columns)
}

function toRow(step: number, columns: StagingPatternColumn[]): StagingPatternRow {
  const sum = columns.reduce((total, column) => total + compressorStepCapacity(column), 0)
  // Tenths do not add up exactly: 1.1 and 2.2 make 3.3000000000000003.
  const capacity = Math.round(sum * 10) / 10
  return { textCount: `#${String(step).padStart(2, '0')}`, capacity, columns }
}

function compressorStepCapacity(column: StagingPatternColumn): number {
  const { capacity, numOfUnloader, unloader } = column.compressor
  if (!column.compressorStatus || unloader.length !== numOfUnloader) return 0
  const left = unloader.reduceRight(
    (rest, percent, at) => (column.unloaderStatuses[at] ? rest : rest - (capacity * percent) / 100),
    capacity,
  )
  return roundToTenth(left)
}

/** Unlike with `Math.round`, a half falls as its binary form does: 0.15 is 0.2, 12.35 is 12.3. */
function roundToTenth(value: number): number {
  const raised = value + 0.05
  return Number((raised - (raised % 0.1)).toFixed(2))
}
