/*
 * Reads the live state of a device and the values of its parameters. `readCsDeviceValue` finds the
 * unit of the device itself and returns one record. The parameter path takes two steps:
 * `readParameterInfo` fetches the catalogue, after working out its id if need be, and
 * `readDeviceParameterValues` then asks for the listed values through `readValues`. These send to
 * the `url` as given and look up no unit.
 */
import { type OneOrMany, toArray } from '@/lib/lists'
import { credentialsOf, type LoginUser } from '../session/user'
import { endsIdleLogin } from '../site/storedUnits'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import type { XmlAttributes, XmlItem } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { toRecord } from '../wire/reply'
import { CLIENT_MARKS, pollMark, XmlAction, XmlTag } from '../wire/vocabulary'
import { addressOf, findUnitByHost } from './deviceAddress'
import { type DeviceRecord, toDeviceRecords } from './deviceRecord'
import { StrType } from './enumerations'

/** An entry of a controller's catalogue. It is read by its `tag`, or else by `cid` and `vid`. */
export interface ParameterInfo {
  /**
   * Decides how the entry is read: one with a tag goes by the tag alone, even if it has `cid` and
   * `vid` too.
   */
  tag?: string
  cid?: string
  vid?: string
  name?: string
}

export interface ParameterInfoReply {
  parms?: { parm?: OneOrMany<ParameterInfo> }
}

export interface ParameterReading extends ParameterInfo {
  nodetype?: string
  node?: string
  /** The bare number. */
  parval?: string
  error?: string
  /** The value as it is shown, such as "4.5 °C". */
  _?: string
}

/**
 * Repeats the shown text `_` under a plain name; it is undefined where the reading came without
 * text.
 */
export interface ParameterValue extends ParameterReading {
  value: string | undefined
}

/** The present state of one device, from the unit that holds it. */
export async function readCsDeviceValue(
  url: string,
  units: readonly UnitRecord[],
  device: DeviceRecord,
  user: LoginUser | null,
  isPoll?: boolean,
): Promise<DeviceRecord | undefined> {
  // An unknown host fails here, before anything is sent.
  const unit = findUnitByHost(units, device)
  if (!unit) throw new Error(`No units found for the device host: ${device.host}`)

  const reply = await sendXmlCommand({
    url: getUnitUrl(url, unit),
    attributes: {
      ...addressOf(device),
      combo: device.combo,
      ...credentialsOf(user),
      action: XmlAction.READ_CS_DEVICE_VALUE,
      ...pollMark(isPoll && endsIdleLogin(unit)),
    },
  })
  // One device was asked for, so the first record is the answer. It is undefined when the reply
  // holds no device or just an empty element.
  return toDeviceRecords(reply.devicevalue)[0]
}

/**
 * Takes the arguments as one tuple, in the order of `readDeviceParameterValues`. Changing that
 * parameter list changes the key as well.
 */
export function fetchDeviceParameterValues(
  key: Readonly<Parameters<typeof readDeviceParameterValues>>,
): Promise<ParameterValue[]> {
  return readDeviceParameterValues(...key)
}

/** Every parameter of a controller: first those read by code, then those read by tag. */
export async function readDeviceParameterValues(
  url: string,
  device: DeviceRecord,
  user: LoginUser | null,
  isPoll?: boolean,
): Promise<ParameterValue[]> {
  const catalogue = await readParameterInfo(url, user, device.device_id, device, '0', isPoll)
  // Null means that no catalogue id could be found, which is an error here, unlike a catalogue
  // without entries.
  if (!catalogue) throw new Error('The device has no parameter catalogue')

  const parameters = toArray(catalogue.parms?.parm)
  // Entries are cut down to their address fields because `toItem` spreads them into the request's
  // attributes; otherwise names would be sent along. An empty tag counts as no tag.
  const byCode = parameters.filter(({ tag }) => !tag).map(({ cid, vid }) => ({ cid, vid }))
  const byTag = parameters.filter(({ tag }) => tag).map(({ tag }) => ({ tag }))
  const toItem = (address: XmlAttributes) => ({
    tag: XmlTag.VAL,
    attributes: { nodetype: device.nodetype, node: device.node, ...address },
  })
  // An empty group sends no request. The others run at the same time, and `Promise.all` keeps
  // their order, so values read by code come first whichever reply arrives first. If one request
  // fails, the whole read fails.
  const replies = await Promise.all(
    [byCode, byTag]
      .filter((group) => group.length > 0)
      .map((group) => readValues(url, user, group.map(toItem), isPoll)),
  )
  // The result follows the two groups and not the catalogue, so a reading has to be matched by its
  // own fields and not by its position.
  return replies.flatMap(({ val }) => toArray(val)).map((val) => ({ ...val, value: val._ }))
}

/** Without a catalogue id, the device's own fields give one. Null when they don't. */
export async function readParameterInfo(
  url: string,
  user: LoginUser | null,
  catalogueId: string | null | undefined,
  device: DeviceRecord,
  tag = '0',
  isPoll = false,
): Promise<ParameterInfoReply | null> {
  // `||` and not `??`, so an empty id also leads to the search. For a meter that search costs a
  // further request.
  const device_id = catalogueId || (await findCatalogueId(url, user, device))
  if (!device_id) return null
  const reply = await sendXmlCommand({
    url,
    attributes: {
      ...credentialsOf(user),
      action: XmlAction.READ_PARMETER_INFO,
      ...CLIENT_MARKS,
      device_id,
      tag,
      ...pollMark(isPoll),
    },
  })
  return toRecord<ParameterInfoReply>(reply, { parms: { parm: [{}] } })
}

export async function readValues(
  url: string,
  user: LoginUser | null,
  items: readonly XmlItem[],
  isPoll = false,
) {
  const reply = await sendXmlCommand({
    url,
    attributes: {
      ...credentialsOf(user),
      action: XmlAction.READ_VAL,
      ...CLIENT_MARKS,
      eds_only: '1',
      ...pollMark(isPoll),
    },
    items,
  })
  return toRecord<{ val?: ParameterReading[] }>(reply, { val: [{}] })
}

/**
 * For a device other than a meter the id is made without a request: `ordernum` "990Q0001" and
 * `modelname` "X-0123" give "990Q0001_0123". A shorter model name is used whole, and without an
 * `ordernum` there is no id.
 */
async function findCatalogueId(
  url: string,
  user: LoginUser | null,
  { type, name, ordernum, modelname = '' }: DeviceRecord,
): Promise<string | undefined> {
  if (type !== StrType.STR_TYPE_METER) return ordernum && `${ordernum}_${modelname.slice(-4)}`

  // A meter's id comes from the unit's list of meters, matched by name. The first of two equal
  // names wins, and no match gives undefined, which `readParameterInfo` turns into null.
  const reply = await sendXmlCommand({
    url,
    attributes: { ...credentialsOf(user), ...CLIENT_MARKS, action: XmlAction.READ_METERS },
  })
  return toDeviceRecords(reply.meter).find((meter) => meter.name === name)?.device_id
}
