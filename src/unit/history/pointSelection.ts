import type { Translate } from '@/lib/text'
import { isOlderGeneration } from '../site/generations'
import type { UnitRecord } from '../site/unitRecord'
import { toClockOffset } from './clocks'
import type { HistoryPointConfig } from './pointConfig'
import type { HistoryQueryPoint } from './queries'

// A list of checked ids holds groups as well as points, and may hold an id twice.

type Units = readonly Pick<UnitRecord, 'software'>[]

const HISTORY_POINT_SUFFIX = 'HY'
const MAX_POINTS_NEWER_UNITS = 20
const MAX_POINTS_OLDER_UNITS = 8

export function historySelectionId({ histIdx, name }: HistoryPointConfig) {
  return `${histIdx}_${name}_${HISTORY_POINT_SUFFIX}`
}

/** The points among the checked ids, each once. */
export function getSelectedPointIds(checkedIds: readonly string[]) {
  return [...new Set(checkedIds.filter((id) => id.endsWith(`_${HISTORY_POINT_SUFFIX}`)))]
}

/** In the order of the configurations, not of the selection. */
export function findSelectedConfigs(ids: readonly string[], cfgs: readonly HistoryPointConfig[]) {
  const selected = new Set(ids)
  return cfgs.filter((cfg) => selected.has(historySelectionId(cfg)))
}

export function toHistoryQueryPoints(
  selectedIds: readonly string[],
  cfgs: readonly HistoryPointConfig[],
  url: string,
): HistoryQueryPoint[] {
  return findSelectedConfigs(selectedIds, cfgs).map((cfg, place) => ({
    actual_sample_rate: String(cfg.actual_sample_rate),
    bpidx: String(cfg.bpidx),
    digital: String(cfg.digital),
    dtype: String(cfg.dtype),
    hist_index: String(cfg.histIdx),
    mod: String(cfg.mod),
    name: cfg.name,
    node: String(cfg.node),
    nodetype: String(cfg.nodetype),
    point: String(cfg.point),
    ptype: String(cfg.ptype),
    mSecs255Time: cfg.msecs255Time,
    mSecsOffset255toPC: cfg.msecsOffset255toPC,
    mSecsOffZone: cfg.msecsOffZone,
    url,
    id: `${cfg.histIdx}_${place}${HISTORY_POINT_SUFFIX}`,
  }))
}

/** A group goes in or out together with its points; a point has no `childIds`. */
export function toggleHistorySelection(
  id: string,
  checkedIds: readonly string[],
  childIds: readonly string[],
) {
  return checkedIds.includes(id)
    ? removeHistorySelection(id, checkedIds, childIds)
    : [...checkedIds, id, ...childIds]
}

export function removeHistorySelection(
  id: string,
  checkedIds: readonly string[],
  childIds: readonly string[],
) {
  const removed = new Set([id, ...childIds])
  return checkedIds.filter((checked) => !removed.has(checked))
}

/** How many points one query may hold. It goes by the site's first unit. */
export function getDatapointLimit(units: Units) {
  return isOlderGeneration(units) ? MAX_POINTS_OLDER_UNITS : MAX_POINTS_NEWER_UNITS
}

export function checkDatapointLimit(selected: readonly string[], t: Translate, units: Units) {
  const maxDatapoints = getDatapointLimit(units)
  if (selected.length === 0) return { disable: true, message: t('t3836') }
  if (selected.length <= maxDatapoints) return { disable: false, message: '' }
  return { disable: true, message: t('t3837', { maxDatapoints }) }
}

/** `start` is on the computer's clock. */
export function beganLoggingAfter(cfg: HistoryPointConfig, start: Date) {
  return 1000 * cfg.start_epoch - toClockOffset(cfg.msecsOffset255toPC) >= start.getTime()
}
