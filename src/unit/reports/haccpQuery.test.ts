/*
 * Runs the HACCP query against a simulated unit and checks the report, the commands sent and the
 * failures. Each test logs in through openUnit, then bends the unit's behaviour with a planned
 * course, a trouble or a held reply before it reads. The small piece size spreads the file over
 * several get_file replies, which the tests of broken downloads need.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { oneUnitSite } from '../../../simulator/sites/smallSites'
import type { RunningUnit } from '../../../simulator/startSite'
import { ask } from '../../../simulator/testClient'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { XmlErrorCode } from '../wire/errorCodes'
import { isXmlError } from '../wire/xmlError'
import { fetchHaccpReport } from './haccpQuery'
import { buildHaccpRows, getHaccpHeading } from './haccpRows'

/**
 * The last UTC midnight in seconds: milliseconds are divided into whole days, and days multiplied
 * into seconds. An instant of 129_600_000 ms, a day and a half, gives 86_400.
 */
const STOP = Math.floor(Date.now() / 86_400_000) * 86_400
const START = STOP - 86_400

afterEach(() => vi.restoreAllMocks())

async function openUnit() {
  const { main, user, url } = await logInToSite(oneUnitSite({ pieceSize: 300 }))
  const read = (shift = 0) =>
    fetchHaccpReport(user, url, String(START + shift), String(STOP + shift))
  return { main, read }
}

/** The query is complete at once, and the unit hands out this file. */
function serve(unit: RunningUnit, content: Buffer) {
  unit.trouble({ reply: '<resp error="0" status="complete"/>' }, { action: 'read_query_status' })
  unit.files.set('user/haccp_report.csv', content)
}

test('a day is asked for without points, awaited, and joined from its pieces', async () => {
  const { main, read } = await openUnit()
  // The comma tests the quoting of a cell. The Cyrillic letters take two bytes each in UTF-8, so a
  // piece may end inside one.
  main.device('Dairy 2').name = 'Молоко, 2'
  main.planQuery({ looks: 3 })

  const rows = buildHaccpRows((await read()) ?? { jsonFile: [] })

  expect(rows.map(({ name }) => name)).toEqual(['Dairy 1', 'Молоко, 2', 'Fresh meat'])
  expect(rows[0]?.hours.map(({ value }) => value)).toEqual(Array(24).fill('9.1'))
  expect(commandsOf(main)[0]).toContain(
    `quillary_only=1 version=C action=start_history_query simple=1 hist_file=1 haccp_file=1 start_epoch=${START} stop_epoch=${STOP}`,
  )
  // Three until it is complete, one before the file and one after it.
  expect(main.commands('read_query_status')).toHaveLength(5)
})

test.each([
  ['fails', 'The output of reading the query status was error'],
  [{ errorMessage: 'Disk full' }, 'The output of reading the query status was Disk full'],
] as const)('a query that goes "%o" never hands out the former file', async (course, message) => {
  const { main, read } = await openUnit()
  // Leaves a finished file on the unit, which the next query could hand out by mistake.
  await read()
  main.planQuery(course)

  await expect(read()).rejects.toThrow(message)
})

test('a query that does not start ends there', async () => {
  const { main, read } = await openUnit()
  // With error="0" the reply is no XML error, so startQuery has to refuse the operation itself.
  main.trouble({ reply: '<resp error="0" operation="Busy"/>' })

  await expect(read()).rejects.toThrow('Response from requesting history query was: Busy')
  expect(main.log).toHaveLength(1)
})

test('a unit that stays active is given up after 121 looks', async () => {
  const { main, read } = await openUnit()
  // Taken before the spy is set, or the mock would call itself. Only the 100 ms pauses between
  // looks shrink to 0; time limits keep their length.
  const wait = setTimeout
  vi.spyOn(globalThis, 'setTimeout').mockImplementation((step, ms, ...rest) =>
    wait(step, ms === 100 ? 0 : ms, ...rest),
  )
  main.planQuery('stalls')

  await expect(read()).rejects.toThrow('max status attempts reached')
  expect(main.commands('read_query_status')).toHaveLength(121)
}, 30_000)

test('two days that are asked for at once each get their own file', async () => {
  const { read } = await openUnit()
  const readDate = async (shift: number) =>
    getHaccpHeading((await read(shift))?.jsonFile ?? []).date
  // Read one after the other, these dates are the measure for the two calls at once below, where
  // the second must wait for the first.
  const dates = [await readDate(-86_400), await readDate(0)]

  expect(dates[0]).not.toBe(dates[1])
  expect(await Promise.all([readDate(-86_400), readDate(0)])).toEqual(dates)
})

test("a file that another user's query has written meanwhile is no report", async () => {
  const { main, read } = await openUnit()
  const release = main.hold({ action: 'get_file' })
  const report = read()
  await expect.poll(() => main.commands('get_file')).toHaveLength(1)

  const otherDay = { haccp_file: 1, start_epoch: START - 86_400, stop_epoch: START }
  // Put to the unit directly, past the latestQueries map, which orders only the calls of
  // fetchHaccpReport.
  const { query_id } = (await ask(main, 'start_history_query', otherDay)).attributes
  await ask(main, 'read_query_status', { query_id })
  await ask(main, 'read_query_status', { query_id })
  // Released earlier, the report could be finished before the other query began.
  release()
  await expect(report).rejects.toThrow('t5215')
})

test.each(['b64', 'done'])('a piece without its %s gives no report', async (field) => {
  const { main, read } = await openUnit()
  main.trouble({ bend: 'missing', fields: [field] }, { action: 'get_file', after: 2 })

  await expect(read()).rejects.toThrow('left out a part of the file')
})

test('half a download gives no report', async () => {
  const { main, read } = await openUnit()
  // A shortened CSV would still parse, so an error between pieces must reject rather than end the
  // file.
  main.trouble({ error: XmlErrorCode.DATA_UNAVAILABLE }, { action: 'get_file', after: 2 })

  await expect(read()).rejects.toSatisfy(isXmlError)
})

test('a file of one line is no report, and one that is not UTF-8 is a failure', async () => {
  const { main, read } = await openUnit()
  serve(main, Buffer.from('HACCP Report\r\n'))
  expect(await read()).toBeUndefined()

  // In latin1 the "ü" is a single byte that is not valid UTF-8, and the fatal decoder throws
  // instead of putting in a replacement character.
  serve(main, Buffer.from('HACCP Report\nStore:Müller', 'latin1'))
  await expect(read()).rejects.toThrow(TypeError)
})
