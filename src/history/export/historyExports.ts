/*
 * Turns the chosen points and range into a file for the user to save: the unit's own bytes behind
 * a header, a resampled CSV, or a PDF of the charts on the screen. The first two share `query`,
 * which asks the unit afresh and fails when it gets no samples, so they can hold other data than
 * the chart shows. The PDF photographs the page and needs a chart to be there. All three are named
 * after the store and the first point's unit.
 */
import { fromUtcDate } from '@/lib/dates'
import { saveFile } from '@/lib/saveFile'
import { EMPTY_VALUE, type Translate } from '@/lib/text'
import { HistoryFileExtension, historyExportFileName } from '@/unit/history/exportFileName'
import { resampleForCsv, withShownUnits, writeHistoryCsv } from '@/unit/history/historyCsv'
import { fetchHistoryData } from '@/unit/history/historyData'
import { buildHstHeader } from '@/unit/history/hstHeader'
import type { HistoryPointConfig } from '@/unit/history/pointConfig'
import { toHistoryQueryPoints } from '@/unit/history/pointSelection'
import type { HistoryDateRange } from '@/unit/history/samples'
import type { LoginUser } from '@/unit/session/user'
import { formatDate, getUnitPreferences } from '@/unit/site/preferences'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { renderPdf } from '../pdf/renderPdf'
import type { HistoryFormats } from '../state/drawing'
import { writeHstFile } from './hstFile'

/** What the fields and ticks of the page say, which need not be what it has drawn. */
export interface HistorySelection {
  url: string
  /** All that the unit, or the device, logs. */
  cfgs: readonly HistoryPointConfig[]
  selectedIds: readonly string[]
  dateRange: HistoryDateRange
  formats: HistoryFormats
}

export interface HistoryExport extends HistorySelection {
  user: LoginUser | null
  units: readonly UnitRecord[]
  store: Pick<UnitRecord, 'store_name' | 'street' | 'city'>
  t: Translate
}

/**
 * The header takes the range that the answer gives, not the order's, and the raw bytes follow it
 * unchanged.
 */
export async function exportHistoryHst(order: HistoryExport) {
  const { cfgs, selectedIds, formats, t } = order
  const { rawData, dateRange } = await query(order)
  const header = buildHstHeader(cfgs, selectedIds, dateRange, formats, t)
  saveFile(writeHstFile(header, rawData), toFileName(order, HistoryFileExtension.HST))
}

export async function exportHistoryCsv(order: HistoryExport) {
  const { cfgs, dateRange, formats, units, t } = order
  const { sortedData } = await query(order)
  // The view settings start as the login unit's, which another unit need not share.
  const unit = units.find(({ unit_addr }) => Number(unit_addr) === cfgs[0]?.unitAddr)
  const own = getUnitPreferences(unit ?? {})
  const shown = cfgs.map((cfg) => withShownUnits(cfg, formats, own))
  const fileName = toFileName(order, HistoryFileExtension.CSV)
  // Unlike the HST export, this one passes on the range as chosen, not as answered.
  writeHistoryCsv(resampleForCsv(sortedData, shown), dateRange, units, formats, t, fileName)
}

/** Of what the screen shows: it asks the unit nothing. */
export async function exportHistoryPdf(order: HistoryExport) {
  const { formats, user, store, t } = order
  const { store_name, street = '', city = '' } = store
  // Loaded when a PDF is first asked for, as it brings the screenshot library with it.
  const { takeSnapshots } = await import('./snapshots')
  const now = new Date()
  // These are the props that HistoryPdfDocument lays out, already translated. Street and city
  // share one line, which falls back to EMPTY_VALUE only if both are missing.
  const data = {
    title: t('t3864'),
    facts: [
      { label: t('t3182'), value: store_name || EMPTY_VALUE },
      { label: t('t647'), value: formatDate(formats.dateFormat, fromUtcDate(now)) },
      { label: t('t131'), value: street || city ? `${street} ,${city}` : EMPTY_VALUE },
    ],
    snapshots: await takeSnapshots(),
    footerText: t('t3865'),
    generatedAt: now.toString(),
  }
  const pdf = await renderPdf('history', data, user?.language)
  saveFile(pdf, toFileName(order, HistoryFileExtension.PDF))
}

async function query({ url, cfgs, selectedIds, dateRange, formats, user, units }: HistoryExport) {
  const points = toHistoryQueryPoints(selectedIds, cfgs, url)
  const answer = await fetchHistoryData(points, dateRange, user, undefined, formats, units)
  const [rawData] = answer.rawData
  // The message is a translation key. A single sample in one series is enough to go on. An answer
  // without any series counts as empty too, since `every` holds for an empty list.
  if (!rawData || answer.sortedData.every(({ data }) => data.length === 0)) throw new Error('t442')
  return { ...answer, rawData }
}

function toFileName({ store, cfgs }: HistoryExport, extension: HistoryFileExtension) {
  return historyExportFileName(store.store_name, cfgs[0]?.unitName, extension)
}
