import { createReducerStore } from '@/lib/reducerStore'
import type { UnitNetworkInfo } from './networks'
import type { UnitNetwork, UnitRecord } from './unitRecord'

export enum LoadState {
  PENDING = 'pending',
  RECONNECTING = 'reconnecting',
  BUSY = 'busy',
  DONE = 'done',
}

/** A sub-unit that could not be read. */
export interface FailedNetwork {
  network: UnitNetwork
  /** Its position among the networks of the sub-units. */
  index: number
  error: Error
}

export interface UnitsState {
  loadState: LoadState
  loadError?: Error | null
  /** The login unit first, then the sub-units in the order of their networks. */
  units: UnitRecord[]
  unitInfo?: UnitNetworkInfo
  failedNetworks: FailedNetwork[]
  /** The sub-units that refused the user. */
  unauthorizedNetworks: UnitNetwork[]
  selectedUnit?: UnitRecord
}

export type UnitsAction =
  | { type: 'RECONNECT' }
  | { type: 'LOAD_UNITS_REQUEST' }
  | {
      type: 'LOAD_UNITS_SUCCESS'
      payload: Pick<UnitsState, 'units' | 'failedNetworks' | 'unitInfo'>
    }
  | { type: 'LOAD_UNITS_ERROR'; payload: Error }
  | { type: 'CLEAR_UNITS' }
  | { type: 'UNAUTHORIZED_UNITS'; payload: UnitNetwork[] }
  | { type: 'SELECTED_UNIT'; payload: UnitRecord | undefined }

const INITIAL_STATE: UnitsState = {
  loadState: LoadState.PENDING,
  units: [],
  failedNetworks: [],
  unauthorizedNetworks: [],
}

export function createUnitsStore() {
  return createReducerStore(unitsReducer, INITIAL_STATE)
}

export function unitsReducer(state: UnitsState, action: UnitsAction): UnitsState {
  switch (action.type) {
    case 'RECONNECT':
      return { ...state, loadState: LoadState.RECONNECTING }
    case 'LOAD_UNITS_REQUEST':
      return { ...state, loadState: LoadState.PENDING, loadError: null }
    case 'LOAD_UNITS_SUCCESS':
      return { ...state, ...action.payload, loadState: LoadState.DONE, loadError: null }
    case 'LOAD_UNITS_ERROR':
      return { ...state, loadState: LoadState.DONE, loadError: action.payload }
    case 'CLEAR_UNITS':
      return INITIAL_STATE
    case 'UNAUTHORIZED_UNITS':
      return { ...state, unauthorizedNetworks: [...state.unauthorizedNetworks, ...action.payload] }
    case 'SELECTED_UNIT':
      return { ...state, selectedUnit: action.payload }
    default:
      return state
  }
}
