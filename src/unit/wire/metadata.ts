import { sessionStore } from '@/lib/stores'
import { bindToLogin } from './loginNumber'
import { buildProxyHeader, buildProxyUrl, getProxyConfig } from './proxy'
import { SessionKey } from './sessionEntries'
import { timedFetch } from './timedFetch'
import { hasExplicitPort, stripXmlCgi } from './urls'

export enum SecurityMode {
  /** Every command carries user and password. */
  COMPATIBLE = 'compatible',
  /** A command carries either user and password or the session token. */
  MIGRATION = 'migration',
  /** A command carries the session token, and neither user nor password. */
  ENFORCING = 'enforcing',
}

/** A unit's metadata.json. */
export interface UnitMetadata {
  mode?: { security?: SecurityMode; SecurityPopUpShown?: string }
  /** Only its presence matters: such a unit takes a Basic credential. */
  build_number?: unknown
  Installation_version?: string
  'Installation-version'?: string
  /** Not from the file: set by `markLoginRefused`. */
  isLoginRefused?: boolean
}

/** By base URL. Null marks a unit whose probe failed. */
type MetadataMap = Record<string, UnitMetadata | null>

/** Of the first probe, which the login waits for. */
const PROBE_TIME_LIMIT_MS = 3000

/** Fetches and stores the metadata of the unit at a command URL. Never fails: it stores null. */
export async function probeUnitMetadata(
  unitUrl: string,
  timeLimitMs = PROBE_TIME_LIMIT_MS,
): Promise<void> {
  const isSameLogin = bindToLogin()
  const metadata = await fetchMetadata(unitUrl, timeLimitMs).catch(() => null)
  if (isSameLogin()) setUnitMetadata(stripXmlCgi(unitUrl), metadata)
}

export function getMetadataMap(): MetadataMap {
  return sessionStore.getJson<MetadataMap>(SessionKey.METADATA) ?? {}
}

export function getUnitMetadata(baseUrl: string): UnitMetadata | null | undefined {
  return getMetadataMap()[baseUrl]
}

export function setUnitMetadata(baseUrl: string, metadata: UnitMetadata | null = null) {
  sessionStore.setJson(SessionKey.METADATA, { ...getMetadataMap(), [baseUrl]: metadata })
}

/** The installed software version, under either of its two spellings; "" when it is not known. */
export function getInstallationVersion(baseUrl: string): string {
  return versionIn(getUnitMetadata(baseUrl))
}

/** The same as the unit tells it now, which takes no session. */
export async function readInstallationVersion(unitUrl: string): Promise<string> {
  return versionIn(await fetchMetadata(unitUrl).catch(() => null))
}

function versionIn(metadata: UnitMetadata | null | undefined): string {
  return String(metadata?.Installation_version || metadata?.['Installation-version'] || '')
}

export function getSecurityMode(baseUrl: string): SecurityMode | undefined {
  return getUnitMetadata(baseUrl)?.mode?.security
}

export function isCompatibleSecurityMode(baseUrl: string): boolean {
  return getSecurityMode(baseUrl) === SecurityMode.COMPATIBLE
}

/** This user cannot set that unit's security level, and so must not be held up by it. */
export function markLoginRefused(baseUrl: string) {
  setUnitMetadata(baseUrl, { ...getUnitMetadata(baseUrl), isLoginRefused: true })
}

/** Whether some unit asks for the security-compliance page. */
export function isSecurityPopUpPending(): boolean {
  return Object.values(getMetadataMap()).some(
    (unit) => unit?.mode?.SecurityPopUpShown === 'True' && !unit.isLoginRefused,
  )
}

/** The login unit is stored with and without its port; asking for the port lists it once. */
export function listSecurityModeUnits(): string[] {
  return Object.keys(getMetadataMap()).filter(
    (url) => hasExplicitPort(url) && getSecurityMode(url) && !getUnitMetadata(url)?.isLoginRefused,
  )
}

async function fetchMetadata(unitUrl: string, timeLimitMs?: number): Promise<UnitMetadata | null> {
  const proxy = getProxyConfig()
  const target = proxy.proxyEnabled
    ? buildProxyUrl(proxy, unitUrl, { metadata: true })
    : `${stripXmlCgi(unitUrl)}/metadata.json`
  return timedFetch(target, (response) => response.json(), {
    headers: buildProxyHeader(proxy),
    // A browser would keep the file from before an update.
    cache: 'no-store',
    timeLimitMs,
    unitUrl,
  })
}
