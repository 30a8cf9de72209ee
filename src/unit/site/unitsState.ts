import { createReducerStore } from '@/lib/reducerStore'
import { findListedAddress, type UnitNetworkInfo } from './networks'
import {
  DEVICE_COUNTERS,
  getUnitLabel,
  getUnitLabelText,
  isOtherUnit,
  isSameAddress,
  type UnitNetwork,
  type UnitRecord,
} from './unitRecord'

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

/** Another unit has answered at the unit's address. */
export class OtherUnitError extends Error {
  override name = 'OtherUnitError'
  readonly unit: UnitRecord

  constructor(unit: UnitRecord) {
    super(`${getUnitLabelText(unit)} answers at this address`)
    this.unit = unit
  }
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
  /** The last choice on the system page. `getSelectedUnit` gives that of the open screen. */
  selectedUnit?: UnitRecord
  /** How often the loaded site was to be read again. It stays in use meanwhile. */
  rereads?: number
  /** Another `RECONNECT` would drop the one under way. */
  isRereading?: boolean
}

type LoadedSite = Pick<UnitsState, 'units' | 'failedNetworks' | 'unitInfo'>

export type UnitsAction =
  | { type: 'RECONNECT' }
  | { type: 'LOAD_UNITS_REQUEST' }
  | { type: 'LOAD_UNITS_SUCCESS'; payload: LoadedSite }
  | { type: 'UNITS_REREAD'; payload: LoadedSite }
  | { type: 'REREAD_FAILED' }
  | { type: 'LOAD_UNITS_ERROR'; payload: Error }
  | { type: 'CLEAR_UNITS' }
  | { type: 'UNITS_POLLED'; payload: UnitRecord[] }
  /** The stored metadata tells nobody of a change, and decides what is drawn. */
  | { type: 'METADATA_READ' }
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
      return state.loadState === LoadState.DONE && !state.loadError
        ? { ...state, rereads: (state.rereads ?? 0) + 1, isRereading: true }
        : { ...state, loadState: LoadState.RECONNECTING }
    case 'UNITS_REREAD':
      return { ...state, ...keepSilentUnits(action.payload, state), isRereading: false }
    case 'REREAD_FAILED':
      return { ...state, isRereading: false }
    case 'LOAD_UNITS_REQUEST':
      return { ...state, loadState: LoadState.PENDING, loadError: null }
    case 'LOAD_UNITS_SUCCESS':
      return { ...state, ...action.payload, loadState: LoadState.DONE, loadError: null }
    case 'LOAD_UNITS_ERROR':
      return { ...state, loadState: LoadState.DONE, loadError: action.payload }
    case 'CLEAR_UNITS':
      return INITIAL_STATE
    case 'UNITS_POLLED': {
      if (action.payload.some((unit) => hasTakenPlace(unit, state.units))) {
        return state.isRereading ? state : unitsReducer(state, { type: 'RECONNECT' })
      }
      const units = state.units.map((unit) => withDeviceCounts(unit, action.payload))
      return units.every((unit, index) => unit === state.units[index]) ? state : { ...state, units }
    }
    case 'METADATA_READ':
      return { ...state }
    case 'UNAUTHORIZED_UNITS': {
      // Every reconnect tells of the same units again.
      const networks = [...state.unauthorizedNetworks, ...action.payload]
      const byAddress = new Map(networks.map((network) => [network.addr, network]))
      return { ...state, unauthorizedNetworks: [...byAddress.values()] }
    }
    case 'SELECTED_UNIT':
      return { ...state, selectedUnit: action.payload }
    default:
      return state
  }
}

/** The labels of the units that failed a read, and of those that are not loaded. */
export function listUnreadUnits(
  failedUnits: readonly UnitRecord[],
  unreadNetworks: readonly UnitNetwork[],
): string[] {
  return [...failedUnits.map(getUnitLabelText), ...unreadNetworks.map(getUnitLabel)]
}

/**
 * A unit that was away for just that moment must still be asked for its alarms. Not so where another
 * unit answers for it, nor at an address that it has left: there, only its return can be awaited.
 */
function keepSilentUnits(site: LoadedSite, known: LoadedSite): LoadedSite {
  const units = [...site.units]
  const failedNetworks: FailedNetwork[] = []
  for (const failed of site.failedNetworks) {
    const { addr } = failed.network
    const hasMoved =
      findListedAddress(known.unitInfo, addr) !== findListedAddress(site.unitInfo, addr)
    const isGone = hasMoved || failed.error instanceof OtherUnitError
    const unit = !isGone && known.units.find(({ unit_addr }) => isSameAddress(unit_addr, addr))
    if (unit) units.splice(1 + failed.index - failedNetworks.length, 0, unit)
    else failedNetworks.push(failed)
  }
  return { ...site, units, failedNetworks }
}

/** Units can get each other's address, as after a power cut, and all of them go on answering. */
function hasTakenPlace(polled: UnitRecord, known: readonly UnitRecord[]): boolean {
  return known.some(
    ({ url, unit_addr }) => url && url === polled.url && isOtherUnit(polled, unit_addr),
  )
}

/**
 * A unit is only asked for the kinds that it counts, so its counts must follow its configuration.
 * The rest stays as loaded.
 */
function withDeviceCounts(unit: UnitRecord, polled: readonly UnitRecord[]): UnitRecord {
  const now = polled.find(({ unit_addr }) => isSameAddress(unit_addr, unit.unit_addr))
  const changes = DEVICE_COUNTERS.flatMap((name) =>
    now?.[name] && now[name] !== unit[name] ? [[name, now[name]]] : [],
  )
  return changes.length > 0 ? { ...unit, ...Object.fromEntries(changes) } : unit
}
