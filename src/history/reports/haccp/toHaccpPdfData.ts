/*
 * Gathers the translated labels, the heading values and the rows that the HACCP PDF needs. It is a
 * plain mapping without state, so the PDF side receives finished texts.
 */
import type { TFunction } from 'i18next'
import type { CsvRow } from '@/lib/csv'
import { fromUtcDate } from '@/lib/dates'
import { getHaccpHeading, type HaccpRow } from '@/unit/reports/haccpRows'
import type { UnitRecord } from '@/unit/site/unitRecord'
import type { PdfData } from '../../pdf/documents'

export interface HaccpDay {
  /** Its midnight in UTC. */
  day: Date
  /**
   * The raw records behind rows. Store and date of the heading are read from these, so both must
   * belong to the same day.
   */
  records: readonly CsvRow[]
  rows: readonly HaccpRow[]
  unit: UnitRecord | undefined
}

export function toHaccpPdfData(report: HaccpDay, t: TFunction): PdfData<'haccp'> {
  const { day, records, rows, unit } = report
  const { store, date } = getHaccpHeading(records)
  // Either part may be missing: with a city alone, the trim removes the leading space, and without
  // a unit the address is empty.
  const address = `${unit?.street ?? ''} ${unit?.city ?? ''}`.trim()
  return {
    rows,
    leftInfoItems: [
      { label: t('t3182'), value: store },
      { label: t('t647'), value: date },
      { label: t('t131'), value: address },
    ],
    // To be filled in by hand.
    rightInfoItems: [{ label: t('t76') }, { label: t('t3146') }, { label: t('t647') }],
    texts: {
      point: t('t3111'),
      page: t('t282'),
      of: t('t114'),
      period: `${t('t3181')} ${fromUtcDate(day).toDateString()}`,
    },
  }
}
