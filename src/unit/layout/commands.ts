import { toArray } from '@/lib/lists'
import type { Translate } from '@/lib/text'
import { credentialsOf, type LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { getUnitUrl } from '../site/unitUrls'
import type { XmlAttributes, XmlItem } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { XmlErrorCode } from '../wire/errorCodes'
import type { XmlRecord } from '../wire/parseXml'
import { AS_PARSED, textOf, toRecord } from '../wire/reply'
import { LONG_COMMAND_TIME_LIMIT_MS } from '../wire/timeLimit'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'
import { buildConfigureItems } from './configureItems'
import { buildDiscoveryTable } from './discovery'
import { DeviceModelClass, ModelListReadAction } from './enumerations'
import { buildHvacConfigureItems, buildHvacDiscoveryTable } from './hvacScan'
import type { DeviceModelList, DiscoveryTableRow } from './layoutRow'

export type LayoutTarget = readonly [url: string, user: LoginUser | null, unit: UnitRecord]

type ScanKey = readonly [
  url: string,
  user: LoginUser | null,
  t: Translate,
  isOfflineProgramming: boolean,
  unit: UnitRecord,
]

export interface ConfigureReply {
  /** "1" when the unit has taken the job. */
  received?: string
}

interface ScanStatus {
  /** A node number, or a `NetworkScanStatus`. */
  scan_status?: string
  max_nodes?: string
}

interface ConfigureStatus {
  error?: string
  error2?: string
  error_msg?: string
  /** In percent. */
  progress?: string
}

const PATIENT = { timeLimitMs: LONG_COMMAND_TIME_LIMIT_MS }

const MODEL_LIST_ACTIONS = {
  [DeviceModelClass.EVAP]: ModelListReadAction.EVAP,
  [DeviceModelClass.RACK]: ModelListReadAction.RACK,
  [DeviceModelClass.HVAC]: ModelListReadAction.HVAC,
}

export async function startNetworkRescan(target: LayoutTarget) {
  // One that runs already is as good: the browser may have sent the command twice.
  const cfg = { ...PATIENT, allowedErrorCodes: [XmlErrorCode.IO_SCAN_INPROGRESS] }
  const reply = await sendXmlCommand({ ...commandOf(target, XmlAction.NETWORK_RESCAN), cfg })
  return toRecord<{ scanning?: string }>(reply, {})
}

export async function fetchNetworkScanStatus(target: LayoutTarget) {
  return toRecord<ScanStatus>(await send(target, XmlAction.NETWORK_SCAN_STATUS), {})
}

export async function fetchRefrigScan([url, user, t, isOfflineProgramming, unit]: ScanKey) {
  const reply = await send([url, user, unit], XmlAction.READ_REFRIG_SCAN)
  return buildDiscoveryTable(reply, t, isOfflineProgramming)
}

export async function fetchHvacScan([url, user, t, isOfflineProgramming, unit]: ScanKey) {
  const reply = await send([url, user, unit], XmlAction.READ_HVAC_SCAN)
  return buildHvacDiscoveryTable(reply, t, isOfflineProgramming)
}

export async function fetchDeviceModelList([url, user, modelClass, unit]: readonly [
  url: string,
  user: LoginUser | null,
  modelClass: DeviceModelClass,
  unit: UnitRecord,
]): Promise<DeviceModelList> {
  const reply = await sendXmlCommand(commandOf([url, user, unit], MODEL_LIST_ACTIONS[modelClass]))
  const { dt } = toRecord<{ dt?: { ld?: XmlRecord[] } }>(reply, { dt: { ld: AS_PARSED } })
  const modelList = toArray(dt?.ld).map((ld) => ({ _: textOf(ld) ?? '' }))
  // Every list begins with the unit's own kinds. Without it, devices would be sent with no model.
  if (modelList.length === 0) throw new Error('The unit sent no models')
  return { type: modelClass, modelList }
}

/** Replaces the unit's whole refrigeration layout. A row that is not in the tree is not sent. */
export async function configureDevices(layout: {
  url: string
  user: LoginUser | null
  refrigLayoutFinalTableData: readonly DiscoveryTableRow[]
  compressorControlData: Parameters<typeof buildConfigureItems>[1]
  t: Translate
  unit: UnitRecord
}) {
  const { url, user, unit, refrigLayoutFinalTableData: rows, compressorControlData, t } = layout
  const { suction, circuit } = buildConfigureItems(rows, compressorControlData, t)
  const total = suction.length + circuit.length
  const reply = await send([url, user, unit], XmlAction.CONFIGURE_DEVICE, { total }, [
    { tag: 'suction', items: suction },
    { tag: 'circuit', items: circuit },
  ])
  return toRecord<ConfigureReply>(reply, {})
}

/** Replaces all of the unit's HVAC devices. */
export async function configureHvacDevices(
  target: LayoutTarget,
  rows: readonly DiscoveryTableRow[],
  models: DeviceModelList,
) {
  const items = buildHvacConfigureItems(rows, models)
  const reply = await send(target, XmlAction.CONFIGURE_HVAC_DEVICES, { total: items.length }, items)
  return toRecord<ConfigureReply>(reply, {})
}

export async function fetchConfigureStatus(target: LayoutTarget) {
  return toRecord<ConfigureStatus>(await send(target, XmlAction.READ_CONFIGURE_STATUS), {})
}

function send(target: LayoutTarget, action: string, own?: XmlAttributes, items?: XmlItem[]) {
  return sendXmlCommand({ ...commandOf(target, action, own), items, cfg: PATIENT })
}

function commandOf([url, user, unit]: LayoutTarget, action: string, own?: XmlAttributes) {
  const attributes = { ...credentialsOf(user), ...CLIENT_MARKS, ...own, action }
  return { url: getUnitUrl(url, unit), attributes }
}
