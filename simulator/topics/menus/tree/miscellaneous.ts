/*
 * Sets up the miscellaneous relays and sensors, one device at a time. Each tab puts its own
 * settings after the rows that all points share.
 */
import { ComboCode } from '@/unit/devices/enumerations'
import { identityRows } from '../deviceRows'
import { float, integer, type Row, toggle } from '../rows'
import { addMenus, ofDevice } from '../tables'

addMenus({
  20091: { 10: { label: 'Miscellaneous', opens: 20081 } },
  20081: {
    0: {
      label: 'Relays',
      combo: ComboCode.COMBO_MIS_RO,
      rows: pointRows([
        integer('Minimum OFF', 5, { max: 240, units: 'min' }),
        integer('Pre delay', 0, { max: 600, units: 's' }),
        integer('Post delay', 0, { max: 600, units: 's' }),
      ]),
    },
    1: {
      label: 'Sensors',
      combo: ComboCode.COMBO_MIS_SI,
      rows: pointRows([float('Offset', 0, { min: -10, max: 10, units: 'K' })]),
    },
  },
})

/**
 * The settings are made once, on loading, and shared by all points of a tab; what is written to
 * them is kept per device.
 */
function pointRows(settings: Row[]) {
  return ofDevice((unit, point) => [...identityRows(unit, point), toggle('Broadcast'), ...settings])
}
