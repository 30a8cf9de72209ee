import { decodeBase64 } from '@/lib/base64'
import { toArray } from '@/lib/lists'
import { sessionStore } from '@/lib/stores'
import type { LoginUser } from '@/unit/session/user'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getProxyConfig } from '@/unit/wire/proxy'
import { SessionKey } from '@/unit/wire/sessionEntries'
import { getDeviceDetection } from './deviceDetection'
import type { ProxyUser } from './proxyUser'

/** What the flag service may target a flag by. It holds neither a password nor a token. */
export type SegmentationValues = NonNullable<ReturnType<typeof getSegmentationValues>> & ProxyUser

/** Nothing until a unit's address has been chosen. */
export function getSegmentationValues(
  units: UnitRecord[],
  user: LoginUser | null | undefined,
  { width, orientation }: { width: number; orientation: string },
) {
  const ip = sessionStore.get(SessionKey.BACKEND_IP)
  if (!ip) return undefined

  const unit = units.length === 1 ? units[0] : units.find((unit) => listsAddress(unit, ip))
  const { token, ...proxySettings } = getProxyConfig()
  return {
    ip,
    hardwareType: unit?.sys_model_name,
    firmwareType: unit?.software,
    macAddr: unit?.macAddr,
    storeName: unit?.store_name,
    city: unit?.city,
    street: unit?.street,
    userName: user?.user,
    userLanguage: user?.language,
    userLevel: user?.authtype,
    width,
    orientation,
    ...getDeviceDetection(),
    ...proxySettings,
    proxyUserId: token ? readSubject(token) : undefined,
  }
}

function listsAddress({ unit, unit_internet }: UnitRecord, address: string) {
  return [...toArray(unit), ...toArray(unit_internet)].some(({ ip, ip1, ip2, port }) =>
    [ip, ip1, ip2].some((host) => host === address || `${host}:${port}` === address),
  )
}

function readSubject(token: string): string | undefined {
  const payload = token.split('.')[1] ?? ''
  try {
    return JSON.parse(decodeBase64(payload.replaceAll('-', '+').replaceAll('_', '/'))).sub
  } catch {
    return undefined
  }
}
