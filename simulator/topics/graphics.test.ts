/*
 * Checks the graphics listings, the naming rule of the html area, single device replies and the
 * simulated blob store, all through requests as a client would send them. Each test starts a site
 * of its own. The blob store test is one long sequence in which a step depends on what the steps
 * before it stored or deleted.
 */
import { expect, test } from 'vitest'
import { STORAGE_NAME } from '../graphics/siteGraphics'
import { siteForTest } from '../siteForTest'
import { olderSite, oneUnitSite } from '../sites/smallSites'
import { stillSupermarket } from '../sites/supermarket'
import { ask, download, recordsAt, textsAt } from '../testClient'
import { element, textElements } from '../wire/xml'

test('the listings follow uploads and deletions', async () => {
  const [unit] = (await siteForTest(stillSupermarket())).units
  const upload = (filename: string) =>
    ask(unit, 'load_file', { filename, size: 4, index: 1, done: 1 }, textElements({ b64: 'AAAA' }))
  await upload('graphics/sitefp2.flp')
  await upload('u0site2.vz2')
  // The two entries name their place differently, one by area and one by directory, and both forms
  // must work in one command.
  await ask(unit, 'delete_files', {}, [
    element('file', { filename: 'sitefp1.flp', access_area: 'graphics' }),
    element('file', { filename: STORAGE_NAME, directory: '/veltrona/user/' }),
  ])

  const listing = await download(unit, { filename: 'List_Directory.log', access_area: 'graphics' })
  // The first two lines are the title and the count, so the names start at the third.
  expect(String(listing).trim().split('\n').slice(2)).toEqual(['plant_flp.flp', 'sitefp2.flp'])
  const local = await ask(unit, 'read_viz_file')
  expect(textsAt(local, 'files', 'file')).toEqual(['u0site1.vz2', 'u0site2.vz2'])
  expect(textsAt(local, 'flp_files', 'file')).toEqual(['floor1.flp', 'floor2.flp'])
  expect(textsAt(await ask(unit, 'read_dpj_file'), 'dpj_files', 'dpj_file')).toEqual([
    'project.dpj',
  ])
  expect(unit.files.has(`user/${STORAGE_NAME}`)).toBe(false)
})

// The first name of each row must open and the second must fail. The middle and last versions sit
// on either side of the limit where the "html/" prefix is dropped.
test.each([
  ['G08.095.012', 'html/floor1.flp', 'floor1.flp'],
  ['G09.002.003', 'html/floor1.flp', 'floor1.flp'],
  ['G09.002.004', 'floor1.flp', 'html/floor1.flp'],
])('the html area of %s takes %s, and not %s', async (software, ...names) => {
  const [unit] = (await siteForTest(olderSite({ software }))).units
  const answers = await Promise.all(
    names.map((filename) =>
      ask(unit, 'get_file', { filename, offset: 0, access_area: 'user_html' }),
    ),
  )

  expect(answers.map(({ attributes }) => attributes.error)).toEqual(['0', '107'])
  // The listing shows the bare name for every version; the prefix matters only when fetching.
  expect(recordsAt(await ask(unit, 'read_directory', { directory: 'html' }), 'file')).toMatchObject(
    [{ filename: 'floor1.flp' }],
  )
})

test('a single device is its own reply, with its address twice', async () => {
  const [unit] = (await siteForTest(oneUnitSite())).units
  const address = { nodetype: 16, node: 4, mod: 0, point: 0 }
  const answer = await ask(unit, 'read_device', address)

  expect(answer.attributes).toMatchObject({ name: 'Dairy 1', node: '4', value: '9.1 °C' })
  expect(textsAt(answer, 'node')).toEqual(['4'])
  // Only the node changes, so the error comes from a device that does not exist.
  expect((await ask(unit, 'read_device', { ...address, node: 99 })).attributes.error).toBe('14')
})

test('the blob store wants its token, a container and the kind of blob', async () => {
  const { settings } = (await siteForTest(oneUnitSite())).blobStore
  const container = `${settings.AZURE_TOKEN}&restype=container`
  const blob = `/views${settings.AZURE_TOKEN}`
  const upload = { body: 'zip', headers: { 'x-ms-blob-type': 'BlockBlob' } }
  // The order matters: a blob cannot be stored before its container exists, and creating the
  // container twice gives 409. A PUT without the blob type header gives 400 and stores nothing
  // new, and the changed signature gives 403 although the blob is there by then.
  const steps: [method: string, path: string, status: number, more?: RequestInit][] = [
    ['GET', container, 404],
    ['PUT', blob, 404, upload],
    ['PUT', container, 201],
    ['PUT', container, 409],
    ['GET', blob, 404],
    ['PUT', blob, 400, { body: 'zip' }],
    ['PUT', blob, 201, upload],
    ['GET', blob.replace('sig=', 'sig=x'), 403],
    ['GET', blob, 200],
    ['DELETE', blob, 202],
    ['DELETE', blob, 404],
  ]
  for (const [method, path, status, more] of steps) {
    const url = `https://${settings.AZURE_ACCOUNT}/scada-container${path}`
    // The method is compared along with the status, so that a failure shows which kind of request
    // it was.
    expect([method, (await fetch(url, { method, ...more })).status]).toEqual([method, status])
  }
})
