import type { CsvRow } from '@/lib/csv'
import { chunkArray } from '@/lib/lists'

export interface HaccpRow {
  name: string
  /** One for each of `HACCP_HOURS`. An hour without a value reads "-". */
  hours: { value: string; defrost: boolean }[]
}

export const HACCP_HOURS = Array.from({ length: 24 }, (_, hour) => hour)

/** The records of store, unit, date and hours come first. */
const FIRST_POINT = 4

/** A point has two records: its values, then its defrost marks. Only what both have counts. */
export function buildHaccpRows({ jsonFile }: { jsonFile: readonly CsvRow[] }): HaccpRow[] {
  const records = jsonFile.slice(FIRST_POINT).map((record) => Object.values(record))
  return chunkArray(records, 2).flatMap(([[name = '', ...values] = [], flags]) => {
    if (!flags) return []
    const hours = HACCP_HOURS.map((hour) => {
      const flag = flags[hour + 1]
      return { value: (flag !== undefined && values[hour]) || '-', defrost: flag === 'Y' }
    })
    return { name, hours }
  })
}

/** For file names, so it ends before a further colon. */
export function getHaccpStoreName(records: readonly CsvRow[]): string | undefined {
  return cellOf(records, 0, 0).split(':')[1]
}

/** The store and the day as the unit wrote them. */
export function getHaccpHeading(records: readonly CsvRow[]) {
  const storeCell = cellOf(records, 0, 0)
  return { store: storeCell.slice(storeCell.indexOf(':') + 1), date: cellOf(records, 2, 1) }
}

export function getHaccpPdfName(storeName: string | undefined, day: Date): string {
  return `HACCP - ${storeName ?? ''} - ${day.toISOString().slice(0, 10)}.pdf`
}

function cellOf(records: readonly CsvRow[], record: number, column: number) {
  return Object.values(records[record] ?? {})[column] ?? ''
}
