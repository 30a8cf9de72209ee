/*
 * Runs the reads against a simulated site and checks both the commands that reach the unit and the
 * records made from its replies. Each test logs in first, because the reads need the URL and the
 * user that the login gives.
 */
import { expect, test } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { TimeFormat, UnitTimeFormat } from '../site/preferences'
import { XmlAction } from '../wire/vocabulary'
import {
  fetchHvacUnitSchedules,
  fetchHvacUnits,
  readHvacUnits,
  readScheduleList,
} from './scheduleReads'
import { toHvacScheduleRecords } from './scheduleRows'

/**
 * Only t423 gets a word of its own, the one that a unit's dehumidification type is compared with.
 * Other keys come back unchanged, hence the name t3336 below.
 */
const translate = (key: string) => (key === 't423' ? 'NONE' : key)

test('only an HVAC unit that dehumidifies is asked for that branch, whose failure counts', async () => {
  const setbacks = { dehumidification: [{ on: '00:05', off: '18:30' }] }
  const site = oneUnitSite({ hvac: [{ name: 'Dry' }, { name: 'Bakery', setbacks }] })
  const { main, url, user } = await logInToSite(site)
  const [dry = {}, bakery = {}] = await readHvacUnits(url, user)

  // Both units are read before the commands are looked at, so the single `read_branch` for AH[2]
  // proves that the first unit caused none.
  await fetchHvacUnitSchedules(url, user, dry, translate)
  const detail = await fetchHvacUnitSchedules(url, user, bakery, translate)
  expect(commandsOf(main).filter((command) => command.includes('read_branch'))).toEqual([
    expect.stringContaining(
      'eds_only=1 action=read_branch tag_id=SYS.AHS.AH[2].DEH full=1 detail=1',
    ),
  ])
  expect(toHvacScheduleRecords(detail, TimeFormat.FORMAT_12, translate)).toMatchObject([
    { index: '1', name: 't3336', usage: 'Cooling', start: '12:05 AM', stop: '06:30 PM' },
  ])

  // The main detail still loads here; the failed second request alone must reject the whole read
  // instead of yielding a detail without its branch.
  main.trouble('http-500', { action: 'read_branch' })
  await expect(fetchHvacUnitSchedules(url, user, bakery, translate)).rejects.toThrow()
})

test('a lone HVAC unit without a name is known by its model and number', async () => {
  const { main, url, user } = await logInToSite(oneUnitSite())
  // A single `hvac` element must still arrive as a list of one, and its empty name must count as
  // missing.
  main.trouble({
    reply: '<resp error="0"><hvacs><hvac name="" device_id="RTU-9" ahindex="4"/></hvacs></resp>',
  })
  expect(await fetchHvacUnits(url, user)).toMatchObject([{ id: 'hvac-4', name: 'RTU-9 4' }])
})

test('a list comes on the clock that was asked for, whatever the unit is set to', async () => {
  const holidays = [{ name: 'Eve', start: '24/12', open: '08:00', close: '14:00' }]
  const { url, user } = await logInToSite(oneUnitSite({ holidays }))
  const reply = readScheduleList('0', url, user, XmlAction.READ_HOLIDAYS, UnitTimeFormat.meridiem)
  expect((await reply).holiday).toMatchObject([{ desc: 'Eve', close: '02:00 PM' }])
})
