import {
  createContext,
  type Dispatch,
  type PropsWithChildren,
  use,
  useMemo,
  useReducer,
} from 'react'

interface EquipmentState {
  /** A value was saved on a device's page: the list that shows it must be read again. */
  isValueModified: boolean
}

type EquipmentAction =
  { type: 'SET_VALUE_MODIFIED'; payload: boolean } | { type: 'RESET_MODIFIED_FLAGS' }

const EquipmentContext = createContext<{
  state: EquipmentState
  dispatch: Dispatch<EquipmentAction>
} | null>(null)

export function EquipmentProvider({ children }: PropsWithChildren) {
  const [isValueModified, dispatch] = useReducer(reduceIsValueModified, false)
  const store = useMemo(() => ({ state: { isValueModified }, dispatch }), [isValueModified])
  return <EquipmentContext value={store}>{children}</EquipmentContext>
}

export function useEquipment() {
  const store = use(EquipmentContext)
  if (!store) throw new Error('useEquipment must be used within a EquipmentProvider')
  return store
}

function reduceIsValueModified(isValueModified: boolean, action: EquipmentAction) {
  if (action.type === 'SET_VALUE_MODIFIED') return action.payload
  return action.type === 'RESET_MODIFIED_FLAGS' ? false : isValueModified
}
