/*
 * Shows how a unit's alarms stand, and offers a service menu with a test alarm. The status rows
 * are counted anew from the alarm log for each command; writing the test action raises an alarm
 * and keeps no value.
 */
import { alarmLog, raiseAlarm } from '../../alarms'
import { Access, action, integer, label, select, toggle } from '../rows'
import { addMenus, type Subject } from '../tables'

addMenus({
  20027: {
    0: { label: 'Status', readOnly: true, rows: statusRows },
    1: { label: 'Service', opens: 20030 },
  },
  20030: {
    0: {
      label: 'Connections',
      rows: [integer('Number of network connections', 1, { max: 4 }), toggle('Store buzzer', true)],
    },
    1: { label: 'Test', rows: testRows },
  },
})

function statusRows({ unit }: Subject) {
  const alarms = alarmLog(unit)
  const standing = alarms.filter(({ cleared_state }) => !cleared_state)
  // Cleared alarms are already left out, so one both acknowledged and cleared counts as cleared.
  // With 5 alarms, 2 cleared and 1 acknowledged of the other 3, the rows read 2, 1, 2 and 'On'.
  const acknowledged = standing.filter(({ ack }) => ack)
  return [
    label('Active alarms', String(standing.length - acknowledged.length)),
    label('Acknowledged alarms', String(acknowledged.length)),
    label('Cleared alarms', String(alarms.length - standing.length)),
    label('Alarm relay', standing.length > acknowledged.length ? 'On' : 'Off'),
  ]
}

function testRows({ unit }: Subject) {
  return [
    action('System Test Alarm', {
      authtype: Access.OPERATE,
      onWrite: () => raiseAlarm(unit, { name: 'System test alarm', level: 'Normal' }),
    }),
    select('Repeat', ['Never', 'Daily', 'Weekly']),
  ]
}
