import { afterEach, expect, test, vi } from 'vitest'
import { getWallClock, toWallClockChange, type WallClock } from './wallClock'

afterEach(() => vi.unstubAllEnvs())

// The last four are times that do not exist, or exist twice, where the user sits.
test.for([
  ['Pacific/Kiritimati', '2024-03-05T21:30', '05/03/2024 09:30 PM'],
  ['Pacific/Pago_Pago', '2024-01-01T00:15', '01/01/2024 12:15 AM'],
  ['Europe/Berlin', '2024-03-31T02:30', '31/03/2024 02:30'],
  ['America/New_York', '2024-11-03T01:30', '03/11/2024 01:30'],
  ['America/Santiago', '2024-09-08T00:30', '08/09/2024 00:30'],
  ['America/Nuuk', '2024-03-30T23:30', '30/03/2024 23:30'],
])('in %s the clock %s is written as it was read', ([zone, clock, value]) => {
  vi.stubEnv('TZ', zone)
  const iVal = String(Date.parse(`${clock}Z`) / 1000)
  expect(toWallClockChange(getWallClock({ iVal, value }) as WallClock)).toEqual({ ival: iVal })
})

test.for([{ value: '05/03/2024 11:55' }, { iVal: '0', value: '--/--/---- --:--' }, { iVal: '0' }])(
  '%j holds no clock',
  (item) => expect(getWallClock(item)).toBeUndefined(),
)
