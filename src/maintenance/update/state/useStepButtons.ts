import { usePublishedButtons } from '@/runtime/modals/usePublishedButtons'
import { useSoftwareUpdate } from './SoftwareUpdateProvider'
import type { StepButton } from './wizardState'

/** Shows these buttons in the wizard's bar. */
export function useStepButtons(buttons: readonly StepButton[]) {
  usePublishedButtons(useSoftwareUpdate().setButtons, buttons)
}
