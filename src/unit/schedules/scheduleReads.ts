/*
 * Sends the schedule commands to a unit and shapes the XML replies into typed records. Lighting
 * zones, HVAC units and schedule lists take one request each. The schedules of one HVAC unit need
 * its record from `readHvacUnits` first, since that holds the address to ask for, and may take a
 * second request for dehumidification. Errors are not caught here, so a failed request rejects the
 * call that needed it.
 */
import { isOneOfWords, type Translate } from '@/lib/text'
import { toDeviceRecords } from '../devices/deviceRecord'
import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitTimeFormat } from '../site/preferences'
import type { XmlAttributes } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { hasFields, type Shape, type TextRecord, toRecord } from '../wire/reply'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'
import type { ScheduleTreeNode } from './vocabulary'

export interface StoreTime {
  hour?: string
  minute?: string
  /** "AM" or "PM"; absent on the 24-hour clock. */
  units?: string
}

export interface StoreDay {
  id?: string
  /** The day's name. The days come Monday first. */
  value?: string
  open?: StoreTime
  close?: StoreTime
}

export interface DeviceSchedule {
  name?: string
  /**
   * The outer level identifies the schedule; the inner `sch_detail` list has one entry for each of
   * its periods.
   */
  schedules?: {
    id?: string
    /** A `SchedType`. */
    schedType?: string
    usage?: string
    schedules?: { sch_detail?: TextRecord[] }
  }
}

/** Holds the one field that belongs to the action. */
export interface ScheduleListReply {
  days?: { day?: StoreDay[] }
  holiday?: TextRecord[]
  zone?: { schedules?: { schedule?: TextRecord[] } }
  device?: DeviceSchedule[]
}

interface HvacStage {
  nightsetback?: { schedule?: TextRecord[] }
}

interface DehumidificationBranch {
  dehumidify?: {
    type_display?: string
    nightsetback?: { schedules?: { list?: { schedule?: TextRecord[] } } }
  }
}

/**
 * The reply to the unit's own command fills all fields but the last, which comes from a separate
 * branch read and stays absent when `dehumid_type` is missing or says none.
 */
export interface HvacUnitDetail {
  cooling_stages?: HvacStage
  heat_reclaims?: HvacStage
  aux_heats?: HvacStage
  dehumid_type?: { type?: string }
  dehumidification?: DehumidificationBranch
}

type User = LoginUser | null

export async function readScheduleList(
  index: string,
  url: string,
  user: User,
  action: XmlAction,
  timeFormat: UnitTimeFormat,
): Promise<ScheduleListReply> {
  const attributes = { index, ...credentialsOf(user), action, ...CLIENT_MARKS }
  const reply = await sendXmlCommand({
    url,
    attributes: { ...attributes, time_format: timeFormat },
  })
  // The shape marks the places where lists are expected. It covers the replies of all the list
  // actions, so that one function can serve them.
  return toRecord<ScheduleListReply>(reply, {
    days: { day: [{ open: {}, close: {} }] },
    holiday: [{}],
    zone: { schedules: { schedule: [{}] } },
    device: [{ schedules: { schedules: { sch_detail: [{}] } } }],
  })
}

/**
 * The ids have to match the lighting pattern in `SCHEDULE_KINDS`, which ignores case, and end in
 * the index: "Lighting-ZONE-2" is later read back as "2" by `getScheduleIndex`.
 */
export async function fetchLightingZones(url: string, user: User): Promise<ScheduleTreeNode[]> {
  const { device } = await send(url, user, { action: XmlAction.READ_LIGHTING })
  return toDeviceRecords(device)
    .filter(({ type }) => type === 'ZONE')
    .map(({ name, index }) => ({ id: `Lighting-ZONE-${index}`, name, glyph: 'LIGHTING' }))
}

/**
 * A unit may send an empty name, so the fallback uses `||`: model "RTU-9" with number 4 becomes
 * "RTU-9 4".
 */
export async function fetchHvacUnits(url: string, user: User): Promise<ScheduleTreeNode[]> {
  return (await readHvacUnits(url, user)).map(({ name, device_id = '', ahindex }) => ({
    id: `hvac-${ahindex}`,
    name: name || `${device_id} ${ahindex}`,
    glyph: 'HVAC',
  }))
}

/**
 * Returns the raw records, because their address fields are needed to ask for one unit's
 * schedules. A reply without units gives an empty list.
 */
export async function readHvacUnits(url: string, user: User): Promise<TextRecord[]> {
  const reply = await send(url, user, { action: XmlAction.READ_HVACS })
  const { hvacs } = toRecord<{ hvacs?: { hvac?: TextRecord[] } }>(reply, { hvacs: { hvac: [{}] } })
  return hvacs?.hvac?.filter(hasFields) ?? []
}

export async function fetchHvacUnitSchedules(
  url: string,
  user: User,
  { ahindex, nodetype, addr, bpidx, node, mod, point }: TextRecord,
  translate: Translate,
): Promise<HvacUnitDetail> {
  // Only these seven fields go into the command; the rest of the unit's record is not sent.
  const address = { ahindex, nodetype, addr, bpidx, node, mod, point }
  const reply = await send(url, user, { action: XmlAction.READ_HVAC_UNIT, ...address })
  const stage: Shape<HvacStage> = { nightsetback: { schedule: [{}] } }
  const detail = toRecord<Omit<HvacUnitDetail, 'dehumidification'>>(reply, {
    cooling_stages: stage,
    heat_reclaims: stage,
    aux_heats: stage,
    dehumid_type: {},
  })
  // The unit says "None" in the user's language, if it speaks that.
  const type = detail.dehumid_type?.type
  // A missing type counts like "None": the detail goes back as it is, without the second request.
  if (!type || isOneOfWords(type, ['None', translate('t423')])) return detail
  return { ...detail, dehumidification: await readDehumidificationBranch(url, user, ahindex) }
}

/**
 * The unit's number goes into the tag: "2" asks for SYS.AHS.AH[2].DEH.
 */
async function readDehumidificationBranch(url: string, user: User, ahindex: string | undefined) {
  const reply = await send(url, user, {
    eds_only: '1',
    action: XmlAction.READ_BRANCH,
    tag_id: `SYS.AHS.AH[${ahindex}].DEH`,
    full: '1',
    detail: '1',
  })
  return toRecord<DehumidificationBranch>(reply, {
    dehumidify: { nightsetback: { schedules: { list: { schedule: [{}] } } } },
  })
}

/**
 * The order of the spreads matters: given attributes win over the credentials, and the client
 * marks win over both.
 */
function send(url: string, user: User, attributes: XmlAttributes) {
  return sendXmlCommand({
    url,
    attributes: { ...credentialsOf(user), ...attributes, ...CLIENT_MARKS },
  })
}
