import {
  createContext,
  type PropsWithChildren,
  use,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { sendCopyWizardExit } from '@/unit/copy-settings/copyTable'
import type { SourceController } from '@/unit/copy-settings/sourceController'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'

interface CopyRun {
  unit: UnitRecord
  isHvac: boolean
  onClose: () => void
}

interface ButtonLocks {
  isBackLocked?: boolean
  isNextLocked?: boolean
}

/** Only what outlives a step. Pages, searches and marks are a step's own, and go with it. */
function useCopyState({ unit, isHvac, onClose }: CopyRun) {
  const { user } = useAuth()
  const currentUnitUrl = getUnitUrl(useXmlUrl().url, unit)
  const [step, setStep] = useState(CopyWizardStep.SOURCE_CONTROLLER)
  const [source, setSource] = useState<SourceController>()
  const [alarmListGroup, setAlarmListGroup] = useState<readonly string[]>([])
  const [locks, setLocks] = useState<ButtonLocks>({})

  return useMemo(() => {
    // The wizard is gone by the time of the answer, and a failure has nobody to tell.
    const sendExit = () => void sendCopyWizardExit(currentUnitUrl, user).catch(() => {})
    return {
      ...{ unit, isHvac, currentUnitUrl, sendExit },
      ...{ step, setStep, source, setSource, alarmListGroup, setAlarmListGroup, locks, setLocks },
      exit() {
        sendExit()
        onClose()
      },
    }
  }, [unit, isHvac, onClose, user, currentUnitUrl, step, source, alarmListGroup, locks])
}

const RefrigCopyContext = createContext<ReturnType<typeof useCopyState> | undefined>(undefined)

export function RefrigCopyProvider({ children, ...run }: PropsWithChildren<CopyRun>) {
  return <RefrigCopyContext value={useCopyState(run)}>{children}</RefrigCopyContext>
}

export function useRefrigCopy() {
  const state = use(RefrigCopyContext)
  if (!state) throw new Error('useRefrigCopy must be used within a RefrigCopyProvider')
  return state
}

/** Lets the step that is shown disable the wizard's buttons. */
export function useButtonLocks({ isBackLocked, isNextLocked }: ButtonLocks) {
  const { setLocks } = useRefrigCopy()
  useLayoutEffect(() => {
    setLocks({ isBackLocked, isNextLocked })
    return () => setLocks({})
  }, [setLocks, isBackLocked, isNextLocked])
}
