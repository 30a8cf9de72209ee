/*
 * Defines the tabs of a single device's table and answers the request that opens it. Loading the
 * module registers the tabs through addMenus as a side effect, so it has to be imported before
 * that table is used. The opening reply carries the tabs and echoes the device's address, while
 * the rows come from the functions at the end, which take the unit and the device.
 */
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction } from '@/unit/wire/vocabulary'
import type { Device } from '../../plant/layOutDevices'
import { plantTime } from '../../plant/signals'
import type { Unit } from '../../state'
import { Refusal, reply, type Topic } from '../../wire/command'
import { identityRows, setpointRows, statusRows } from './deviceRows'
import { DEVICE_TABLE, namedDevice } from './lists'
import { Access, action, label, toggle } from './rows'
import { addMenus, ofDevice, tabItems } from './tables'

export const deviceTabs: Topic = {
  [XmlAction.READ_STATUS]: (unit, { attributes }) => {
    namedDevice(unit, attributes)
    const { bpidx, stype, nodetype, node, arg1, arg2, arg3 } = attributes
    return reply({ tableaddress: DEVICE_TABLE, bpidx, stype, nodetype, node, arg1, arg2, arg3 }, [
      tabItems(unit, DEVICE_TABLE),
    ])
  },

  // The request is acknowledged without changing any state.
  [XmlAction.SET_DIALOGBOX]: () => reply(),
}

// The row functions are declared further down, which works because function declarations are
// hoisted.
addMenus({
  [DEVICE_TABLE]: {
    0: { label: 'Status', readOnly: true, rows: ofDevice(statusRows) },
    1: { label: 'Settings', rows: ofDevice(settingsRows) },
    2: { label: 'Service', groups: ['Controller', 'Defrost'], rows: ofDevice(serviceRows) },
  },
})

function settingsRows(unit: Unit, device: Device) {
  // rowElement spreads a row's fields last, so old reaches the client as given.
  const withNote = { name: '*Setpoint', fields: { old: 1 } }
  return [...identityRows(unit, device), ...setpointRows(unit, device, withNote)]
}

function serviceRows(unit: Unit, { role, model, fields, record }: Device) {
  const startDefrost = action('Start defrost', {
    ef: 100200,
    authtype: Access.OPERATE,
    onWrite() {
      // Checked when the write arrives and before anything is recorded, so a refused start leaves
      // the list of defrosts as it was.
      if (record.offline) throw new Refusal(XmlErrorCode.OFFLINE_NODE, 'Node is offline')
      record.startedDefrosts = [...(record.startedDefrosts ?? []), plantTime(unit)]
    },
  })
  // An empty address also shows as a dash, because of ||. Only a device with the role of case gets
  // the defrost action.
  return [
    label('Model', model.modelname ?? 'Unit I/O'),
    label('Address', fields.addr || '-'),
    toggle('Suspend alarms'),
    ...(role === 'case' ? [startDefrost] : []),
  ]
}
