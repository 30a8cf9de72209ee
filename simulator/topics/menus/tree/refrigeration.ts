/*
 * Adds the refrigeration and HACCP branches of the menu tree, from the top menu 20091 down to the
 * lists of settings. An entry either leads on to another numbered menu through `opens` or names a
 * function that builds its rows. Such a function gets the subject being asked about, and for the
 * suction and condenser lists `ofDevice` adapts it to a unit and one device. Setpoints and names
 * come from that device, while many other rows start from figures written here.
 */
import { ComboCode } from '@/unit/devices/enumerations'
import type { Device } from '../../../plant/layOutDevices'
import { entryText, MODEL_LISTS } from '../../../plant/modelLists'
import type { Unit } from '../../../state'
import { nameRow, setpointRows } from '../deviceRows'
import { devicesOfCombo } from '../lists'
import {
  Access,
  all,
  checkList,
  duration,
  float,
  integer,
  label,
  select,
  text,
  toggle,
} from '../rows'
import { stagingRow } from '../staging'
import { addMenus, ofDevice, type Subject } from '../tables'

const WEEK_DAYS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat']
const FOODS = ['Fresh meat', 'Poultry', 'Fish', 'Dairy', 'Produce', 'Frozen food', 'Ice cream']

// Outer keys are menus, inner keys are places within them. The system and time menus also add to
// 20091, at places 0 to 4, so the places used here must stay clear of those.
addMenus({
  20091: {
    5: { label: 'Refrigeration', opens: 20083 },
    8: { label: 'HACCP', opens: 20090 },
  },
  20083: {
    1: { label: 'Suction', opens: 20059 },
    3: { label: 'Condenser', opens: 20053 },
    6: { label: 'Food groups', combo: ComboCode.COMBO_CPT, rows: foodGroupRows },
  },
  20059: {
    0: {
      label: 'Control',
      combo: ComboCode.COMBO_SUCTION,
      groups: ['Normal operation', 'Emergency operation'],
      subgroups: ['Capacity', 'Safety'],
      rows: ofDevice(suctionRows),
    },
    3: { label: 'Sensitivity', combo: ComboCode.COMBO_SENS, rows: sensitivityRows },
  },
  20053: { 0: { label: 'Control', combo: ComboCode.COMBO_COND, rows: ofDevice(condenserRows) } },
  20090: { 0: { label: 'Cases', rows: haccpRows } },
})

/**
 * Options given to `all` are shared by the rows in its list, so the nested call puts its rows on
 * page 1 of subgroup 0. `group` is an index into the entry's `groups`: the device's own setpoints
 * go under normal operation, 0, and the fixed 3.8 bar one under emergency operation, 1.
 */
function suctionRows(unit: Unit, group: Device) {
  const pressure = { min: -0.5, max: 60, decimals: 2, units: 'bar' }
  return [
    ...all({ subgroup: 0 }, [
      stagingRow(group),
      ...setpointRows(unit, group, { group: 0 }),
      float('Setpoint', 3.8, { ...pressure, group: 1 }),
      label('Night setback'),
      integer('Night offset', 5, { max: 25, units: '%', ind: 1, authtype: Access.OPERATE }),
      duration('Ramp time', 30, { max: 400, ind: 1 }),
      checkList('Days', WEEK_DAYS, { value: 65, ind: 1 }),
      select('Case controller', MODEL_LISTS.case.map(entryText), {
        value: 4,
        optionsBy: 'devicetype',
        fields: { devicetype: 1 },
      }),
      select('Refrigerant', ['R448A', 'R449A', 'R134a', 'R744'], { optionsBy: 'listgroup' }),
      ...all({ page: 1 }, [
        nameRow(unit, group),
        integer('Minimum run time', 3, { max: 60, units: 'min' }),
        toggle('Equalise run time', true),
      ]),
    ]),
    ...all({ subgroup: 1 }, [
      float('Low pressure cut-out', 0.2, pressure),
      integer('Restart delay', 120, { min: 10, max: 900, units: 's' }),
      integer('Starts per hour', 10, { min: 1, max: 30, page: 1 }),
    ]),
  ]
}

/**
 * The delays shrink as the number rises: 1 gives 300 s and 100 s, 2 gives 270 s and 90 s. Both
 * reach 0 at 11, and a higher number would turn them negative.
 */
function sensitivityRows({ number = 1 }: Subject) {
  return [
    integer('Step up delay', 330 - 30 * number, { max: 600, units: 's' }),
    integer('Step down delay', 110 - 10 * number, { max: 600, units: 's' }),
  ]
}

function condenserRows(unit: Unit, condenser: Device) {
  return [
    select('Fan type', ['Single speed', 'Two speed', 'Variable speed']),
    integer('Number of fans', 4, { min: 1, max: 12 }),
    select('Fan staging', ['In sequence', 'By run time']),
    toggle('Auto rotate fans', true),
    select('Control sensor', ['Condensing temperature', 'Discharge pressure', 'Dropleg']),
    ...setpointRows(unit, condenser, { name: 'Target' }),
  ]
}

/**
 * Numbers count from 1, so 6 is `FOODS[5]`, Frozen food. The test for frozen leans on the order of
 * that list: the two frozen kinds must stay last, after five chilled ones.
 */
function foodGroupRows({ number = 1 }: Subject) {
  const isFrozen = number > 5
  return [
    text('Food type', FOODS[number - 1]),
    integer('Product weighting', 60, { units: '%' }),
    float('High limit', isFrozen ? -15 : 8, { units: '°C', page: 1 }),
    float('Low limit', isFrozen ? -30 : -2, { units: '°C', page: 1 }),
    duration('Alarm delay', 45, { max: 400, page: 2 }),
  ]
}

/**
 * One toggle for each evaporator device of the unit, so the list grows and shrinks with the plant.
 */
function haccpRows({ unit }: Subject) {
  return [
    label('Include in the HACCP report'),
    ...devicesOfCombo(unit, ComboCode.COMBO_EVAPS).map(({ record }) =>
      toggle(record.name, true, { ind: 1, authtype: Access.OPERATE }),
    ),
  ]
}
