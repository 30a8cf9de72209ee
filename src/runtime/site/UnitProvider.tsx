import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'
import { useTranslation } from 'react-i18next'
import { notification } from '@/design/foundation/notifications/notification'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { Dispatch } from '@/lib/reducerStore'
import { listAbsentUrls } from '@/unit/site/absentUnits'
import { loadUnits } from '@/unit/site/loadUnits'
import { findCurrentUnit, listAllNetworks } from '@/unit/site/networks'
import { getUnitPreferences, type UnitPreferences } from '@/unit/site/preferences'
import { watchSite } from '@/unit/site/siteWatch'
import { getUnitLabelText, isSameAddress, type UnitRecord } from '@/unit/site/unitRecord'
import type { SiteNotice } from '@/unit/site/unitSessions'
import {
  createUnitsStore,
  LoadState,
  type UnitsAction,
  type UnitsState,
} from '@/unit/site/unitsState'
import { describeFailure } from '../hooks/useNotices'
import { useApp } from '../session/AppStateProvider'
import { useAuth } from '../session/AuthProvider'
import { useLostSessionLogout } from '../session/lostSession'
import { useXmlUrl } from '../session/useXmlUrl'
import { useReturnWatch } from './useReturnWatch'

export const UnitsStateContext = createContext<UnitsState | null>(null)
export const UnitsDispatchContext = createContext<Dispatch<UnitsAction> | null>(null)
export const UnitPreferencesContext = createContext<Partial<UnitPreferences>>({})

/** Holds the units of the site, and loads them whenever a user is logged in and they are wanted. */
export function UnitProvider({ children }: { children?: ReactNode }) {
  const [{ subscribe, getState, dispatch }] = useState(createUnitsStore)
  const state = useSyncExternalStore(subscribe, getState)
  useSiteLoad(state, dispatch)
  useAbsentUnitsWatch(state, dispatch)

  const [firstUnit] = state.units
  const preferences = useMemo(() => (firstUnit ? getUnitPreferences(firstUnit) : {}), [firstUnit])

  return (
    <UnitsDispatchContext value={dispatch}>
      <UnitsStateContext value={state}>
        <UnitPreferencesContext value={preferences}>{children}</UnitPreferencesContext>
      </UnitsStateContext>
    </UnitsDispatchContext>
  )
}

export function useUnit() {
  const state = useContext(UnitsStateContext)
  const dispatch = useContext(UnitsDispatchContext)
  if (!state || !dispatch) throw new Error('useUnit must be used within a UnitProvider')

  const { units, unitInfo } = state
  const derived = useMemo(() => {
    const allNetworks = listAllNetworks(unitInfo)
    return {
      allNetworks,
      /** Of the units that every list lacks: they failed to load, or have no valid address here. */
      unreadNetworks: allNetworks.filter(
        ({ addr }) => !units.some(({ unit_addr }) => isSameAddress(unit_addr, addr)),
      ),
      currentUnit: findCurrentUnit(units, allNetworks),
      getFirstValidUrl: (unit?: Pick<UnitRecord, 'unit_addr'>) =>
        units.find(({ unit_addr }) => unit_addr === unit?.unit_addr)?.url,
      getFirstValidUnitNetwork: (unit?: Pick<UnitRecord, 'unit_addr'>) =>
        unitInfo?.validUnitNetworks.find(({ addr }) => isSameAddress(addr, unit?.unit_addr)),
      getUnitLabelText,
    }
  }, [units, unitInfo])

  return useMemo(() => ({ ...state, ...derived, dispatch }), [state, derived, dispatch])
}

/** The display preferences of the login unit; empty until the site is loaded. */
export function useUnitPreferences(): Partial<UnitPreferences> {
  return useContext(UnitPreferencesContext)
}

function useSiteLoad({ loadState, rereads }: UnitsState, dispatch: Dispatch<UnitsAction>) {
  const { user } = useAuth()
  const [{ protocol }] = useApp()
  const { url } = useXmlUrl()
  const { t } = useTranslation()
  const theme = useTheme()
  const logOut = useLostSessionLogout()
  useEffect(() => {
    const renewed = (unit: UnitRecord) => dispatch({ type: 'UNITS_POLLED', payload: [unit] })
    return watchSite({ renewed, otherStore: logOut, expiredToken: logOut })
  }, [dispatch, logOut])

  const showNotice = useEffectEvent(({ key, values, error }: SiteNotice) => {
    notification[error ? 'error' : 'warning']({
      message: t(error ? 't900' : 't3124'),
      description: t(key, { ...values, failure: error && describeFailure(error, t) }),
      duration: 5,
      theme,
    })
  })

  const isWanted = loadState === LoadState.PENDING || loadState === LoadState.RECONNECTING
  useEffect(() => {
    if (!user || !isWanted) return
    // Not at once: in development React runs an effect twice, and the units would be asked twice.
    let isCancelled = false
    queueMicrotask(() => {
      if (!isCancelled) void loadUnits(dispatch, protocol, user, url, showNotice)
    })
    return () => {
      isCancelled = true
    }
  }, [user, isWanted, protocol, url, dispatch])

  const reread = useEffectEvent(
    (report: Dispatch<UnitsAction>) =>
      user && loadUnits(report, protocol, user, url, showNotice, true),
  )
  useEffect(() => {
    if (!rereads) return
    let isLatest = true
    void reread((action) => isLatest && dispatch(action))
    return () => {
      isLatest = false
    }
  }, [rereads, dispatch])
}

function useAbsentUnitsWatch(
  { failedNetworks, isRereading }: UnitsState,
  dispatch: Dispatch<UnitsAction>,
) {
  const { user } = useAuth()
  const [{ protocol }] = useApp()
  const absent = user ? listAbsentUrls(failedNetworks, protocol) : []
  useReturnWatch(absent, () => {
    // Else each knock would drop the read under way, which a hung unit holds up for longer than a pause.
    if (!isRereading) dispatch({ type: 'RECONNECT' })
  })
}
