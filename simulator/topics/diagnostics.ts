/*
 * Keeps an event log for each unit and hands it out as CSV or as tab-separated text with raw bytes
 * at the end. logOf makes up the log, counting back from the site's start, and writeLog puts new
 * rows in front. This needs perUnit to give back the same array for the same unit, or written rows
 * would be lost to the exports. The cells of logRow must keep the order of COLUMNS.
 */
import { format } from 'date-fns/format'
import { XmlAction } from '@/unit/wire/vocabulary'
import { chance } from '../plant/chance'
import { addToSupermarket } from '../sites/shares'
import { perUnit, type Unit, unitClock } from '../state'
import { versionsOf } from '../updates/versions'
import { type Topic, withSystemAccess } from '../wire/command'
import { csv } from './exportedFiles'
import { leaveFile } from './files'

export interface LogEvent {
  message: string
  /** Default "Info". */
  type?: string
  application?: string
}

const EVENTS: LogEvent[] = [
  { application: 'sm_app', type: 'Info', message: 'History archive written' },
  { application: 'sm_app', type: 'Debug', message: 'Poll cycle finished in 4.2 s' },
  { application: 'fieldbus', type: 'Warning', message: 'Node did not answer, retrying' },
  { application: 'fieldbus', type: 'Info', message: 'Network scan finished' },
  { application: 'webserver', type: 'Info', message: 'Remote session opened' },
  { application: 'timesync', type: 'Debug', message: 'Clock adjusted by 0.3 s' },
  { application: 'mailer', type: 'Error', message: 'Alarm e-mail not sent: server did not answer' },
]

const COLUMNS = 'Application Name,Application Version,Log Message,Event Type Desc,Log Timestamp'

/** No valid text in UTF-8: whoever saves the log as text spoils it. */
const RAW_FRAME = Buffer.from('\nLast fieldbus frame: \x80\x9f\xb0\xc3\x28\xfe\xff\n', 'latin1')

export const diagnostics: Topic = {
  [XmlAction.EXPORT_DIAGNOSTIC]: (unit) =>
    leaveFile(unit, 'diagnostic_log.csv', csv([COLUMNS.split(','), ...logOf(unit)])),

  export_debug_logs: withSystemAccess((unit) => {
    const lines = [COLUMNS.split(','), ...logOf(unit)].map((row) => row.join('\t'))
    // Joined as bytes, since turning RAW_FRAME into a string first would replace its invalid
    // sequences.
    const content = Buffer.concat([Buffer.from(lines.join('\n')), RAW_FRAME])
    return leaveFile(unit, 'debug_logs.txt', content)
  }),
}

addToSupermarket(({ units }) => {
  for (const unit of units) unit.logLength = 2000
})

/** The log is full: its oldest row makes room. */
export function writeLog(unit: Unit, event: LogEvent) {
  const log = logOf(unit)
  // unshift returns the new length, so 120 rows become 121 and drop back to 120. A log that began
  // empty keeps its first row and then stays at one.
  if (log.unshift(logRow(unit, event, unitClock(unit))) > 1) log.pop()
}

/** Newest first. */
const logOf = perUnit((unit) =>
  Array.from({ length: unit.record.logLength ?? 120 }, (_, age) => {
    const luck = chance(unit.address + 1, age)
    // With seven events, a luck of 0.5 gives floor(3.5) = 3, "Network scan finished".
    const event = EVENTS[Math.floor(luck * EVENTS.length)] ?? { message: '' }
    // Rows lie about 25 minutes apart: age 2 with luck 0.5 is 62.5 minutes before the start. Luck
    // below 1 keeps the order newest first.
    return logRow(unit, event, unit.site.startedAt - (age + luck) * 1_500_000)
  }),
)

function logRow(unit: Unit, event: LogEvent, time: number) {
  const { application = 'sm_app', message, type = 'Info' } = event
  return [application, versionsOf(unit).package, message, type, format(time, 'yyyy-MM-dd HH:mm:ss')]
}
