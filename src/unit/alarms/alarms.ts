import { type OneOrMany, toArray } from '@/lib/lists'
import { addressOf } from '../devices/deviceAddress'
import type { DeviceRecord } from '../devices/deviceRecord'
import { credentialsOf, type LoginUser } from '../session/user'
import { endsIdleLogin } from '../site/storedUnits'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import { sendXmlCommand } from '../wire/command'
import { XmlErrorCode } from '../wire/errorCodes'
import type { XmlValue } from '../wire/parseXml'
import { AS_PARSED, hasFields, type Shape, textOf, toRecord } from '../wire/reply'
import { CLIENT_MARKS, pollMark, XmlAction, XmlTag } from '../wire/vocabulary'

export enum AlarmState {
  ACTIVE = 'active',
  ACKED = 'acked',
  CLEARED = 'cleared',
}

export interface AlarmRecord {
  /** Each unit numbers its own alarms; a later alarm has a higher number. */
  ref: string
  /** What happened. */
  name?: string
  deviceName?: string
  /** The `unit_addr` of the unit that holds the alarm. `readAlarmDetails` gives it as the unit writes it. */
  unitNumber?: string
  /** The address of the device. */
  addr?: string
  /** The same address in its parts. An alarm of the unit itself has none. */
  nodetype?: string
  node?: string
  mod?: string
  point?: string
  /** The limit that was passed. */
  setting?: string
  current_value?: string
  occurDate?: string
  occurTime?: string
  ack?: string
  acked_state?: string
  acknowledgement?: string
  ackDate?: string
  ackTime?: string
  cleared_state?: string
  clearDate?: string
  clearTime?: string
  /** "active" or "cleared", in either letter case. */
  status?: string
  /** The alarm's level. */
  action?: string
  /** "1" to "8". */
  action_number?: string
  /** Where the alarm was sent, and how that went. */
  routing?: OneOrMany<{ name?: string; status?: string }>
  /** Added by the lists: the page that the record was fetched with. */
  pageIndex?: number
}

/** The references of the alarms of a unit or of a device, by state. */
type AlarmSummary = Partial<Record<AlarmState, { ref?: OneOrMany<XmlValue> }>>

// Thousands of references come every second, most of them of a list that is not asked for.
const SUMMARY_SHAPE: Shape<AlarmSummary> = {
  active: { ref: AS_PARSED },
  acked: { ref: AS_PARSED },
  cleared: { ref: AS_PARSED },
}

async function readAlarmSummary(url: string, user: LoginUser | null, isPoll?: boolean) {
  const reply = await sendXmlCommand({
    url,
    attributes: {
      ...credentialsOf(user),
      action: XmlAction.ALARM_SUMMARY,
      ...CLIENT_MARKS,
      ...pollMark(isPoll),
    },
  })
  return toRecord(reply, SUMMARY_SHAPE)
}

export async function readAlarmRefs(
  url: string,
  state: AlarmState,
  user: LoginUser | null,
  isPoll?: boolean,
): Promise<string[]> {
  return getAlarmRefs(await readAlarmSummary(url, user, isPoll), state)
}

export async function readAlarmRefsByKind<State extends AlarmState>(
  url: string,
  states: readonly State[],
  user: LoginUser | null,
  isPoll?: boolean,
): Promise<Record<State, string[]>> {
  const summary = await readAlarmSummary(url, user, isPoll)
  const entries = states.map((state) => [state, getAlarmRefs(summary, state)])
  return Object.fromEntries(entries)
}

/** An alarm that the unit has dropped since its reference was read is left out. */
export async function readAlarmDetails(
  url: string,
  refs: readonly string[],
  user: LoginUser | null,
  isPoll?: boolean,
): Promise<AlarmRecord[]> {
  const reply = await sendXmlCommand({
    url,
    attributes: {
      ...credentialsOf(user),
      action: XmlAction.ALARM_DETAIL_GROUP,
      ...CLIENT_MARKS,
      ...pollMark(isPoll),
    },
    items: refs.map((ref) => ({ tag: XmlTag.ALARM, attributes: { expanded: '2', current: ref } })),
    cfg: { allowedErrorCodes: [XmlErrorCode.ALARM_REF] },
  })
  return toArray(reply.alm)
    .map((alarm) => toRecord<AlarmRecord>(alarm, { routing: [{}] }))
    .filter(hasFields)
}

async function readDeviceAlarms(
  url: string,
  user: LoginUser | null,
  device: DeviceRecord,
  isPoll: boolean,
) {
  const reply = await sendXmlCommand({
    url,
    attributes: {
      ...addressOf(device),
      ...credentialsOf(user),
      action: XmlAction.READ_DEVICE_ALARMS,
      ...CLIENT_MARKS,
      ...pollMark(isPoll),
    },
  })
  return toRecord(reply, SUMMARY_SHAPE)
}

export async function fetchDeviceAlarms(
  [loginUrl, unit, state, user, device]: readonly [
    loginUrl: string,
    unit: UnitRecord,
    state: AlarmState,
    user: LoginUser | null,
    device: DeviceRecord,
  ],
  isPoll = false,
): Promise<AlarmRecord[]> {
  const url = getUnitUrl(loginUrl, unit)
  const isMarked = isPoll && endsIdleLogin(unit)
  const refs = getAlarmRefs(await readDeviceAlarms(url, user, device, isMarked), state)
  const alarms = refs.length > 0 ? await readAlarmDetails(url, refs, user, isMarked) : []
  return alarms.map((alarm) => ({ ...alarm, unitNumber: unit.unit_addr }))
}

function ackAlarm(url: string, ref: string, user: LoginUser | null) {
  const attributes = { ...credentialsOf(user), ref, action: XmlAction.ACK_ALARM, ...CLIENT_MARKS }
  return sendXmlCommand({ url, attributes })
}

export function ackUnitAlarm(
  loginUrl: string,
  unit: UnitRecord,
  { ref }: Pick<AlarmRecord, 'ref'>,
  user: LoginUser | null,
) {
  return ackAlarm(getUnitUrl(loginUrl, unit), ref, user)
}

function getAlarmRefs(summary: AlarmSummary, state: AlarmState): string[] {
  return [...new Set(toArray(summary[state]?.ref).flatMap((ref) => textOf(ref) || []))]
}
