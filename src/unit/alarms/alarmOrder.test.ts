import { expect, test } from 'vitest'
import { DateFormat } from '../site/preferences'
import { toSortableMoment } from './alarmOrder'

const { DDMMYY, DDMMYYYY, MMDDYY, MMDDYYYY } = DateFormat

test('moments rise with the time, in every date format and on either clock', () => {
  const rising: Parameters<typeof toSortableMoment>[] = [
    ['', ''],
    ['01/01/70', '00:10', DDMMYY],
    ['12/31/2023', '23:59', MMDDYYYY],
    ['05/03/24', '12:05 AM', DDMMYY],
    ['05/03/24', '9:30', DDMMYY],
    ['03/05/24', '11:00 AM', MMDDYY],
    ['05/03/2024', '11:00:30', DDMMYYYY],
    ['05/03/24', '12:10 PM', DDMMYY],
    ['03/05/2024', '01:00PM', MMDDYYYY],
    ['05/03/24', '13:01', DDMMYY],
    ['01/04/2024', '00:00'],
  ]
  const sorted = rising.toReversed().sort((a, b) => toSortableMoment(...a) - toSortableMoment(...b))
  expect(sorted).toEqual(rising)
})
