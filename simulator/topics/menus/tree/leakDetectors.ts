/*
 * Gives leak detectors a status and a setup tab in two tables, and puts two detectors into the
 * supermarket's first unit. Both tables list the same devices, and differ only in their settings.
 */
import { ComboCode } from '@/unit/devices/enumerations'
import { addToSupermarket } from '../../../sites/shares'
import { nameRow, statusRows } from '../deviceRows'
import { integer, type Row, select } from '../rows'
import { addMenus, ofDevice } from '../tables'

/**
 * One row object serves both tables, yet values are kept by list and device, so a level written in
 * one table does not show in the other.
 */
const ALARM_LEVEL = integer('Alarm level', 100, { min: 10, max: 1000, units: 'ppm' })

addMenus({
  20083: { 4: { label: 'Leak detectors', opens: 20066 } },
  20066: detectorTabs([ALARM_LEVEL]),
  20067: detectorTabs([select('Enable', ['No', 'Yes'], { value: 1 }), ALARM_LEVEL]),
})

addToSupermarket(({ units: [refrigeration] }) => {
  refrigeration.leakDetectors = [{ name: 'Plant room detector' }, { name: 'Cold room detector' }]
})

/** Each make of detector has a table of its own. */
function detectorTabs(settings: Row[]) {
  const either = { combo: ComboCode.COMBO_LEAK, subTabs: [20066, 20067] }
  const setupRows = ofDevice((unit, detector) => [nameRow(unit, detector), ...settings])
  return {
    0: { ...either, label: 'Status', rows: ofDevice(statusRows) },
    1: { ...either, label: 'Setup', rows: setupRows },
  }
}
