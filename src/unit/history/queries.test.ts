/*
 * Takes a history query through its whole course on a simulated site, and checks separately how a
 * device's bpidx is sent. The course has a fixed order: the device's logged points supply the
 * query, and its file is read only after the status is complete.
 */
import { expect, test } from 'vitest'
import { toArray } from '@/lib/lists'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { logInToSite } from '../../../testing/logInToSite'
import { addressOf } from '../devices/deviceAddress'
import { fetchDevicesByType } from '../devices/deviceLists'
import {
  getHistoryFileChunk,
  readDeviceHistoryCfg,
  readQueryData,
  readQueryStatus,
  startHistoryQuery,
} from './queries'

test("a query for a device's points runs on its unit and leaves a file", async () => {
  const { annex, url, user, units, annexUnit } = await logInToSite(twoUnitSite())
  const devices = await fetchDevicesByType([url, 'refrig', user, units])
  const iceCream = devices.find(({ name }) => name === 'Ice cream') ?? {}
  const logged = await readDeviceHistoryCfg(url, user, annexUnit, iceCream)
  const points = toArray(logged.history_cfg).map(({ hist_index, nodetype }) => ({
    hist_index: String(hist_index),
    nodetype: String(nodetype),
  }))
  // The query's times are on the unit's clock, so the last hour is counted back from the unit's
  // own seconds.
  const now = Number(logged.current_secs)

  const [queryId, queryUrl] = await startHistoryQuery(annex.url, user, now - 3600, now, points)
  await expect
    .poll(() => readQueryStatus(queryUrl, user, queryId))
    .toMatchObject({
      status: 'complete',
      total_points: String(points.length),
    })
  await readQueryData(queryUrl, user, queryId)
  expect((await getHistoryFileChunk(queryUrl, user, 0)).encodedfile?.b64).toBeTruthy()
})

// The index counts from 1 in the device and from 0 in the command, so '5' is sent as '4'. For '0'
// or an empty text this read leaves the attribute out.
test.each([
  ['5', '4', 4],
  ['1', '0', 0],
  ['0', undefined, 0],
  ['', undefined, 0],
])('bpidx %j is %j in this read, and %j in the others', async (bpidx, sent, sentByOthers) => {
  const { main, url, user, mainUnit } = await logInToSite(twoUnitSite())
  main.trouble({ reply: '<resp error="0"/>' })
  await readDeviceHistoryCfg(url, user, mainUnit, { bpidx })

  expect(main.log.map(({ attributes }) => attributes.bpidx)).toEqual([sent])
  expect(addressOf({ bpidx }).bpidx).toBe(sentByOthers)
})
