/*
 * Writes menu rows over the wire and reads them back, to check which row a write reaches and when
 * it takes effect.
 */
import { expect, test } from 'vitest'
import { siteForTest } from '../siteForTest'
import { oneUnitSite } from '../sites/smallSites'
import { ask, recordsAt } from '../testClient'

test('a security level counts once it is written and applied', async () => {
  const [unit] = (await siteForTest(oneUnitSite({ asksForSecurityLevel: true }))).units
  const list = { tableaddress: 20091, index: 4 }
  const mode = async () => (await (await fetch(`${unit.baseUrl}/metadata.json`)).json()).mode
  const [first, level] = recordsAt(await ask(unit, 'read_list', list), 'items', 'l')
  expect(level?.token).toContain('Security_Enf_Level')

  // Choosing a level changes the row alone; the unit goes on reporting migration until the apply
  // row is written.
  await ask(unit, 'write_list', { ...list, enterfunc: level?.ef, pnum: level?.pnum, ival: 2 })
  expect(await mode()).toEqual({ security: 'migration', SecurityPopUpShown: 'True' })

  // The apply row has neither options nor a value, so the write needs no ival.
  await ask(unit, 'write_list', { ...list, enterfunc: first?.ef, pnum: first?.pnum })
  expect(await mode()).toEqual({ security: 'enforcing', SecurityPopUpShown: 'False' })
})

test.each([
  [{}, '0', ['No', 'Yes']],
  [{ bnum: 3 }, '73', ['No', 'No']],
  [{ enterfunc: 9 }, '73', ['No', 'No']],
  [{ ival: 2 }, '3', ['No', 'No']],
  [{ index: 0 }, '65', ['No', 'No']],
])('a row is recognised by enterfunc, pnum and bnum: %o', async (change, code, values) => {
  // The two rows differ in nothing but bnum, so a write that overlooked it would change the first
  // instead of the second.
  const row = { name: 'Enable', token: '4|{Enable}', ef: 5, pnum: 80, options: ['No', 'Yes'] }
  const rows = [1, 2].map((bnum) => ({ ...row, bnum }))
  const menus = { 20067: { 1: { label: 'Setup', rows } } }
  const [unit] = (await siteForTest(oneUnitSite({ menus }))).units
  const list = { tableaddress: 20067, index: 1 }

  // `change` is spread last and so replaces one part of a write that would otherwise succeed. The
  // refused ones must leave both rows at No.
  const write = { ...list, enterfunc: 5, pnum: 80, bnum: 2, ival: 1, ...change }
  expect((await ask(unit, 'write_list', write)).attributes.error).toBe(code)
  const read = recordsAt(await ask(unit, 'read_list', list), 'items', 'l')
  expect(read.map(({ value }) => value)).toEqual(values)
})
