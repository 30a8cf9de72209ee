import { decodeBase64 } from '@/lib/base64'
import { sessionStore } from '@/lib/stores'
import { isProxyAddress, type ProxySettings, resetProxyConfig, setProxyConfig } from '../wire/proxy'
import { SessionKey } from '../wire/sessionEntries'

/** What a link through the cloud proxy brings: the proxy's settings, and the unit behind it. */
export interface ProxyRecord extends ProxySettings {
  ipAddress?: string
  port?: string | number
}

/** Also puts the stored settings into force. They lack the token, which is never stored. */
export function readProxyConfig(): ProxyRecord | null {
  const record = sessionStore.getJson<ProxyRecord | null>(SessionKey.PROXY) ?? null
  setProxyConfig(record ?? {})
  return record
}

export function saveProxyConfig(record: ProxyRecord) {
  if (!record.proxyAddress) {
    sessionStore.remove(SessionKey.PROXY)
    return resetProxyConfig()
  }
  sessionStore.setJson(SessionKey.PROXY, { ...record, token: undefined })
  setProxyConfig(record)
}

/** Anyone can write a link: a text that does not name a proper proxy gives the empty record. */
export function parseProxyRecord(json: string): ProxyRecord {
  try {
    const record: ProxyRecord = JSON.parse(json)
    return isProxyAddress(record.proxyAddress) ? record : {}
  } catch {
    return {}
  }
}

/** The record in the parameter `proxy` of a link's query; the empty one when it holds none. */
export function parseProxyLink(query: string): ProxyRecord {
  try {
    // Links encode the value twice, or its "+" would arrive as a blank.
    const base64 = decodeURIComponent(new URLSearchParams(query).get('proxy') ?? '')
    return parseProxyRecord(decodeBase64(base64))
  } catch {
    return {}
  }
}

/** Host and port of the unit behind the proxy; "" when the record names none. */
export function getProxiedAddress(record: ProxyRecord | null): string {
  if (!record?.ipAddress) return ''
  return record.port ? `${record.ipAddress}:${record.port}` : String(record.ipAddress)
}
