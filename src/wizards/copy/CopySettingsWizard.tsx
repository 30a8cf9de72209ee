/*
 * Puts the copy wizard together: a provider that holds the state, the window around it, and the
 * screen of the current step. The provider polls the wizard's table and keeps the step; the button
 * bar changes the step, and the body then swaps the screen. Nothing step-specific is shown until
 * the first poll has brought data, because the step list is built from its tabs.
 */
import type { ComponentType } from 'react'
import { useTranslation } from 'react-i18next'
import type { ModalProps } from '@/runtime/modals/ModalProvider'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { useReachedUnit } from '@/runtime/site/useReachedUnit'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { buildCopyWizardSteps } from '../window/stepLists'
import { WizardSteps } from '../window/WizardSteps'
import { WizardWindow } from '../window/WizardWindow'
import { CopyWizardButtonBar } from './CopyWizardButtonBar'
import { RefrigCopyProvider, useRefrigCopy } from './RefrigCopyProvider'
import type { StepProps } from './StepPage'
import { FilesStep } from './source/FilesStep'
import { SourceControllerStep } from './source/SourceControllerStep'
import { SourceSettingsStep } from './source/SourceSettingsStep'
import { SourceAlarmsStep } from './tables/SourceAlarmsStep'
import { SourceGraphStep } from './tables/SourceGraphStep'
import { AlarmsStep, GraphStep, ParametersStep } from './tables/selectionSteps'
import { CopyStep } from './targets/CopyStep'
import { DevicesStep } from './targets/DevicesStep'

/**
 * A step without an entry here shows the step list and the buttons, but no content. A new step
 * therefore needs its screen added here.
 */
const STEP_SCREENS: Partial<Record<CopyWizardStep, ComponentType<StepProps>>> = {
  [CopyWizardStep.SOURCE_CONTROLLER]: SourceControllerStep,
  [CopyWizardStep.SOURCE_SETTINGS]: SourceSettingsStep,
  [CopyWizardStep.SOURCE_ALARMS]: SourceAlarmsStep,
  [CopyWizardStep.SOURCE_GRAPH]: SourceGraphStep,
  [CopyWizardStep.FILES]: FilesStep,
  [CopyWizardStep.PARAMETERS]: ParametersStep,
  [CopyWizardStep.ALARMS]: AlarmsStep,
  [CopyWizardStep.GRAPH]: GraphStep,
  [CopyWizardStep.DEVICES]: DevicesStep,
  [CopyWizardStep.COPY]: CopyStep,
}

interface CopySettingsWizardProps extends ModalProps {
  unit: UnitRecord
  isHvac?: boolean
}

/** Copies the settings of one controller of a unit to others. */
export function CopySettingsWizard(props: CopySettingsWizardProps) {
  const { isHvac = false, onClose } = props
  // From here on the wizard works with the unit that this hook returns, not with the one in the
  // props.
  const unit = useReachedUnit(props.unit)
  return (
    <RefrigCopyProvider {...{ unit, isHvac, onClose }}>
      <CopySettingsDialog onClose={onClose} />
    </RefrigCopyProvider>
  )
}

/**
 * Separate from the component above because `useRefrigCopy` throws outside the provider, which
 * that component itself renders.
 */
function CopySettingsDialog({ onClose }: Pick<ModalProps, 'onClose'>) {
  const { t } = useTranslation()
  // The window gets `sendExit` and not `exit`, since `exit` also calls `onClose`, which the window
  // receives on its own.
  const { unit, isHvac, sendExit } = useRefrigCopy()
  return (
    <WizardWindow
      {...{ unit, onClose }}
      title={t('t486')}
      description={t(isHvac ? 't87' : 't150')}
      testId="refrigCopy-inner-modal"
      onExit={sendExit}
      actions={(askToClose) => <CopyWizardButtonBar askToClose={askToClose} />}
    >
      <CopyWizardBody />
    </WizardWindow>
  )
}

function CopyWizardBody() {
  const { t } = useTranslation()
  const { step, table, poll } = useRefrigCopy()
  const Screen = STEP_SCREENS[step]

  // Both branches ask only whether there is data. While the poll holds data, a later failure does
  // not replace the screen, so what the user has entered in the step is not lost.
  return (
    <>
      {!poll.data && <PollDisplay poll={poll}>{() => null}</PollDisplay>}
      {poll.data && (
        <WizardSteps
          steps={buildCopyWizardSteps(poll.data.tabs, t)}
          activeStepNumber={Number(step)}
        />
      )}
      {poll.data && Screen && <Screen table={table} />}
    </>
  )
}
