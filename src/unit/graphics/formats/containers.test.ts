/*
 * Pins the byte layout of the `.flp`, `.vz2` and "_flp" containers with files spelled out in hex.
 * Each file is a head with the picture, a marker, and optionally a count with its records; the
 * tests write points and compare bytes, read them back, or cut files short and expect a refusal.
 */
import { afterEach, expect, test } from 'vitest'
import { removeSelectedUnit, setSelectedUnit } from '../../site/storedUnits'
import type { UnitRecord } from '../../site/unitRecord'
import {
  parseFlpFile,
  parseLocalVz2File,
  parseUnitViewFile,
  writeFlpDataPoints,
  writeLocalVz2DataPoints,
} from './containers'
import { convertBackgroundFile } from './convertBackgroundFile'
import { parseLocalGraphicFile } from './fileContents'
import type { ProjectDataPoint } from './projectDataPoint'
import { parseProjectFile } from './projectFile'

// The selected unit is shared state that the `.vz2` parser reads, so it must not reach the next
// test.
afterEach(removeSelectedUnit)

/**
 * Spaces only group the digits for the reader; Buffer would stop decoding at the first one.
 */
const hex = (text: string) => Buffer.from(text.replaceAll(' ', ''), 'hex')
const base64 = (text: string) => hex(text).toString('base64')
const zeros = (count: number) => '00'.repeat(count)
const t = (key: string) => key

const PICTURE = 'a1a2a3'
/**
 * The leading 00000003 is the length of the three-byte picture.
 */
const HEAD = `00000003 01 ${zeros(16)} ${PICTURE}`
/**
 * Only the marker differs from the `.vz2` below, and parseFlpFile refuses the other one.
 */
const FLP = `${HEAD} deaddead`
const VZ2 = `${HEAD} deadbeef`

const POINT: ProjectDataPoint = {
  name: '',
  host: 3,
  iPointName: 1,
  iUnits: 0,
  iParameterName: 1,
  iSize: 14,
  nodetype: 2,
  node: 41,
  mod: 5,
  point: 6,
  parmIndex: 0x0107,
  x: 300,
  y: 9,
  generic_node: 0,
}
const LOOK = { iAddress: 1, iColor: '#0a0b0c', iBackgroundColor: '#fffe00' }
/** From the display flags to the parameter index. */
const SHARED = '01 00 01 0e 02 29 05 06 0107'

test.each([
  ['plan.png', false, FLP],
  ['plan.png', true, VZ2],
  ['plan.vz2', true, PICTURE],
  ['plan.PNG', false, undefined],
])('the background %s (local: %s) becomes the file for the unit', (name, isLocal, file) => {
  // The last case has no file: extensions are compared with their case, so the result is
  // undefined.
  expect(convertBackgroundFile({ name }, hex(PICTURE), t, isLocal)).toBe(file && base64(file))
})

test('.flp records replace those of the file, and read back', () => {
  const points = [
    { ...POINT, ...LOOK, x: -5.5, y: 10.6, generic_node: 41 },
    { ...POINT, nodetype: 16, iAddress: 0, iColor: '', iBackgroundColor: '' },
  ]
  // The old file has one record of 48 filler bytes, none of which may survive.
  const written = Buffer.from(writeFlpDataPoints(hex(`${FLP} 0001 ${'77'.repeat(48)}`), points))

  // Fractions are cut towards zero: -5.5 becomes -5 (fffb) and 10.6 becomes 10 (000a). A record
  // has 1 + 10 + 4 + 1 + 1 + 6 + 25 = 48 bytes.
  const first = `03 ${SHARED} fffb 000a 29 01 0a0b0c fffe00 ${zeros(25)}`
  const second = `03 01 00 01 0e 10 29 05 06 0107 012c 0009 ${zeros(33)}`
  expect(written).toEqual(hex(`${FLP} 0002 ${first} ${second}`))

  const read = parseFlpFile(written.toString('base64'))
  // With address 0 the record counts as one without a look, so the size reads as the text 12
  // although 14 was written.
  const lookOfOldRecord = {
    iSize: '12',
    iAddress: 0,
    iColor: '#000000',
    iBackgroundColor: '#ffffff',
  }
  expect(Buffer.from(read.imageParsed)).toEqual(hex(PICTURE))
  // generic_node does not come back as written: 41 reads as 0 here, and the 0 of node type 16 as
  // 2.
  expect(read.projectDatapointsParsed).toEqual([
    { ...POINT, ...LOOK, x: -5, y: 10 },
    { ...POINT, ...lookOfOldRecord, nodetype: 16, generic_node: 2 },
  ])
})

test('.vz2 records have no negative position, and belong to the current unit', () => {
  // Positions are unsigned 16-bit numbers here: -4 is raised to 0, while 40,000 fits (9c40),
  // though it would be too large for a signed one.
  const points = [{ ...POINT, x: -4, y: 40_000.9, generic_node: 41 }]
  const written = Buffer.from(writeLocalVz2DataPoints(hex(VZ2), points))
  expect(written).toEqual(hex(`${VZ2} 0001 ${SHARED} 0000 9c40 ${zeros(32)}`))

  // The record has no host, so the 3 of the point is lost and the selected unit's 7 takes its
  // place.
  setSelectedUnit({ unit_addr: '7' } as UnitRecord)
  expect(parseLocalVz2File(written.toString('base64')).parsedDatapoints).toEqual([
    { ...POINT, host: 7, x: 0, y: 40_000 },
  ])
})

test('a "_flp" record has a host of two bytes, and its file any marker', () => {
  // The host 0102 is 256 + 2 = 258, and x is signed: fffe is -2. The record has 55 bytes.
  const record = `${SHARED} fffe 0009 0102 01 0a0b0c fffe00 ${zeros(32)}`
  expect(parseUnitViewFile(base64(`${HEAD} 12345678 0001 ${record}`)).parsedDatapoints).toEqual([
    { ...POINT, ...LOOK, x: -2, host: 258, generic_node: 1 },
  ])
})

test('a file without records has no points, with or without a count', () => {
  const emptied = Buffer.from(writeFlpDataPoints(hex(FLP), []))
  // A written empty list is a zero count and two more zero bytes; it reads the same as a file that
  // ends at its marker.
  expect(emptied).toEqual(hex(`${FLP} 0000 0000`))
  for (const file of [base64(FLP), emptied.toString('base64')]) {
    expect(parseFlpFile(file).projectDatapointsParsed).toEqual([])
  }
  expect(parseUnitViewFile(base64(HEAD)).parsedDatapoints).toEqual([])
})

const parseForeignVz2 = (file: string) => parseLocalGraphicFile(file, true, t)

// The cuts sit just at the borders: 45 bytes are one short of a `.vz2` record, and 55 bytes fill
// one "_flp" record where the count promises two.
test.each([
  ['an empty .flp', parseFlpFile, '', 'Could not parse flpFile'],
  ['a .vz2 as .flp', parseFlpFile, VZ2, 'Could not parse flpFile'],
  ['a .flp cut behind its count', parseFlpFile, `${FLP} 0001`, 'Could not parse flpFile'],
  ['a .flp as .vz2', parseForeignVz2, FLP, 't3635'],
  ['a .vz2 cut in its record', parseForeignVz2, `${VZ2} 0001 ${zeros(45)}`, 't3635'],
  ['a .vz2 cut in its marker', parseLocalVz2File, `${HEAD} dead`, 'cut off'],
  ['a "_flp" cut in its picture', parseUnitViewFile, HEAD.slice(0, -2), 'cut off'],
  ['a "_flp" short of a record', parseUnitViewFile, `${FLP} 0002 ${zeros(55)}`, 'last record'],
])('%s is refused', (_, parse, file, message) => {
  expect(() => parse(base64(file))).toThrow(message)
})

test.each([
  ['<flpfiles><flpfile name="a.flp"/></flpfiles>', ['a.flp']],
  ['<flpfiles><flpfile name="a"/><flpfile><name>b</name></flpfile></flpfiles>', ['a', 'b']],
  ['', []],
])('the project %s lists %j', async (content, names) => {
  // A name may be an attribute or a child element, and an empty project gives an empty list.
  expect(await parseProjectFile(`<project>${content}</project>`)).toEqual(names)
})
