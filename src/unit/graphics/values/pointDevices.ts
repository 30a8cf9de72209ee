import { groupBy } from '@/lib/lists'
import { pause } from '@/lib/pause'
import { flattenItems } from '@/lib/trees'
import { type DataPointId, parseDataPointId } from '../../devices/dataPointIds'
import { fetchDevicesByType } from '../../devices/deviceLists'
import { type DeviceRecord, toDeviceRecords } from '../../devices/deviceRecord'
import { groupDevicesByType } from '../../devices/deviceTrees'
import type { DeviceTypeName } from '../../devices/deviceTypes'
import { credentialsOf, type LoginUser } from '../../session/user'
import { isSameAddress, type UnitRecord } from '../../site/unitRecord'
import { getUnitUrl } from '../../site/unitUrls'
import { sendXmlCommand } from '../../wire/command'
import { TimeLimitError } from '../../wire/timeLimit'
import { CLIENT_MARKS, pollMark, XmlAction } from '../../wire/vocabulary'
import { isSessionLost, isXmlError } from '../../wire/xmlError'

export interface DeviceSite {
  /** Of the login unit. */
  url: string
  user: LoginUser | null
  units: readonly UnitRecord[]
}

export interface ResolvedDevices {
  /** One for each id, in their order. */
  devices: (DeviceRecord | null)[]
  /** A unit did not answer, so that another try may find more. */
  hasGaps: boolean
}

interface HostRead extends Omit<DeviceSite, 'units'> {
  unit: UnitRecord
  skipSessionUpdate: boolean
}

const KINDS_FOR_A_VIEW = ['refrig', 'hvac', 'misc', 'meter', 'lights'] as const
const KINDS_FOR_A_POINT = ['refrig', 'hvac', 'lights', 'meter', 'misc'] as const

const LIST_PAUSE_MS = 100
const RETRY_PAUSE_MS = 300
const HOST_PAUSE_MS = 5000

/** Searches the lists of the point's own unit, and then asks it for the one device. */
export async function resolveDataPointDevice(
  id: DataPointId,
  site: DeviceSite,
  skipSessionUpdate: boolean,
): Promise<DeviceRecord> {
  const unit = findUnit(site, hostOf(id))
  if (!unit) throw new Error(`The site has no unit ${hostOf(id)}`)
  const read = { ...site, unit, skipSessionUpdate }
  for (const kind of KINDS_FOR_A_POINT) {
    await pause(LIST_PAUSE_MS)
    const device = findDevice(await readKind(read, kind), id)
    if (device) return device
  }
  return readSingleDevice(read, id)
}

/** One request at a time; unless `immediate`, with a rest after each unit. Only a lost session fails it. */
export async function resolveDataPointDevices(
  ids: readonly DataPointId[],
  site: DeviceSite,
  { skipSessionUpdate, immediate }: { skipSessionUpdate: boolean; immediate: boolean },
): Promise<ResolvedDevices> {
  let hasGaps = false
  // Each further request to a hung unit would hold back the other units' devices just as long.
  const hungUnits = new Set<UnitRecord>()
  async function attempt<Found>({ unit }: HostRead, failure: string, read: () => Promise<Found>) {
    try {
      return hungUnits.has(unit) ? null : await read()
    } catch (error) {
      if (isSessionLost(error)) throw error
      if (error instanceof TimeLimitError) hungUnits.add(unit)
      hasGaps ||= !isXmlError(error)
      console.warn(failure, error)
      return null
    }
  }

  const hosts = new Map<string | undefined, { read: HostRead; listed: DeviceRecord[] }>()
  for (const host of groupBy(ids, hostOf).keys()) {
    const unit = findUnit(site, host)
    if (!unit) continue
    const read = { ...site, unit, skipSessionUpdate }
    const listed: DeviceRecord[] = []
    for (const kind of KINDS_FOR_A_VIEW) {
      const readList = () => retryWithDelay(() => readKind(read, kind))
      listed.push(...((await attempt(read, `Failed after retries: ${kind}`, readList)) ?? []))
    }
    hosts.set(host, { read, listed })
    if (!immediate) await pause(HOST_PAUSE_MS)
  }

  const devices: ResolvedDevices['devices'] = []
  for (const id of ids) {
    const host = hosts.get(hostOf(id))
    const device =
      host &&
      (findDevice(host.listed, id) ??
        (await attempt(host.read, `Fallback failed for id: ${id}`, () =>
          readSingleDevice(host.read, id),
        )))
    devices.push(device ?? null)
  }
  return { devices, hasGaps }
}

async function readKind({ url, user, unit, skipSessionUpdate }: HostRead, kind: DeviceTypeName) {
  const devices = await fetchDevicesByType([url, kind, user, [unit], skipSessionUpdate])
  return flattenItems(groupDevicesByType(kind, devices))
}

async function readSingleDevice({ url, user, unit, skipSessionUpdate }: HostRead, id: DataPointId) {
  const { nodetype, node, mod, point } = parseDataPointId(id) ?? {}
  const reply = await sendXmlCommand({
    url: getUnitUrl(url, unit),
    attributes: {
      ...credentialsOf(user),
      ...CLIENT_MARKS,
      ...pollMark(skipSessionUpdate),
      ...{ action: XmlAction.READ_DEVICE, nodetype, node, mod, point },
    },
  })
  return toDeviceRecords(reply)[0] ?? {}
}

async function retryWithDelay<Result>(read: () => Promise<Result>, tries = 3): Promise<Result> {
  try {
    return await read()
  } catch (error) {
    if (tries <= 1 || isSessionLost(error) || error instanceof TimeLimitError) throw error
    await pause(RETRY_PAUSE_MS)
    return retryWithDelay(read, tries - 1)
  }
}

const KEY_PARTS = ['node', 'nodetype', 'mod', 'point'] as const

function findDevice(devices: readonly DeviceRecord[], id: DataPointId) {
  const key = parseDataPointId(id)
  return devices.find(
    (device) =>
      isSameAddress(device.host, key?.host) &&
      KEY_PARTS.every((part) => device[part] === key?.[part]),
  )
}

function findUnit({ units }: DeviceSite, host: string | undefined) {
  return units.find(({ unit_addr }) => isSameAddress(unit_addr, host))
}

function hostOf(id: DataPointId) {
  return parseDataPointId(id)?.host
}
