import type { Dispatch } from '@/lib/reducerStore'
import { WITHIN_LOGIN_TIME } from '../session/login'
import type { LoginUser } from '../session/user'
import { setSessionKeeper, type XmlCommandOptions } from '../wire/command'
import { bindToLogin } from '../wire/loginNumber'
import { READ_TIME_LIMIT_MS } from '../wire/timeLimit'
import { askEveryUnit } from './askEveryUnit'
import { classifyUnitNetworks } from './networks'
import { keepSession } from './sessionRenewal'
import { removeInitialUnit, setInitialUnit } from './storedUnits'
import {
  isOtherUnit,
  isSameAddress,
  readUnits,
  type UnitNetwork,
  type UnitRecord,
} from './unitRecord'
import {
  authenticateUnits,
  mapHostUnitSession,
  probeUnitsMetadata,
  readLateMetadata,
  type ShowNotification,
} from './unitSessions'
import { type FailedNetwork, OtherUnitError, type UnitsAction } from './unitsState'
import { buildNetworkUrl } from './unitUrls'

/** Nobody should wait longer for one unit of several. It can join later. */
const WITHIN_FIRST_LOAD: XmlCommandOptions = { timeLimitMs: 10_000 }

/**
 * Loads the site of the unit at `url`. Never fails: the outcome goes to the store. A load that
 * outlives its login sends, stores and dispatches nothing more.
 */
export async function loadUnits(
  dispatch: Dispatch<UnitsAction>,
  protocol: string,
  user: LoginUser,
  url: string,
  showNotification: ShowNotification,
  isReread = false,
): Promise<void> {
  const isSameLogin = bindToLogin()
  setSessionKeeper(keepSession)
  // A reloaded page still has the one from before, which may have been another store's.
  if (!isReread) removeInitialUnit()
  const hasLateMetadata = isReread ? undefined : readLateMetadata(url)
  try {
    const loginUnit = await readUnits(url, user, WITHIN_LOGIN_TIME)
    if (!isSameLogin()) return

    setInitialUnit(loginUnit)
    const unitInfo = classifyUnitNetworks(url, loginUnit, true)
    const networks = unitInfo.validUnitNetworks
    mapHostUnitSession(url, protocol, loginUnit, networks)
    const { subUnits, failedNetworks } = await loadSubUnits(
      dispatch,
      networks,
      loginUnit,
      user,
      protocol,
      showNotification,
      isReread,
    )
    if (!isSameLogin()) return

    const units = [loginUnit, ...subUnits]
    const type = isReread ? 'UNITS_REREAD' : 'LOAD_UNITS_SUCCESS'
    dispatch({ type, payload: { units, failedNetworks, unitInfo } })

    // No screen waits for it: some units never answer for the file.
    if (!(await hasLateMetadata) || !isSameLogin()) return
    mapHostUnitSession(url, protocol, loginUnit, networks)
    dispatch({ type: 'METADATA_READ' })
  } catch (error) {
    if (!isSameLogin()) return
    // After a failed re-read the site stays as it is known: its polls tell which unit is away.
    if (isReread) dispatch({ type: 'REREAD_FAILED' })
    else dispatch({ type: 'LOAD_UNITS_ERROR', payload: error as Error })
  }
}

/** Each step waits for all of its units, and takes their results in list order. */
export async function loadSubUnits(
  dispatch: Dispatch<UnitsAction>,
  validNetworks: readonly UnitNetwork[],
  loginUnit: UnitRecord,
  user: LoginUser,
  protocol: string,
  showNotification: ShowNotification,
  isReread: boolean,
): Promise<{ subUnits: UnitRecord[]; failedNetworks: FailedNetwork[] }> {
  const isSameLogin = bindToLogin()
  const networks = validNetworks.filter(({ addr }) => !isSameAddress(addr, loginUnit.unit_addr))
  const urls = networks.map((network) => buildNetworkUrl(network, protocol))
  const nothing = { subUnits: [], failedNetworks: [] }

  // With the short limits a slow unit would never join.
  const limit = isReread ? WITHIN_LOGIN_TIME : WITHIN_FIRST_LOAD
  await probeUnitsMetadata(urls, isReread ? READ_TIME_LIMIT_MS : undefined)
  if (!isSameLogin()) return nothing

  const timedOut = await authenticateUnits(
    dispatch,
    urls,
    networks,
    loginUnit,
    user,
    showNotification,
    limit,
  )
  if (!isSameLogin()) return nothing

  const { answers, failures } = await askEveryUnit(networks, async (network) => {
    const url = buildNetworkUrl(network, protocol)
    if (timedOut.has(url)) throw timedOut.get(url)
    const unit = await readUnits(url, user, limit)
    if (isOtherUnit(unit, network.addr)) throw new OtherUnitError(unit)
    return unit
  })
  return {
    subUnits: [...answers.values()],
    failedNetworks: [...failures].map(([network, error]) => ({
      network,
      index: networks.indexOf(network),
      error,
    })),
  }
}
