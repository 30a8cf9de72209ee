import {
  createContext,
  type PropsWithChildren,
  use,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { leaveCopyWizard } from '@/unit/copy-settings/copyTable'
import type { SourceController } from '@/unit/copy-settings/sourceController'
import type { DeviceName } from '@/unit/copy-settings/targets'
import { CopyWizardStep, WizardTable } from '@/unit/menus/enumerations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { useWizardTable } from '../lists/useWizardTable'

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
  const { url: loginUrl } = useXmlUrl()
  const [step, setStep] = useState(CopyWizardStep.SOURCE_CONTROLLER)
  const [source, setSource] = useState<SourceController>()
  /** The last choice that was sent, in the words of `selectedDeviceBpidx`. */
  const sentSource = useRef<string>(undefined)
  /** Those that the user has seen ticked. */
  const [targets, setTargets] = useState<readonly DeviceName[]>([])
  const [alarmListGroup, setAlarmListGroup] = useState<readonly string[]>([])
  const [locks, setLocks] = useState<ButtonLocks>({})

  // Every list of the table names the steps; each step then reads its own.
  const { networkTableAddress: tableAddress = '', poll } = useWizardTable(
    unit,
    CopyWizardStep.SOURCE_CONTROLLER,
    WizardTable.TABLE_REFRIG_COPY,
  )
  const chosen = source?.selectedDeviceBpidx
  const table = useMemo(
    () => ({ loginUrl, unit, user, tableAddress, source: chosen }),
    [loginUrl, unit, user, tableAddress, chosen],
  )

  // The wizard is gone by the time of the answer, and a failure has nobody to tell.
  const sendExit = () => void leaveCopyWizard(table, sentSource.current).catch(() => {})
  return {
    ...{ unit, isHvac, currentUnitUrl: getUnitUrl(loginUrl, unit), table, poll },
    ...{ step, setStep, source, setSource, sentSource, targets, setTargets },
    ...{ alarmListGroup, setAlarmListGroup, locks, setLocks, sendExit },
    exit() {
      sendExit()
      onClose()
    },
  }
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
