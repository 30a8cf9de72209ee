/*
 * Downloads the system report from simulated units of both generations and looks at what reaches
 * the mocked saveFile. openUnit derives the download route from the units of the site, so choosing
 * a site also chooses the route. Ordinary failures must give undefined and save nothing, while a
 * lost session must reject.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { saveFile } from '@/lib/saveFile'
import type { SiteRecord } from '../../../simulator/records'
import { olderSite, oneUnitSite } from '../../../simulator/sites/smallSites'
import type { Trouble, TroubleScope } from '../../../simulator/trouble'
import { logInToSite } from '../../../testing/logInToSite'
import { isNewerGeneration } from '../site/generations'
import { isSessionLost } from '../wire/xmlError'
import { downloadSystemReport } from './systemReport'

vi.mock('@/lib/saveFile')
beforeEach(() => {
  // Without this, a save from a former test would break the check that nothing was saved.
  vi.mocked(saveFile).mockClear()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

async function openUnit(site: SiteRecord) {
  const { main, url, user, units } = await logInToSite(site)
  return { main, download: () => downloadSystemReport(url, user, isNewerGeneration(units)) }
}

test.each([
  ['from the area that it names', oneUnitSite({ pieceSize: 90 })],
  ['from its temp directory', oneUnitSite({ pieceSize: 90, reportNamesNoArea: true })],
  ['over HTTP', olderSite()],
])("a unit's report is saved whole %s", async (_, site) => {
  const { main, download } = await openUnit(site)

  expect(await download()).toBeDefined()

  const [content, name] = vi.mocked(saveFile).mock.lastCall ?? []
  // Found by its ending, whatever directory the site keeps it in.
  const [, written] = [...main.files].find(([path]) => path.endsWith('/report.txt')) ?? []
  expect(name).toBe('SystemReport.txt')
  expect(await content?.text()).toBe(String(written))
  expect(String(written)).toContain('9.1 °C')
})

const answer = (attributes: string) => ({ reply: `<resp error="0" ${attributes}/>` })

// The made-up answers carry error="0", so the checks in systemReport itself have to refuse them.
// The "Busy" answer does name a file, which leaves the operation as the reason to fail.
test.each<[string, SiteRecord, Trouble, TroubleScope]>([
  ['a lost piece', oneUnitSite({ pieceSize: 90 }), 'http-500', { action: 'get_file', after: 1 }],
  ['an answer without a file', oneUnitSite(), answer(''), {}],
  ['another operation', olderSite(), answer('operation="Busy" filename="metadata.json"'), {}],
  ['a file that is not there', olderSite(), answer('operation="Success" filename="x.txt"'), {}],
])('%s counts as a failure, and nothing is saved', async (_, site, trouble, scope) => {
  const { main, download } = await openUnit(site)
  main.trouble(trouble, scope)

  expect(await download()).toBeUndefined()
  expect(saveFile).not.toHaveBeenCalled()
})

test('a lost session is passed on', async () => {
  const { main, download } = await openUnit(oneUnitSite())
  main.sessions.clear()

  await expect(download()).rejects.toSatisfy(isSessionLost)
})
