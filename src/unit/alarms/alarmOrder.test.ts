import { expect, test } from 'vitest'
import { toSortableMoment } from './alarmOrder'

test('moments rise with the time, on either clock, and a missing one is the lowest', () => {
  const rising = [
    ['', ''],
    ['31/12/23', '23:59'],
    ['05/03/24', '12:05 AM'],
    ['05/03/24', '9:30'],
    ['05/03/24', '11:00 AM'],
    ['05/03/24', '11:00:30'],
    ['05/03/24', '12:10 PM'],
    ['05/03/24', '01:00PM'],
    ['05/03/24', '13:01'],
    ['01/04/24', '00:00'],
  ]
  const sorted = rising.toReversed().sort((a, b) => toSortableMoment(...a) - toSortableMoment(...b))
  expect(sorted).toEqual(rising)
})
