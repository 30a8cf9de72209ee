// Commands that leave a file on the unit and name it, for the client to fetch with get_file.
import Papa from 'papaparse'
import { SwUpgradeCmd, XmlAction } from '@/unit/wire/vocabulary'
import type { Unit } from '../state'
import { backupVersionsOf, type Versions, versionsOf } from '../updates/versions'
import { type Topic, withSystemAccess } from '../wire/command'
import { alarmLog } from './alarms'
import { leaveFile } from './files'

type Row = (string | number | undefined)[]

const ALARM_COLUMNS =
  '#,Unit Address,Device Name,Alarm Type,Alarm Setting,Current Value,Occurred,Cleared,Acknowledge'

export const exportedFiles: Topic = {
  [SwUpgradeCmd.EXPORT_ALARMS]: (unit) =>
    leaveFile(unit, 'alarm_history.csv', csv(alarmRows(unit))),

  [XmlAction.EXPORT_SW_VERSIONS]: withSystemAccess((unit, { attributes }) => {
    // Anything but "1", a missing attribute included, exports the running versions.
    const isBackup = attributes.backup === '1'
    const name = isBackup ? 'backup_versions.csv' : 'software_versions.csv'
    const versions = isBackup ? backupVersionsOf(unit) : versionsOf(unit)
    return leaveFile(unit, name, csv(versionRows(versions)))
  }),
}

function alarmRows(unit: Unit): Row[] {
  // Active alarms are left out before the rows are numbered, so the first column runs from 1
  // without gaps: three cleared alarms out of five get 1, 2 and 3.
  const cleared = alarmLog(unit).filter(({ cleared_state }) => cleared_state)
  return [
    ALARM_COLUMNS.split(','),
    ...cleared.map((alarm, index) => [
      index + 1,
      alarm.unitNumber,
      alarm.deviceName,
      alarm.name,
      alarm.setting,
      alarm.current_value,
      `${alarm.occurDate} ${alarm.occurTime}`,
      `${alarm.clearDate} ${alarm.clearTime}`,
      alarm.acknowledgement,
    ]),
  ]
}

/**
 * The first column holds fixed names that a reader of the file looks up, as the tests do with
 * HM60A-package, so they are part of the format.
 */
function versionRows(versions: Versions): Row[] {
  return [
    ['Software', 'Version'],
    ['sm_app', versions.software],
    ['HM60A-package', versions.package],
    ['orbos', versions.orbos],
    ['EDF_Files_Update', versions.edf],
  ]
}

export function csv(rows: Row[]) {
  // Papa quotes cells that contain commas and leaves undefined ones blank. Its default line break
  // is CRLF and it adds none after the last row, hence the option and the added newline.
  return `${Papa.unparse(rows, { newline: '\n' })}\n`
}
