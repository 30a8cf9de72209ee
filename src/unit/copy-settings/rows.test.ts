/*
 * Feeds lines as the unit sends them to the row builders of the copy wizard, and compares the
 * rows. The later tests pass the rows of one reading into the next, since the progress of a target
 * depends on what was seen before.
 */
import { expect, test } from 'vitest'
import { buildAlarmSelectionRows, buildGraphSelectionRows } from './selectionRows'
import { getSourceIndex } from './sourceIndex'
import { buildSourceAlarmRows, buildSourceGraphRows, hasAlarmAction } from './sourceRows'
import {
  advanceCopyProgress,
  buildCopyProgressRows,
  buildDeviceRows,
  type CopyProgressRow,
} from './targets'

const pageOf = (name: string) => [{ page: '0', items: [{ name }] }]

// The first line holds two level words, and the last of them is the level. "Normalised" has one
// only inside a longer word, so the whole line becomes the action. Without a known word the line
// is split from its end, where a single character counts as the action.
test.each([
  ['Normal light off Log only 3', 'Normal light off', 'Log only', '3'],
  ['Tür offen Störung (1) 0', 'Tür offen', 'Störung (1)', '0'],
  ['Normalised', '', '', 'Normalised'],
  ['Door open Kritisch 4', 'Door open', 'Kritisch', '4'],
  ['Door open Kritisch', 'Door open', 'Kritisch', ''],
  ['Kritisch', '', 'Kritisch', ''],
])('the alarm line "%s"', (line, name, settings, actionValue) => {
  // The empty word must be ignored: every text contains it, so "Door open Kritisch 4" would never
  // be split from its end.
  const [row] = buildAlarmSelectionRows(pageOf(line), ['Log only', 'Normal', 'Störung (1)', ''])
  expect(row).toMatchObject({ name, settings, actionValue })
})

test('a point and its interval part at a run of blanks only', () => {
  // The two blanks after "u17" stay in the name; only the five before "2 min" divide.
  const [row] = buildGraphSelectionRows(pageOf('u17  Ther air     2 min'))
  expect(row).toMatchObject({ name: 'u17  Ther air', interval: '2 min' })
})

test('an alarm takes the action line that follows it, and offers it from level 2', () => {
  const action = { name: 'Aktion', token: '6|{Action} ', value: '1' }
  const alarm = (name: string, iVal: string) => ({ name, iVal, token: '4|{Level}' })
  const items = [{ token: '0|' }, alarm('A', '4'), action, alarm('B', '2'), alarm('C', '1'), action]
  const rows = buildSourceAlarmRows(items, [], '0')
  // B has the level but no action line after it, and C has the line but too low a level.
  expect(rows.map((row) => [row.name, row.action, hasAlarmAction(row)])).toEqual([
    ['A', '1', true],
    ['B', '', false],
    ['C', '1', false],
  ])
})

test('a logged point without a HACCP line has none, and never borrows the next point', () => {
  // S3 is followed directly by S4, whose `iVal` must not be read as the HACCP value of S3.
  const items = [
    { name: 'Log: S2 : x', listdata: [{ datavalue: '1', _: 'Own' }] },
    { name: 'HACCP', iVal: '1' },
    { name: 'Log: S3' },
    { name: 'Log: S4', iVal: '2' },
  ]
  const rows = buildSourceGraphRows(items, [{ datavalue: '0', _: 'Shared' }], '0')
  expect(rows.map((row) => [row.point, row.logList[0]?.label, row.haccp, !row.haccpItem])).toEqual([
    ['S2', 'Own', true, false],
    ['S3', 'Shared', false, true],
    ['S4', 'Shared', false, true],
  ])
})

// "12 Dairy XY1" contains "2 Dairy XY1", so an equal option has to win over one that only holds
// the text. The result is one less than the option's number: 5 gives "4".
test.each([
  ['its equal, not a longer namesake', '2 Dairy XY1', ['0', '3', '5'], '4'],
  ['one that only holds the text', '12 Dairy', ['0', '3', '5'], '2'],
  ['nobody when it has gone offline', '2 Dairy XY1', ['0', '3'], undefined],
  ['nobody without a choice', 'None', ['0', '3', '5'], undefined],
])('the source is %s', (_, value, offered, bpidx) => {
  const listdata = [
    { datavalue: '0', _: 'None' },
    { datavalue: '3', _: '12 Dairy XY1' },
    { datavalue: '5', _: '2 Dairy XY1' },
  ]
  // The choice is still named in the full list, but the controllers on offer may lack it. Then the
  // longer namesake must not take its place.
  const online = listdata.filter(({ datavalue }) => offered.includes(datavalue))
  expect(getSourceIndex('20104', [{}, { value, listdata }], [{}, { listdata: online }])).toBe(bpidx)
})

test('unticked targets are listed, and buttons are not', () => {
  const items = [
    { name: 'Select all', toggle: '0' },
    { name: 'Dairy 2 XY1 13', toggle: '1', toggleVal: '0' },
    { name: 'No number', toggle: '1', toggleVal: '1', bnum: '0' },
  ]
  // Arrays must match in length here, so this also shows that "Select all" gives no row.
  expect(buildDeviceRows(items)).toMatchObject([
    { name: 'Dairy 2', model: 'XY1', address: '13' },
    { name: '', model: '', address: '' },
  ])
})

test('targets are followed when one leaves the list, and namesakes apart', () => {
  const toLines = (statuses: [name: string, value: string][]) =>
    statuses.map(([name, value]) => ({ name: `${name} XY1 13`, value }))
  const rows = buildCopyProgressRows(
    toLines([
      ['Fish', 'Copy'],
      ['Dairy', 'Copy'],
      ['Dairy', 'Copy'],
    ]),
  )
  // `rows` is not replaced, so both checks start from the same three targets.
  const copyingAfter = (...statuses: [name: string, value: string][]) =>
    advanceCopyProgress(rows, toLines(statuses), [], 0).map(({ isCopying }) => isCopying)

  // Fish has left the list. Matching by position would give it the first "Done".
  expect(copyingAfter(['Dairy', 'Done'], ['Dairy', 'Done'])).toEqual([true, false, false])
  // The namesakes are told apart by their order: the first Dairy is still copying, the second is
  // done.
  expect(copyingAfter(['Fish', 'Done'], ['Dairy', 'Copy'], ['Dairy', 'Done'])).toEqual([
    false,
    true,
    false,
  ])
})

const TARGET = 'Dairy 2 XY1 13'
/**
 * Without a value the target is missing from the list, and only the two head lines remain, which
 * must not become rows.
 */
const toLines = (value?: string, name = TARGET) => [
  { name: ' ', bnum: '4' },
  { name: 'Start copy', bnum: '0' },
  ...(value === undefined ? [] : [{ name, value }]),
]

// Each status is one reading. A time in the text means done, in whatever language; an empty status
// or a word for "copy" in any case means still copying. A finished target stays finished when it
// leaves the list.
test.each([
  [['Done 00:02'], 'a check and 00:02'],
  [['Fertig nach 1:00:02 '], 'a check and 1:00:02'],
  [['Fertig'], 'Fertig'],
  [['Failed offline'], 'Failed offline'],
  [['', 'KOPIEREN'], 'copying'],
  [['', 'Copy'], 'copying'],
  [['', 'Kopie'], 'copying'],
  [['Done 00:02', undefined], 'a check and 00:02'],
  [[undefined], 'copying'],
])('a target that says %j shows %s', (statuses, shown) => {
  const words = ['Kopieren', 'Kopie']
  let rows = buildCopyProgressRows(toLines('Copy'))
  // The clock stands at 0 throughout, so no absence here lasts long enough to count.
  for (const status of statuses) rows = advanceCopyProgress(rows, toLines(status), words, 0)
  const showsOf = ({ isCopying, time, status }: CopyProgressRow) =>
    isCopying ? 'copying' : time ? `a check and ${time}` : status
  expect(rows.map(showsOf)).toEqual([shown])
})

test('a target that the list lacks for 30 s is not confirmed, unless it is done after all', () => {
  let rows = buildCopyProgressRows(toLines('Copy'))
  // Each call replaces `rows`, so the checks below are one sequence and depend on their order.
  const after = (seconds: number, status?: string) => {
    rows = advanceCopyProgress(rows, toLines(status), [], seconds * 1000)
    return rows.map(({ isCopying, status, time }) => [isCopying, status, time])
  }
  expect(after(1)).toEqual([[true, 'Copy', undefined]])
  // Seen again, which ends the first absence. The next one counts from 40, so 69 is only 29 s and
  // 70 completes the 30.
  expect(after(30, 'Copy')).toEqual([[true, 'Copy', undefined]])
  expect(after(40)).toEqual([[true, 'Copy', undefined]])
  expect(after(69)).toEqual([[true, 'Copy', undefined]])
  expect(after(70)).toEqual([[false, '', undefined]])
  // Once given up, a target does not go back to copying, but a time still completes it.
  expect(after(71, 'Copy')).toEqual([[false, '', undefined]])
  expect(after(72, 'Done 00:02')).toEqual([[false, 'Done 00:02', '00:02']])
})
