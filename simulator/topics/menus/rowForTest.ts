import { findDevice } from '../../plant/layOutDevices'
import type { Unit } from '../../state'
import { KINDS } from './kinds'
import { addressedList, keep, rowsOf } from './lists'
import type { RowValue } from './rows'

export interface RowPlace {
  /** Its name. Default: the list's first. */
  device?: string
  group?: number
  /** The food group or sensitivity level. */
  arg1?: number
  /** The `bnum` of the row whose sub-view it is in. */
  parent?: number
  /** The name or value of an earlier row, where several rows have one name. */
  under?: string
}

/** A row as the unit holds it now. Setting `value` is a change made at the unit's own panel. */
export function rowForTest(unit: Unit, listId: string, name: string, place: RowPlace = {}) {
  const { device, group = 0, arg1 = 1, parent, under } = place
  const [tableaddress, index] = listId.split('-')
  const list = addressedList(unit, {
    tableaddress,
    index,
    group: String(group),
    ...(device ? findDevice(unit.devices, device).fields : { arg1: String(arg1) }),
    ...(parent !== undefined && { useparent: '1', parentbnum: String(parent) }),
  })
  if (device && list.isStandIn) throw new Error(`"${device}" is no device of the list ${listId}`)

  function find() {
    const rows = rowsOf(list)
    const start = under ? rows.findIndex((row) => [row.name, row.value].includes(under)) : 0
    const row = rows.slice(start).find((each) => each.name.trim() === name.trim())
    if (!row || start < 0)
      throw new Error(`The simulated list ${listId} has no row "${name}" there`)
    return row
  }

  return {
    get value() {
      return find().value
    },
    set value(value: RowValue) {
      keep(list, find(), value)
    },
    get text() {
      const row = find()
      return KINDS[row.kind].show(row).value
    },
  }
}
