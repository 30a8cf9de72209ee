import { createReducerStore } from '@/lib/reducerStore'
import { sessionStore } from '@/lib/stores'
import { SessionKey } from '../wire/sessionEntries'
import type { UnitProtocol } from '../wire/urls'
import { getBackendIp, getUnitProtocol, isValidAddress, toUnitProtocol } from './address'
import {
  getProxiedAddress,
  type ProxyRecord,
  parseProxyRecord,
  readProxyConfig,
  saveProxyConfig,
} from './proxyRecord'

/** The values of a unit's home-screen setting. */
export enum PreferredUrl {
  Home = '0',
  Equipment = '1',
  GraphicViewer = '2',
  Alarms = '3',
}

export interface AppState {
  /** The login unit's host and optional port; "" when there is none. */
  xmlBackendIp: string
  loginUrlInfo?: string
  protocol: UnitProtocol
  proxy: ProxyRecord | null
  preferredUrl: PreferredUrl
}

export type AppAction =
  | { type: 'SET_BE_IP'; payload: string }
  | { type: 'SET_URL_LOGIN_INFO'; payload: string }
  | { type: 'SET_PROTOCOL'; payload: string }
  /** The payload is the JSON text of a `ProxyRecord`; "{}" switches the proxy off. */
  | { type: 'SET_PROXY'; payload: string }
  | { type: 'SET_PREFERRED_URL'; payload: PreferredUrl }

/** `presetIp` is an address that the page was opened for. */
export function createAppStore(presetIp?: string) {
  return createReducerStore(appStateReducer, readInitialAppState(presetIp))
}

export function readInitialAppState(presetIp?: string): AppState {
  const proxy = readProxyConfig()
  return {
    xmlBackendIp: findLaunchAddress(presetIp, proxy) ?? getBackendIp() ?? '',
    protocol: getUnitProtocol(),
    proxy,
    preferredUrl: PreferredUrl.Home,
  }
}

/** The unit that the page was opened for, by its host page or by a link through the proxy. */
export function findLaunchAddress(presetIp: string | undefined, proxy: ProxyRecord | null) {
  const address = presetIp || getProxiedAddress(proxy)
  return isValidAddress(address) ? address : undefined
}

export function appStateReducer(state: AppState, action: AppAction): AppState {
  switch (action.type) {
    case 'SET_BE_IP':
      sessionStore.set(SessionKey.BACKEND_IP, action.payload)
      return change(state, 'xmlBackendIp', action.payload)
    case 'SET_URL_LOGIN_INFO':
      return change(state, 'loginUrlInfo', action.payload)
    case 'SET_PROTOCOL': {
      const protocol = protocolFromPayload(action)
      sessionStore.set(SessionKey.BACKEND_PROTOCOL, protocol)
      return change(state, 'protocol', protocol)
    }
    case 'SET_PROXY': {
      const proxy = parseProxyRecord(action.payload)
      saveProxyConfig(proxy)
      // Without its proxy, an address inside a store's own network is a stranger's.
      const address = findLaunchAddress('', proxy) ?? (state.proxy?.proxyAddress ? '' : undefined)
      const next = { ...state, proxy }
      return address === undefined
        ? next
        : appStateReducer(next, { type: 'SET_BE_IP', payload: address })
    }
    case 'SET_PREFERRED_URL':
      return change(state, 'preferredUrl', action.payload)
  }
}

export function protocolFromPayload(action: { payload: string }): UnitProtocol {
  return toUnitProtocol(action.payload)
}

/** Nearly every screen reads this state, so an unchanged value must not redraw them. */
function change<Field extends keyof AppState>(
  state: AppState,
  field: Field,
  value: AppState[Field],
) {
  return state[field] === value ? state : { ...state, [field]: value }
}
