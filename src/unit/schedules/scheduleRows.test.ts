/*
 * Follows schedules from a unit's reply to the rows and on to the CSV text. `nodesOf` builds the
 * refrigeration tree from device records, `schedule` builds the entries of a reply, and
 * `buildScheduleRows` joins the two by the id of a tree item. Most expectations are CSV lines, so
 * they cover the order of the columns and the joining of case names as well.
 */
import { expect, test } from 'vitest'
import { flattenItems } from '@/lib/trees'
import type { DeviceRecord } from '../devices/deviceRecord'
import { ComboCode, SType } from '../devices/enumerations'
import { TimeFormat } from '../site/preferences'
import type { TextRecord } from '../wire/reply'
import { annotateRefrigerationPacks, buildRefrigerationScheduleNodes } from './refrigerationNodes'
import { formatSchedulesCsv } from './scheduleColumns'
import type { DeviceSchedule } from './scheduleReads'
import { buildScheduleRows } from './scheduleRows'
import type { ScheduleTreeNode } from './vocabulary'

const { FORMAT_12, FORMAT_24 } = TimeFormat

/** One rack, listed as a unit does: each suction group is followed by its cases. */
function nodesOf(...groups: [group: DeviceRecord, ...cases: DeviceRecord[]][]) {
  const rack = { type: 'RACK', stype: SType.S_TYPE_RACK, combo: ComboCode.COMBO_RACK, arg1: '1' }
  const others = ['COND', 'DRIVE', 'COND'].map((type) => ({ type, arg1: '1' }))
  // A group's own fields are spread last and replace the defaults, which is how a case becomes an
  // `EVAPIO`. The first group ends up as suction00, the second as suction01.
  const members = groups.flatMap(([group, ...cases], place) => [
    {
      type: 'PACK',
      combo: ComboCode.COMBO_SUCTION,
      arg1: `${place + 2}`,
      arg2: '1',
      ...group,
    },
    ...cases.map((item) => ({ type: 'EVAP', stype: SType.S_TYPE_EVAP, arg2: '1', ...item })),
  ])
  const packs = annotateRefrigerationPacks([rack, ...others, ...members])
  return buildRefrigerationScheduleNodes(packs, (key) => key)
}

/**
 * Builds one entry of a device reply; each further argument is one period and becomes one row.
 */
function schedule(id: string, schedType: string, ...sch_detail: TextRecord[]): DeviceSchedule {
  return { name: `No. ${id}`, schedules: { id, schedType, schedules: { sch_detail } } }
}

/**
 * Drops the header and the empty text that follows the final line break.
 */
const csvLines = (...args: Parameters<typeof formatSchedulesCsv>) =>
  formatSchedulesCsv(...args)
    .split('\n')
    .slice(1, -1)

test('the tree has the kinds in use, and a group counts its cases and their schedules', () => {
  // This case has a shutdown schedule but no schedule id, so the Shutdown branch appears while its
  // counts stay 0 and its ids end at the group.
  const shutsDown = { type: 'EVAPIO', shutdown_schedules: {}, shutdown_sched_cnt: '1' }
  const nodes = nodesOf(
    [
      { name: 'A' },
      ...['5', '5', '0', '7'].map((id) => ({ defrost_sch_id: id, case_light_sch_id: '0' })),
    ],
    [{ name: 'B', night_setback_sch_id: '2' }, shutsDown],
  )
  // The ids 5, 5, 0 and 7 mean three cases on two different schedules, as "0" stands for none. All
  // the case light ids are "0", so that kind has no branch. Kind and pack nodes carry no counts,
  // and the trim removes the blanks left for them.
  expect(
    flattenItems<ScheduleTreeNode>(nodes).map(({ id, totalCase, totalSchedules }) =>
      [id, totalCase, totalSchedules].join(' ').trim(),
    ),
  ).toEqual([
    ...['Defrost', 'Defrost-pack01-5-5-7', 'Defrost-suction00-5-5-7 3 2', 'Defrost-suction01 0 0'],
    ...['Shutdown', 'Shutdown-pack01', 'Shutdown-suction00 0 0', 'Shutdown-suction01 0 0'],
    ...['Night Setback', 'Night Setback-pack01'],
    ...['Night Setback-suction00 0 0', 'Night Setback-suction01 0 0'],
  ])
})

test("a defrost lasts 30 minutes, on its first start's days, for its own group's cases", () => {
  const nodes = nodesOf(
    [{ name: 'A' }, { name: 'Elsewhere', defrost_sch_id: '5' }],
    [
      { name: 'B' },
      ...['5', '6', '5'].map((id, place) => ({ name: `Case #${place}`, defrost_sch_id: id })),
    ],
  )
  const period = (on_time: string, weekdays: string, holidays: string) => ({
    on_time,
    off_time: '-',
    weekdays,
    holidays,
  })
  // Two of these must drop out: the first has a wanted id but type 1, which is not a defrost, and
  // the last has a defrost type but an id that the item does not name.
  const device = [
    schedule('5', '1', period('09:00 AM', 'S', '1')),
    schedule('5', '6', period('11:45 AM', 'MT', '1'), period('11:45 PM', 'F', '2')),
    schedule('6', '5', period('12:10 AM', 'A', '3')),
    schedule('7', '4', period('09:00 AM', 'S', '1')),
  ]
  // The repeated 5 in the item id does not repeat rows, because the ids only filter the reply's
  // entries. The case "Elsewhere" also uses schedule 5 but sits in the other group, so it is not
  // listed.
  const rows = buildScheduleRows({ device }, 'Defrost-suction01-5-6-5', FORMAT_12, nodes)
  expect(csvLines(rows, 'device')).toEqual([
    '5,No. 5,"Case #0,Case #2",,,11:45 AM,12:15 PM,1,MT',
    '5,No. 5,"Case #0,Case #2",,,11:45 PM,12:15 AM,1,MT',
    '6,No. 6,Case #1,,,12:10 AM,12:40 AM,3,A',
  ])
})

test('I/O-module cases with equal defrosts share their rows', () => {
  const ioCase = (name: string, starts: string[], more = {}) => ({
    name,
    type: 'EVAPIO',
    schedules: {
      num_scheds: `${starts.length}`,
      start: starts.map((_) => ({ _ })),
      defr_days: '62',
      defr_hdays: '5',
      ...more,
    },
  })
  // With 45 minutes, a start at 23:30 ends at 00:15. The masks read from the lowest bit: 62 sets
  // bits 1 to 5 and gives MTWRF, 5 sets bits 0 and 2 and gives holidays 1 and 3.
  const electric = { interval: '45', defrost_type: '4' }
  const nodes = nodesOf([
    { name: 'A' },
    ioCase('Roses', ['5', '2330'], electric),
    ioCase('=Herbs', ['630']),
    ioCase('Tulips', ['5', '2330'], electric),
  ])
  // Roses and Tulips share two starts and Herbs has one, which makes three schedules for three
  // cases.
  expect(nodes[0]?.items[0]?.items[0]).toMatchObject({ totalCase: 3, totalSchedules: 3 })
  // The reply is empty, so these rows come from the tree alone. Without an interval or a type,
  // Herbs gets dashes. The apostrophe keeps a spreadsheet from taking its name for a formula.
  expect(csvLines(buildScheduleRows({}, 'Defrost-suction00', FORMAT_24, nodes), 'device')).toEqual([
    '-,Defrost,"Roses,Tulips",Electric,Defrost,00:05,00:50,13,MTWRF',
    '-,Defrost,"Roses,Tulips",Electric,Defrost,23:30,00:15,13,MTWRF',
    "-,Defrost,'=Herbs,-,Defrost,06:30,-,13,MTWRF",
  ])
})

test("the store's noon and midnight are told apart, also at the second look at one reply", () => {
  const at = (hour: string) => ({ hour, minute: '00', units: 'AM' })
  const reply = { days: { day: [{ id: '7', value: 'Sunday', open: at('12'), close: at('00') }] } }
  // Were the reply changed in place, the first look would turn the closing 00:00 AM into 12:00 AM,
  // and the second would take that for noon.
  const look = () => csvLines(buildScheduleRows(reply, 'store-hours', FORMAT_12, []), 'store')
  expect([...look(), ...look()]).toEqual(Array(2).fill('7,Sunday,12 : 00 PM,12 : 00 AM'))
})

test.for([
  ['store-holidays', { holiday: [{ holiday_count: '0' }] }],
  ['store-holidays', {}],
  ['Lighting-ZONE-2', { zone: { schedules: { schedule: [{ count: '0' }] } } }],
  ['Lighting-ZONE-2', { zone: {} }],
  ['Shutdown-suction00', { device: [schedule('0', '3', { on_time: '01:00' })] }],
] satisfies [string, object][])('%s has no rows for %j', ([id, reply]) => {
  // The shutdown item gives nothing for a different reason than the empty replies: its id names no
  // schedule, so no kind matches it.
  expect(buildScheduleRows(reply, id, FORMAT_24, [])).toEqual([])
})
