/*
 * Drives a unit's copy wizard through its wire commands, for tests. Writing looks up a line in a
 * freshly read list and sends back the numbers that the line itself carries.
 */
import type { RunningUnit } from '../../startSite'
import { ask, recordsAt } from '../../testClient'
import type { Fields } from '../../wire/xml'

const tableaddress = 20104

/** Somebody in the copy wizard, without its screens. A line is known by how it starts. */
export function copyTestClient(unit: RunningUnit) {
  const read = (index: number, fields?: Fields) =>
    ask(unit, 'read_list', { tableaddress, index, ...fields })
  const lines = async (index: number, fields?: Fields) =>
    recordsAt(await read(index, fields), 'items', 'l')
  const bpidxOf = (name: string) => Number(unit.scan().find((each) => each.name === name)?.bpidx)

  async function write(index: number, start: string, fields: Fields = {}) {
    // The first match wins, so a start that several lines share, such as "Action", means the
    // topmost one.
    const line = (await lines(index, fields)).find(({ name }) => name?.startsWith(start))
    const { ef: enterfunc, pnum, bnum } = line ?? {}
    // The fields come last and can override what the line gave.
    const place = { tableaddress, index, enterfunc, pnum, bnum, ...fields }
    const { operation } = (await ask(unit, 'write_list', place)).attributes
    if (operation !== 'Success') throw new Error(`The unit did not take "${start}"`)
  }
  const choose = (name: string) => write(1, 'Source', { ival: bpidxOf(name) })
  return { read, lines, write, choose, bpidxOf }
}
