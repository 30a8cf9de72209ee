import { expect, onTestFinished, test, vi } from 'vitest'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { commandsOf, logInToSite } from '../../../testing/logInToSite'
import { fetchSiteUnits } from './siteUnits'

async function pollSite(record = twoUnitSite()) {
  const { main, annex, url, user } = await logInToSite(record)
  const readNames = async () =>
    (await fetchSiteUnits(['home', url, user, 'https:'])).map(({ unit_name }) => unit_name)
  return { main, annex, readNames }
}

test('every unit is read, the login unit first and in the background', async () => {
  const { main, annex, readNames } = await pollSite()
  expect(await readNames()).toEqual(['Main', 'Annex'])

  const read = 'lang=eng action=read_units quillary_only=1 version=C'
  expect([commandsOf(main), commandsOf(annex)]).toEqual([[`${read} session_update=no`], [read]])
})

test('a login unit that counts only itself is read alone', async () => {
  const { readNames } = await pollSite(twoUnitSite({ fields: { total: '1' } }))
  expect(await readNames()).toEqual(['Main'])
})

test('a failed sub-unit is left out; a failed login unit fails the read', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => warn.mockRestore())
  const record = twoUnitSite()
  record.units.push({ name: 'Bakery', security: 'migration' })
  const { main, annex, readNames } = await pollSite(record)

  annex.trouble('http-500')
  expect(await readNames()).toEqual(['Main', 'Bakery'])
  expect(warn).toHaveBeenCalledOnce()

  main.trouble('http-500')
  await expect(readNames()).rejects.toThrow()
})
