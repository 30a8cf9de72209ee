import {
  createContext,
  type PropsWithChildren,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
  useState,
} from 'react'
import {
  type DashboardAction,
  type DashboardState,
  dashboardReducer,
  initialDashboardState,
} from './dashboardState'

export type WidgetsListener = (widgets: DashboardState['widgets']) => void
type Store = readonly [DashboardState, (action: DashboardAction) => void]

export const DashboardContext = createContext<Store | undefined>(undefined)

export function DashboardProvider({ children }: PropsWithChildren) {
  const [state, setState] = useState(initialDashboardState)
  const latest = useRef(state)
  // Not `useReducer`: a refused action must fail for its sender, not take the page down.
  const dispatch = useCallback((action: DashboardAction) => {
    latest.current = dashboardReducer(latest.current, action)
    setState(latest.current)
  }, [])
  const store = useMemo(() => [state, dispatch] as const, [state, dispatch])
  return <DashboardContext value={store}>{children}</DashboardContext>
}

/** `onWidgetsChanged` hears the list at first use (still empty) and after every action. */
export function useDashboard(onWidgetsChanged?: WidgetsListener) {
  const store = useContext(DashboardContext)
  if (!store) throw new Error('Missing dashboard context provider')
  const [state] = store
  const report = useEffectEvent(({ widgets }: DashboardState) => onWidgetsChanged?.(widgets))
  useEffect(() => {
    report(state)
  }, [state])
  return store
}
