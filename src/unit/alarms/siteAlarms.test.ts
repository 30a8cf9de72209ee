import { expect, onTestFinished, test, vi } from 'vitest'
import { saveFile } from '@/lib/saveFile'
import { oneUnitSite, twoUnitSite } from '../../../simulator/sites/smallSites'
import type { RunningUnit } from '../../../simulator/startSite'
import { logInToSite } from '../../../testing/logInToSite'
import { XmlErrorCode } from '../wire/errorCodes'
import { READ_TIME_LIMIT_MS } from '../wire/timeLimit'
import { exportAlarmHistory, exportAlarmsCsv } from './alarmExports'
import { AlarmState } from './alarms'
import {
  acknowledgeAlarms,
  fetchActiveAlarmDetails,
  fetchActiveAlarmReport,
  fetchActiveAndAckedAlarmRefs,
  fetchAlarmDetailsPage,
  fetchAlarmRefs,
} from './siteAlarms'

vi.mock('@/lib/saveFile')

const { ACTIVE, ACKED } = AlarmState
const DETAILS = 'alarm_detail_group'

const alarmsNamed = (name: string, length: number) => ({
  alarms: Array.from({ length }, (_, index) => ({ name: `${name} ${index}` })),
})

test('the lists join the units, and each read has its own way with one that fails', async () => {
  const { main, annex, url, user, units } = await logInToSite(twoUnitSite())
  const readActive = () => fetchAlarmRefs([url, ACTIVE, user, units])
  const count = () => fetchActiveAndAckedAlarmRefs([url, user, units, [ACTIVE, ACKED]])
  expect(await readActive()).toEqual(['0-1043', '1-2001'])
  expect(await count()).toEqual({ active: ['1043', '2001'], acked: ['1042'] })

  annex?.trouble('http-500', { times: Infinity })
  expect(await readActive()).toEqual(['0-1043'])
  await expect(count()).rejects.toThrow()
  expect(await fetchActiveAlarmReport([url, user, units])).toMatchObject({
    alarms: [{ deviceName: 'Dairy 1' }],
    failedUnits: ['1'],
  })

  annex?.recover()
  const forgetsSession = { error: XmlErrorCode.INVALID_USER_REQUEST }
  annex?.trouble(forgetsSession, { times: Infinity })
  expect(await readActive()).toEqual(['0-1043'])
  main.trouble(forgetsSession)
  await expect(readActive()).rejects.toMatchObject({ code: 100 })
})

test('a poll is marked for the selected unit only, that of the lists for all', async () => {
  const { main, annex, url, user, units } = await logInToSite(twoUnitSite())
  await fetchActiveAlarmReport([url, user, units, true])
  await fetchAlarmRefs([url, ACTIVE, user, units, true])

  const marks = (unit?: RunningUnit) => unit?.log.map(({ attributes }) => attributes.session_update)
  expect(marks(main)).toEqual(['no', 'no', 'no'])
  expect(marks(annex)).toEqual([undefined, undefined, 'no'])
})

test('details come in pages of 14, and a second try neither loses nor repeats one', async () => {
  const { main, annex, url, user, units } = await logInToSite(
    twoUnitSite(alarmsNamed('Main', 20), alarmsNamed('Annex', 10)),
  )
  annex?.trouble('http-500', { action: DETAILS })
  const refs = await fetchAlarmRefs([url, ACTIVE, user, units])
  const alarms = await fetchActiveAlarmDetails(url, refs, user, units)

  expect(new Set(alarms.map(({ name }) => name)).size).toBe(30)
  expect(alarms.map(({ pageIndex }) => pageIndex).join('')).toMatch(/^0{14}1{14}22$/)
  expect(main.commands(DETAILS)).toHaveLength(2)
})

test('a page fails as a whole when a unit fails twice; an empty one asks nobody', async () => {
  const { main, annex, url, user, units } = await logInToSite(twoUnitSite())
  const readPage = (index: number) =>
    fetchAlarmDetailsPage([url, ACTIVE, ['0-1043', '1-2001'], index, 2, user, units])
  expect(await readPage(1)).toEqual([])
  expect(main.log).toEqual([])

  annex?.trouble('http-500', { action: DETAILS, times: 2 })
  await expect(readPage(0)).rejects.toMatchObject({ name: 'Error', message: '' })
})

test('a unit that gives no details is named in the report, but fails the list', async () => {
  const { annex, url, user, units } = await logInToSite(twoUnitSite())
  annex.trouble('http-500', { action: DETAILS, times: Infinity })

  expect(await fetchActiveAlarmReport([url, user, units])).toMatchObject({
    alarms: [{ deviceName: 'Dairy 1' }],
    failedUnits: ['1'],
  })
  await expect(fetchActiveAlarmDetails(url, ['0-1043', '1-2001'], user, units)).rejects.toThrow()
})

test('acknowledging tells which references went through', async () => {
  const { url, user, units } = await logInToSite(twoUnitSite())
  const refs = ['1-2001', '0-77', '5-1043', '0-1043']
  expect(await acknowledgeAlarms(url, refs, user, units)).toEqual(['0-1043', '1-2001'])
  expect(await fetchAlarmRefs([url, ACTIVE, user, units])).toEqual([])
})

test('a unit that hangs holds the acknowledging up once, and lets its poll through', async () => {
  const { annex, url, user, units } = await logInToSite(twoUnitSite({}, alarmsNamed('Annex', 30)))
  const readActive = () => fetchAlarmRefs([url, ACTIVE, user, units])
  const refs = await readActive()
  annex.trouble('no-answer', { action: 'write_alarm_ack', times: Infinity })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())

  const run = acknowledgeAlarms(url, refs, user, units)
  await vi.waitUntil(async () => (await readActive()).length === 30, { timeout: 4000 })
  await vi.advanceTimersByTimeAsync(READ_TIME_LIMIT_MS)
  expect(await run).toEqual(['0-1043'])
})

test('a long export that has failed asks the unit for no more', async () => {
  const { main, url, user, units } = await logInToSite(oneUnitSite(alarmsNamed('Main', 700)))
  const refs = await fetchAlarmRefs([url, ACTIVE, user, units])
  main.trouble('http-500', { action: DETAILS, times: Infinity })
  await expect(fetchActiveAlarmDetails(url, refs, user, units)).rejects.toThrow()
  expect(main.commands(DETAILS).length).toBeLessThan(10)
})

test('the alarms file has a section for each marked list, and its cells stay in place', async () => {
  const { main, url, user, units } = await logInToSite(oneUnitSite())
  main.raiseAlarm({ name: 'Door open, "rear"', occurredAt: new Date(2024, 2, 6, 8, 0) })
  const alarmRefs = { active: ['0-1044', '0-1043'], acked: ['0-1042'], cleared: ['0-1041'] }
  const request = { alarmRefs, user, units, xmlBackendURL: url, t: (key: string) => key }
  await exportAlarmsCsv({ ...request, active: true, cleared: true })

  const [file, name] = vi.mocked(saveFile).mock.lastCall ?? []
  expect([name, file?.type]).toEqual(['alarms.csv', 'text/csv'])
  expect(await file?.text()).toMatchInlineSnapshot(`
    "t152

    t132,t35,t57,t163,t133,t8,t306,t11,t304,t305
    t0
    "Door open, ""rear""",Main,,,,06/03/24 08:00,t299,,Critical,1
    High temperature,Dairy 1,00-4,8.0 °C,9.1 °C,05/03/24 14:07,t299,,Critical,1
    t1
    Defrost time exceeded,Fresh meat,00-6,,,04/03/24 06:30,t299,04/03/24 07:04,Normal,3"
  `)
})

test('the alarm log follows the unit information, unless it is refused or empty', async () => {
  const { main, url, user } = await logInToSite(oneUnitSite())
  main.files.set('user/unit_info.csv', Buffer.from('Køl\n'))
  const log = await exportAlarmHistory(url, user)
  expect(await log.text()).toMatch(/^Køl\n.*^1,0,Fresh meat,Defrost time exceeded/ms)

  main.files.delete('user/unit_info.csv')
  const bareLog = await exportAlarmHistory(url, user)
  expect(`Køl\n${await bareLog.text()}`).toBe(await log.text())

  main.trouble({ reply: '<resp error="0" return_code="1"/>' }, { action: 'update_software' })
  await expect(exportAlarmHistory(url, user)).rejects.toThrow('Failed to export alarms')

  main.trouble({ reply: '<resp error="0" done="1"/>' }, { action: 'get_file', after: 1 })
  await expect(exportAlarmHistory(url, user)).rejects.toThrow('came empty')
})
