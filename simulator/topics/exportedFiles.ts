// Commands that leave a file on the unit and name it, for the client to fetch with get_file.
import { format } from 'date-fns/format'
import Papa from 'papaparse'
import { SwUpgradeCmd, XmlAction } from '@/unit/wire/vocabulary'
import { chance } from '../plant/chance'
import { deviceIdOf, MODELS, THREE_SECTION_CASE } from '../plant/models'
import type { Unit } from '../state'
import { type Topic, withSystemAccess } from '../wire/command'
import { alarmLog } from './alarms'
import { leaveFile } from './files'
import { identityOf, installationVersionOf } from './units'

type Row = (string | number | undefined)[]

const LOG_EVENTS: [application: string, type: string, message: string][] = [
  ['sm_app', 'Info', 'History archive written'],
  ['sm_app', 'Debug', 'Poll cycle finished in 4.2 s'],
  ['fieldbus', 'Warning', 'Node did not answer, retrying'],
  ['fieldbus', 'Info', 'Network scan finished'],
  ['webserver', 'Info', 'Remote session opened'],
  ['timesync', 'Debug', 'Clock adjusted by 0.3 s'],
  ['mailer', 'Error', 'Alarm e-mail not sent: server did not answer'],
]
const LOG_LENGTH = 120
const ALARM_COLUMNS =
  '#,Unit Address,Device Name,Alarm Type,Alarm Setting,Current Value,Occurred,Cleared,Acknowledge'

export const exportedFiles: Topic = {
  [SwUpgradeCmd.EXPORT_ALARMS]: (unit) =>
    leaveFile(unit, 'alarm_history.csv', csv(alarmRows(unit))),

  [XmlAction.EXPORT_SW_VERSIONS]: withSystemAccess((unit, { attributes }) => {
    const isBackup = attributes.backup === '1'
    const name = isBackup ? 'backup_versions.csv' : 'software_versions.csv'
    return leaveFile(unit, name, csv(versionRows(unit, isBackup)))
  }),

  [XmlAction.EXPORT_EDF_VERSIONS]: withSystemAccess((unit, { attributes }) => {
    const date = attributes.installed === '0' ? '2024-06-03' : '2024-02-14'
    const rows = [...Object.values(MODELS), THREE_SECTION_CASE]
      .filter((model) => 'ordernum' in model)
      .map((model) => [`${deviceIdOf(model)}.edf`, date, 2048 + 96 * model.parameters.length])
    return leaveFile(unit, 'edf_versions.csv', csv([['File Name', 'Date', 'Size'], ...rows]))
  }),

  [XmlAction.EXPORT_DIAGNOSTIC]: (unit) =>
    leaveFile(unit, 'diagnostic_log.csv', csv(diagnosticRows(unit))),

  export_debug_logs: withSystemAccess((unit) => {
    const lines = diagnosticRows(unit).map((row) => row.join('\t'))
    return leaveFile(unit, 'debug_logs.txt', lines.join('\n'))
  }),
}

function alarmRows(unit: Unit): Row[] {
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

function versionRows(unit: Unit, isBackup: boolean): Row[] {
  return [
    ['Software', 'Version'],
    ['sm_app', isBackup ? 'G09.000.145' : identityOf(unit).software],
    ['HM60A-package', isBackup ? '4.0.6' : installationVersionOf(unit)],
    ['orbos', isBackup ? '5.2' : '5.3'],
    ['EDF_Files_Update', isBackup ? '20231120' : '20240214'],
  ]
}

function diagnosticRows(unit: Unit): Row[] {
  const entries = Array.from({ length: LOG_LENGTH }, (_, age): Row => {
    const luck = chance(unit.address + 1, age)
    const [application, type, message] = LOG_EVENTS[Math.floor(luck * LOG_EVENTS.length)] ?? []
    const time = format(unit.site.startedAt - (age + luck) * 1_500_000, 'yyyy-MM-dd HH:mm:ss')
    return [application, installationVersionOf(unit), message, type, time]
  })
  return [
    ['Application Name', 'Application Version', 'Log Message', 'Event Type Desc', 'Log Timestamp'],
    ...entries,
  ]
}

export function csv(rows: Row[]) {
  return `${Papa.unparse(rows, { newline: '\n' })}\n`
}
