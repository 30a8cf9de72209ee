/*
 * Shows a unit's identity and its audit trail, for reading only. Both are functions of the unit,
 * so each command gets the present state; the table's index 1 belongs to the calculations, and may
 * not be claimed here.
 */
import { identityOf } from '../../units'
import { auditRows } from '../auditTrail'
import { label } from '../rows'
import { addMenus, type Subject } from '../tables'

addMenus({
  20105: {
    0: { label: 'Unit', readOnly: true, rows: unitRows },
    2: { label: 'Software', readOnly: true },
    5: { label: 'Audit trail', readOnly: true, rows: ({ unit }) => auditRows(unit) },
  },
})

function unitRows({ unit }: Subject) {
  const { unit_name, unit_addr, sys_model_name, software, macAddr } = identityOf(unit)
  return [
    label('Unit name', unit_name),
    label('Unit address', String(unit_addr)),
    label('Model', sys_model_name),
    label('Software version', software),
    label('MAC address', macAddr),
  ]
}
