/*
 * Draws the wizard's Back and Next buttons and moves the step held by the provider, asking
 * `getNeighbourStep` for the step on either side.
 */
import { useTranslation } from 'react-i18next'
import { getNeighbourStep } from '@/unit/copy-settings/steps'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import { WizardButtons } from '../window/WizardButtons'
import { useRefrigCopy } from './RefrigCopyProvider'

/**
 * Message keys for the steps whose Next button has its own text; the others use t118.
 */
const NEXT_TEXTS: Partial<Record<CopyWizardStep, string>> = {
  [CopyWizardStep.DEVICES]: 't486',
  [CopyWizardStep.COPY]: 't430',
}

export function CopyWizardButtonBar({ askToClose }: { askToClose: () => void }) {
  const { t } = useTranslation()
  const { step, setStep, source, locks, exit } = useRefrigCopy()
  // No step before means Back asks to close the wizard instead; no step after means Next leaves it
  // at once, without asking.
  const before = getNeighbourStep(step, -1, source?.isRZ2)
  const after = getNeighbourStep(step, 1, source?.isRZ2)

  return (
    <WizardButtons
      back={{
        children: t(before ? 't710' : 't45'),
        testId: 'refrig-copy-back-button',
        disabled: locks.isBackLocked,
        onClick: () => (before ? setStep(before) : askToClose()),
      }}
      next={{
        children: t(NEXT_TEXTS[step] ?? 't118'),
        testId: step === CopyWizardStep.DEVICES ? 'devices-flow-button' : 'refrig-copy-open-button',
        disabled: locks.isNextLocked || source?.selectedDeviceBpidx === undefined,
        onClick: () => (after ? setStep(after) : exit()),
      }}
    />
  )
}
