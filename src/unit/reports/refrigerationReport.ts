import { format } from 'date-fns'
import { guardFormula } from '@/lib/csv'
import { saveFile } from '@/lib/saveFile'
import { isOneOfWords, type Translate } from '@/lib/text'
import type { DeviceRecord } from '../devices/deviceRecord'

type Device = Pick<DeviceRecord, (typeof REFRIGERATION_COLUMNS)[number]['field']>

/** A cell for each of `REFRIGERATION_COLUMNS`; none where the unit gave no value. */
export type RefrigerationReportRow = (string | undefined)[]

export const REFRIGERATION_COLUMNS = [
  { field: 'name', csvName: 'Devicename', title: 't4', width: '15%' },
  { field: 'modelname', csvName: 'Model', title: 't355', width: '15%' },
  { field: 'value', csvName: 'CurrentValue', title: 't133', width: '14%' },
  { field: 'ctrl_val', csvName: 'SetPoint', title: 't161', width: '14%' },
  { field: 'alarm', csvName: 'Alarm', title: 't160', width: '14%' },
  { field: 'defrost', csvName: 'Defrost', title: 't403', width: '14%' },
  { field: 'addr', csvName: 'Address', title: 't57', width: '14%' },
] as const

/** Units tell a state by its digit or by a word, in English or in the user's language. */
const STATES = {
  alarm: [
    ['No', 't299'],
    ['Yes', 't298'],
  ],
  defrost: [
    ['Off', 't63'],
    ['On', 't64'],
  ],
} as const

const NAME_LINE_LENGTH = 30
const LINES_OF_A_PAGE = 29

/** The one source of the CSV, the PDF and the printout. */
export function toRefrigerationRows(
  devices: readonly Device[],
  t: Translate,
): RefrigerationReportRow[] {
  return devices.map((device) =>
    REFRIGERATION_COLUMNS.map(({ field }) => {
      if (field === 'name') return device.name?.trim()
      if (field !== 'alarm' && field !== 'defrost') return device[field]
      const texts = STATES[field].map(([word, key], digit) => ({
        text: t(key),
        isMeant: isOneOfWords(device[field], [String(digit), word, t(key)]),
      }))
      return texts.find(({ isMeant }) => isMeant)?.text ?? ''
    }),
  )
}

/** Without an extension. */
export function getRefrigerationReportName(now = new Date()): string {
  return `HM60A_Refrigeration_Report_${format(now, 'yyyyMMdd_HHmmss')}`
}

export function exportRefrigerationCsv(rows: readonly RefrigerationReportRow[], name: string) {
  saveFile(new Blob([formatRefrigerationCsv(rows)], { type: 'text/csv' }), `${name}.csv`)
}

/** Every value stands in quotes, and lines end as on Windows: those who read this file expect it. */
export function formatRefrigerationCsv(rows: readonly RefrigerationReportRow[]): string {
  const quote = (cell: string | undefined) =>
    cell === undefined ? '' : `"${guardFormula(cell).replaceAll('"', '""')}"`
  const header = REFRIGERATION_COLUMNS.map(({ csvName }) => csvName)
  return [header, ...rows.map((row) => row.map(quote))].map((line) => line.join(',')).join('\r\n')
}

/** Cuts the rows into the pages of the PDF, by the lines that their names will take. */
export function toRefrigerationPages(rows: readonly RefrigerationReportRow[]): string[][][] {
  const pages: string[][][] = []
  let linesLeft = 0
  for (const row of rows) {
    const lines = Math.ceil((row[0]?.length ?? 0) / NAME_LINE_LENGTH)
    if (pages.length === 0 || lines > linesLeft) {
      pages.push([])
      linesLeft = LINES_OF_A_PAGE
    }
    pages.at(-1)?.push(row.map((cell) => cell ?? ''))
    linesLeft -= lines
  }
  return pages
}
