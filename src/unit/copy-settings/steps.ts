import { CopyWizardStep } from '../menus/enumerations'

/** A controller of the RZ2 family has no parameters to edit or to choose. */
const NOT_FOR_RZ2 = [CopyWizardStep.SOURCE_SETTINGS, CopyWizardStep.PARAMETERS]

/** The step after (1) or before (-1) this one; none beyond the first and the last. */
export function getNeighbourStep(step: CopyWizardStep, direction: 1 | -1, isRZ2 = false) {
  const steps = Object.values(CopyWizardStep).filter(
    (one) => one !== CopyWizardStep.INTRODUCTION && !(isRZ2 && NOT_FOR_RZ2.includes(one)),
  )
  return steps[steps.indexOf(step) + direction]
}
