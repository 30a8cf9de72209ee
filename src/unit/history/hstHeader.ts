// What a .hst file says about its samples. Other installations read it, so the members keep their
// names and their order, also those that this program never reads back.
import type { Translate } from '@/lib/text'
import { UnitTimeFormat } from '../site/preferences'
import type { HistoryPointConfig } from './pointConfig'
import { assignNodeTypeNames, escapeHtmlText, groupHistoryConfigs } from './pointGroups'
import { historySelectionId } from './pointSelection'
import type { HistoryDateRange } from './samples'

export type HstHeader = ReturnType<typeof buildHstHeader>

export interface HistoryImportState {
  historyConfigs: HistoryPointConfig[]
  dateRange: HistoryDateRange
}

interface HistoryPointNode {
  id: string
  name: string
  cfg: HistoryPointConfig | undefined
  point: boolean
  expanded: boolean
  isChecked: boolean
  children: HistoryPointNode[]
}

const HISTORY_UNIT_LABEL = 'Unit'
/** Without one of these, a point's samples cannot be found, decoded or placed in time. */
const NEEDED_NUMBERS = [
  'histIdx',
  'dtype',
  'ptype',
  'actual_sample_rate',
  'msecsOffset255toPC',
] as const

export function buildHstHeader(
  allConfigs: readonly HistoryPointConfig[],
  selectedIds: readonly string[],
  { startDate, endDate }: HistoryDateRange,
  formats: { timeFormat?: string },
  t: Translate,
) {
  const cfgs = assignNodeTypeNames(allConfigs, t)
  const exported = selectedIds.flatMap(
    (id) => cfgs.find((cfg) => historySelectionId(cfg) === id) ?? [],
  )
  return {
    startDateStruct: toDateStruct(startDate),
    stopDateStruct: toDateStruct(endDate),
    startDate: startDate.getTime(),
    stopDate: endDate.getTime(),
    startTime: toTimeStruct(startDate),
    stopTime: toTimeStruct(endDate),
    treeData: buildHistoryPointTree(cfgs, exported),
    // The name misleads: in the files it is true for the 24-hour clock.
    meridian: formats.timeFormat === UnitTimeFormat.iso,
    jsonMap: JSON.stringify([...new Map(exported.map((cfg) => [historyPointKey(cfg), cfg]))]),
    map: {},
  }
}

/**
 * The header may be any JSON. Fails unless it has its points and its range. The points are in the
 * unit's order, not that of their ticks, so that each has the colour of the live chart.
 */
export function toHistoryImportState(header: unknown): HistoryImportState {
  const { jsonMap, startDate, stopDate } = header as HstHeader
  const dateRange = { startDate: toDate(startDate), endDate: toDate(stopDate) }
  if (!(dateRange.startDate <= dateRange.endDate)) throw new Error('The header has no range')

  const pairs: [key: string, cfg: HistoryPointConfig][] = JSON.parse(jsonMap)
  if (pairs.length === 0) throw new Error('The header has no points')
  const points = pairs.map(([, cfg]) => checkPoint(cfg))
  return { historyConfigs: points.sort((a, b) => a.histIdx - b.histIdx), dateRange }
}

function checkPoint(cfg: HistoryPointConfig): HistoryPointConfig {
  const isWhole =
    typeof cfg.name === 'string' && NEEDED_NUMBERS.every((field) => Number.isFinite(cfg[field]))
  if (!isWhole) throw new Error('A point of the header is incomplete')
  return { ...cfg, deviceName: typeof cfg.deviceName === 'string' ? cfg.deviceName : '' }
}

function toDate(time: unknown) {
  return new Date(typeof time === 'number' ? time : Number.NaN)
}

/** The unit, its groups, their points. `cfgs` have their node type names. */
function buildHistoryPointTree(cfgs: HistoryPointConfig[], checked: HistoryPointConfig[]) {
  const groups = Array.from(groupHistoryConfigs(cfgs), ([name, members]) => {
    const leaves = members.map((cfg) => ({
      ...toNode(cfg.name, cfg, []),
      id: historyPointKey(cfg),
      point: true,
      isChecked: checked.includes(cfg),
    }))
    return toNode(name, members[0], leaves)
  })
  const [first] = cfgs
  return { ...toNode(first ? getHistoryUnitLabel(first) : '', first, groups), expanded: true }
}

function toNode(
  name: string,
  cfg: HistoryPointConfig | undefined,
  children: HistoryPointNode[],
): HistoryPointNode {
  return { id: name, name, cfg, point: false, expanded: false, isChecked: false, children }
}

function historyPointKey({ unitAddr, histIdx, deviceName, point, name }: HistoryPointConfig) {
  return [unitAddr, histIdx, deviceName, point, name].filter(Boolean).join('')
}

function getHistoryUnitLabel({ unitAddr, unitName }: HistoryPointConfig) {
  const label = `${HISTORY_UNIT_LABEL} #${unitAddr}`
  return unitName === undefined ? label : `${label} ${escapeHtmlText(unitName)}`
}

function toDateStruct(date: Date) {
  return { year: date.getFullYear(), month: date.getMonth() + 1, day: date.getDate() }
}

function toTimeStruct(date: Date) {
  return { hour: date.getHours(), minute: date.getMinutes(), second: date.getSeconds() }
}
