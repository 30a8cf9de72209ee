import { type OneOrMany, toArray } from '@/lib/lists'
import { credentialsOf, type LoginUser } from '../session/user'
import { sendXmlCommand, type XmlCommandOptions } from '../wire/command'
import { XmlErrorCode } from '../wire/errorCodes'
import { toRecord } from '../wire/reply'
import { CLIENT_MARKS, pollMark, XmlAction } from '../wire/vocabulary'
import { XmlError } from '../wire/xmlError'
import { tellSite } from './siteWatch'
import { isOfOtherStore } from './storedUnits'

/** The fields of a unit that count its devices, as decimal texts. */
export const DEVICE_COUNTERS = [
  'refrig',
  'hvac',
  'lights',
  'rail',
  'miscro',
  'miscsi',
  'miscoi',
  'miscvo',
  'leaks',
  'ovrs',
  'ecfans',
  'oi',
  'ro',
  'si',
  'vo',
  'scheds',
  'wqts',
  'calcs',
  'meters',
  'drives',
  'monitoring',
] as const

export type DeviceCounter = (typeof DEVICE_COUNTERS)[number]

/** One system manager, as it answers `read_units`. */
export interface UnitRecord extends Partial<Record<DeviceCounter, string>> {
  /** The unit's address within the site; a network names its unit by it. */
  unit_addr: string
  /** The command URL at which it gave this answer. Read it through `getUnitUrl`. */
  url?: string
  unit_name?: string
  store_name?: string
  street?: string
  city?: string
  /** Such as "G08.045"; the part before the first dot is the generation. */
  software?: string
  sys_model_name?: string
  legacytype?: string
  macAddr?: string
  domain_name?: string
  domain?: string
  /** How many units the site has. */
  total?: string
  /** How each unit of the site is reached inside the store. */
  unit?: OneOrMany<UnitNetwork>
  /** How each unit of the site is reached from outside. */
  unit_internet?: OneOrMany<UnitNetwork>
  external_internet?: string
  pressureunits?: string
  tempunits?: string
  lightunits?: string
  dateformat?: string
  timeformat?: string
}

/** One way to reach one unit of the site. */
export interface UnitNetwork {
  addr: string
  name?: string
  /** Up to three hosts; "0" means unset. */
  ip: string
  ip1?: string
  ip2?: string
  port?: string
  online?: string
  /** Set by `classifyUnitNetworks`, like `error`. */
  isExternal?: boolean
  error?: string
}

/** Fails like a lost session when another store's unit answers at the login unit's address. */
export async function readUnits(
  url: string,
  user: Pick<LoginUser, 'user' | 'password' | 'language'> | null,
  cfg?: XmlCommandOptions,
  isPoll?: boolean,
) {
  const attributes = {
    ...credentialsOf(user),
    action: XmlAction.READ_UNITS,
    ...CLIENT_MARKS,
    ...pollMark(isPoll),
  }
  const reply = await sendXmlCommand({ url, attributes, cfg })
  const unit = { ...toRecord<UnitRecord>(reply, { unit: [{}], unit_internet: [{}] }), url }
  if (isOfOtherStore(unit)) {
    tellSite.otherStore()
    throw new XmlError({ code: Number(XmlErrorCode.INVALID_USER_REQUEST) })
  }
  return unit
}

/**
 * For addresses from two sources: a unit may write "01", also in only some of its answers, where the
 * login unit's table has "1". One that is missing or unreadable equals no other.
 */
export function isSameAddress(first: string | undefined, second: string | undefined): boolean {
  return toAddressNumber(first) === toAddressNumber(second)
}

/** An answer that names no unit is taken for the right one. */
export function isOtherUnit({ unit_addr }: UnitRecord, address: string): boolean {
  return !Number.isNaN(toAddressNumber(unit_addr)) && !isSameAddress(unit_addr, address)
}

/** To compare many at once. */
export function toAddressNumber(address = ''): number {
  return Number.parseInt(address, 10)
}

export function getUnitLabelText({
  unit_addr,
  unit_name,
}: Pick<UnitRecord, 'unit_addr' | 'unit_name'>): string {
  return unit_name ? `Unit ${unit_addr}: ${unit_name}` : `Unit ${unit_addr}`
}

/** The label of a unit that is known only by its network. */
export function getUnitLabel(network: Pick<UnitNetwork, 'addr' | 'name'>): string {
  return getUnitLabelText(toUnitRecord(network))
}

/** All that is known of a unit that is not loaded. */
export function toUnitRecord({ addr, name }: Pick<UnitNetwork, 'addr' | 'name'>): UnitRecord {
  return { unit_addr: addr, unit_name: name }
}

export function getSiteName([loginUnit]: readonly UnitRecord[]): string {
  if (!loginUnit) return ''
  if (loginUnit.store_name) return loginUnit.store_name

  const own = toArray(loginUnit.unit_internet).find(({ addr }) =>
    isSameAddress(addr, loginUnit.unit_addr),
  )
  if (!own) return loginUnit.unit_name ?? ''
  return own.name || `${own.ip}:${own.port}`
}

/** For the key of a read that asks a unit only for what it counts. */
export function getDeviceCounts(unit: UnitRecord): string {
  return DEVICE_COUNTERS.map((name) => unit[name]).join()
}
