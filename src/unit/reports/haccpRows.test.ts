/*
 * Checks how the records of a report become rows of 24 hours, and how the store and the date are
 * read for the heading and the file name. The cases are written as CSV lines and go through the
 * real parser, so the record layout is tested along with the rows.
 */
import { expect, test } from 'vitest'
import { parseCsv } from '@/lib/csv'
import { buildHaccpRows, getHaccpHeading, getHaccpPdfName, getHaccpStoreName } from './haccpRows'

/**
 * The parser takes the first line as its header, so the next four are the records that
 * buildHaccpRows skips.
 */
const recordsOf = (storeCell: string, ...lines: string[]) =>
  parseCsv(['HACCP Report', storeCell, 'Unit,0', 'Date,20/12/26', 'Hour,0,1', ...lines].join('\n'))

/** A row's name and hours, without the missing ones at the end; "*" marks a defrost. */
function readRows(...lines: string[]) {
  return buildHaccpRows({ jsonFile: recordsOf('Store:Main', ...lines) }).map(({ name, hours }) => {
    // Checked before the trailing " -" cells are cut off, which would hide a wrong count.
    expect(hours).toHaveLength(24)
    const cells = hours.map(({ value, defrost }) => value + (defrost ? '*' : ''))
    return [name, ...cells].join(' ').replace(/( -)+$/, '')
  })
}

test.each([
  ['a zero is a value, an empty cell is none', ['A,0,,-2', 'A,N,Y,N'], ['A 0 -* -2']],
  ['only "Y" marks a defrost', ['A,1,2,3', 'A,y,Yes,Y'], ['A 1 2 3*']],
  ['values end where their marks end', ['A,1,2,3', 'A,N'], ['A 1']],
  ['marks outlast their values', ['A,1', 'A,N,Y'], ['A 1 -*']],
  ['a last point without marks is dropped', ['A,1', 'A,N', 'B,2'], ['A 1']],
  ['a 25th hour is left out', [`A${','.repeat(25)}9`, `A${',N'.repeat(25)}`], ['A']],
  ['the heading gives no row', [], []],
])('%s', (_, lines, rows) => {
  expect(readRows(...lines)).toEqual(rows)
})

// Without a colon, indexOf gives -1 and slice(0) keeps the whole cell, while split has no second
// part and the file name gets an empty store.
test.each([
  ['Store:Main', 'Main', 'HACCP - Main - 2026-12-20.pdf'],
  ['Store:Main:Street', 'Main:Street', 'HACCP - Main - 2026-12-20.pdf'],
  ['Main', 'Main', 'HACCP -  - 2026-12-20.pdf'],
])('the cell "%s" is printed as "%s" and saved as "%s"', (cell, store, fileName) => {
  const records = recordsOf(cell)
  expect(getHaccpHeading(records)).toEqual({ store, date: '20/12/26' })
  expect(getHaccpPdfName(getHaccpStoreName(records), new Date('2026-12-20T00:00Z'))).toBe(fileName)
})
