import { binaryStringToBytes } from '@/lib/base64'
import { formatCsv } from '@/lib/csv'
import { saveFile } from '@/lib/saveFile'
import { downloadFile } from '../files/download'
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { sendXmlCommand } from '../wire/command'
import { toRecord } from '../wire/reply'
import { SwUpgradeCmd, XmlAction } from '../wire/vocabulary'
import { ALARM_LOG_TIME_LIMIT_MS } from './alarmLog'
import { type AlarmRecord, AlarmState } from './alarms'
import { fetchActiveAlarmDetails } from './siteAlarms'
import type { AlarmRefs } from './siteRefs'

/** `active`, `acked` and `cleared` say which lists go into the file. */
interface AlarmsCsvRequest extends Partial<Record<AlarmState, boolean>> {
  alarmRefs: AlarmRefs
  user: LoginUser | null
  units: readonly UnitRecord[]
  xmlBackendURL: string
  t: (key: string) => string
}

const HEADER = ['t132', 't35', 't57', 't163', 't133', 't8', 't306', 't11', 't304', 't305']

/** An alarm is listed by what it is now, which may differ from the list that named it. */
const SECTIONS = [
  { state: AlarmState.ACTIVE, title: 't0', status: 'active', field: 'acked_state', value: '0' },
  { state: AlarmState.ACKED, title: 't191', status: 'active', field: 'ack', value: '1' },
  { state: AlarmState.CLEARED, title: 't1', status: 'cleared', field: 'cleared_state', value: '1' },
] as const

export async function exportAlarmsCsv(request: AlarmsCsvRequest): Promise<void> {
  const { alarmRefs, user, units, xmlBackendURL, t } = request
  const sections = SECTIONS.filter(({ state }) => request[state])
  const refs = sections.flatMap(({ state }) => alarmRefs[state])
  const alarms = await fetchActiveAlarmDetails(xmlBackendURL, refs, user, units)

  const lines = sections.flatMap(({ title, status, field, value }) => [
    [t(title)],
    ...alarms
      .filter((alarm) => alarm.status?.toLowerCase() === status && alarm[field] === value)
      .map((alarm) => toCells(alarm, t)),
  ])
  const text = formatCsv([[t('t152')], [], HEADER.map((key) => t(key)), ...lines])
  saveFile(new Blob([text], { type: 'text/csv' }), 'alarms.csv')
}

/** The unit's description of itself, followed by its whole alarm log, byte for byte. */
export async function exportAlarmHistory(url: string, login: LoginUser | null): Promise<Blob> {
  const credentials = { user: login?.user, password: login?.password }
  const timeLimitMs = ALARM_LOG_TIME_LIMIT_MS
  async function read(filename: string | undefined, filepath: string | undefined) {
    const time = Math.floor(Date.now() / 1000)
    const content = await downloadFile({
      url,
      ...credentials,
      filename,
      filepath,
      time,
      timeLimitMs,
    })
    return binaryStringToBytes(content ?? '')
  }

  // Not every unit has one, and the log is complete without it.
  const unitInfo = await read('unit_info.csv', 'user').catch(() => '')
  const reply = await sendXmlCommand({
    url,
    attributes: {
      ...credentials,
      action: XmlAction.UPDATE_SW,
      sw_upgrade_cmd: SwUpgradeCmd.EXPORT_ALARMS,
    },
    cfg: { timeLimitMs },
  })
  const { return_code, filename, access_area } = toRecord<ExportReply>(reply, {})
  if (return_code !== '0') throw new Error('Failed to export alarms')
  const log = await read(filename, access_area)
  // A log without alarms still has its header.
  if (log.length === 0) throw new Error('The alarm log came empty')
  return new Blob([unitInfo, log], { type: 'text/csv' })
}

interface ExportReply {
  return_code?: string
  filename?: string
  access_area?: string
}

function toCells(alarm: AlarmRecord, t: AlarmsCsvRequest['t']) {
  return [
    alarm.name,
    alarm.deviceName,
    alarm.addr,
    alarm.setting,
    alarm.current_value,
    [alarm.occurDate, alarm.occurTime].join(' '),
    Number(alarm.ack) ? alarm.acknowledgement : t('t299'),
    Number(alarm.cleared_state) ? [alarm.clearDate, alarm.clearTime].join(' ') : '',
    alarm.action,
    alarm.action_number,
  ]
}
