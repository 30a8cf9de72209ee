import { createContext } from 'react'
import type { HistoryDevice } from './historyRules'

/** From a status view to its chart, whose own record does not tell when the device goes or comes. */
export const PolledDevice = createContext<HistoryDevice | undefined>(undefined)
