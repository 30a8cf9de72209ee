// For measuring: `{ menus: { 20091: { 12: longList(500) }, 20105: { 5: longAuditTrail(10_000) } } }`.
import type { StagingRecord } from '../records'
import { all, integer, label, paged, select, type TabRecord } from '../topics/menus/rows'

/** "Setting 1" is a select, "Setting 2" a number, and so on in turn. */
export function longList(length: number): TabRecord {
  const rows = times(length, (number) =>
    number % 2
      ? select(`Setting ${number}`, ['Off', 'Auto', 'On'])
      : integer(`Setting ${number}`, 5),
  )
  return { label: 'Long list', rows }
}

/** For 20001-1 or 20001-3: pages of 100 rows, which hold "Case 1", "Case 2" ..., 48 on each. */
export function searchablePages(pages: number): TabRecord {
  const header = times(3, (number) => label(`Heading ${number}`))
  const cases = times(pages * 48, (number) => [
    label(`Case ${number}`, `00-${number}`, { fields: { devicetype: 250 } }),
    select(' Sample rate', ['Off', '2 min', '1 h'], { ind: 1 }),
  ])
  const rows = [
    ...all({ page: 'every' }, header),
    ...paged(cases, 48),
    label(' ', '', { page: 'every' }),
  ]
  return { label: 'Controllers', rows }
}

export function longAuditTrail(length: number): TabRecord {
  const rows = times(length, (number) =>
    label(`${number}   05/03/24  11:55   Supervisor`, `Control > Setpoint: ${number % 40} bar`),
  )
  return { label: 'Audit trail', readOnly: true, rows: rows.reverse() }
}

/** 80 steps of 8 compressors with four unloaders each, so that a step takes all of 40 bits. */
export function largestStaging(): StagingRecord {
  return {
    compressors: times(8, (number) => ({ capacity: 10 + number, unloaders: [20, 20, 20, 20] })),
    steps: times(80, (number) => 2 ** Math.floor(number / 2) - 1),
  }
}

function times<Item>(length: number, make: (number: number) => Item) {
  return Array.from({ length }, (_, place) => make(place + 1))
}
