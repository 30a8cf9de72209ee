import { createContext, type ReactNode, use, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { fileDownloadServerUrl, updateServerUrl } from '@/runtime/settings/settings'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getUpdateTypeSettings, UpdateType } from '@/unit/updates/updateTypes'
import { getNextStep, getStepNumbers } from './steps'
import { createOperations, getInitialState, isLastUnitUpdate } from './wizardState'

interface WizardInputs {
  type?: UpdateType
  /** The wizard was opened for G08 units. */
  isHM60?: boolean
  units: UnitRecord[]
  /** The unit that the page behind the wizard shows. */
  shownUnit: UnitRecord
  /** Closes the wizard, whose state goes with it. */
  resetCallBack: () => void
}

const SoftwareUpdateContext = createContext<ReturnType<typeof useWizard> | null>(null)

/** Holds one run of the update wizard. */
export function SoftwareUpdateProvider(props: WizardInputs & { children?: ReactNode }) {
  return <SoftwareUpdateContext value={useWizard(props)}>{props.children}</SoftwareUpdateContext>
}

/** The operations keep their identity for the whole run. */
export function useSoftwareUpdate() {
  const wizard = use(SoftwareUpdateContext)
  if (!wizard) throw new Error('useSoftwareUpdate must be used within a SoftwareUpdateProvider')
  return wizard
}

function useWizard(inputs: WizardInputs) {
  const { type = UpdateType.SPK, isHM60 = false, units, shownUnit, resetCallBack } = inputs
  const { t } = useTranslation()
  const [state, setState] = useState(() => getInitialState(type, isHM60))
  const [settings] = useState(() =>
    getUpdateTypeSettings(type, { updateServerUrl, fileDownloadServerUrl }),
  )
  const releaseGuard = useLeaveGuard(state.isResetDisabled && 'hold')

  const [operations] = useState(() => ({
    ...createOperations((change) =>
      setState((before) => {
        const changed = change(before)
        return changed ? { ...before, ...changed } : before
      }),
    ),
    /** For "Cancel" and "Finish": the user has decided, so the browser does not ask again. */
    reloadPage() {
      releaseGuard()
      location.reload()
    },
  }))

  return useMemo(
    () => ({
      ...settings,
      ...state,
      ...operations,
      ...getStepNumbers(state.step, state.updateType),
      ...getNextStep(state.step, state.updateType, state.flow),
      isLastUnitUpdate: isLastUnitUpdate(state),
      title: t(settings.titleKey),
      units,
      shownUnit,
      reset: resetCallBack,
    }),
    [settings, state, operations, t, units, shownUnit, resetCallBack],
  )
}
