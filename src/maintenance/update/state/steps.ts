import { UpdateType } from '@/unit/updates/updateTypes'

/** Where the package comes from. The two "hm60" flows are those of `ED3`. */
export type SoftwareUpdateFlow = 'upload' | 'download' | 'hm60-upload' | 'hm60-edf-download'

/** There is no step while the method is being chosen. */
export type SoftwareUpdateStepId =
  `${SoftwareUpdateFlow}-${'1' | 'select-1' | '2'}` | 'hm60-db-import-2'

type Step = SoftwareUpdateStepId | undefined

export function getStepNumbers(step: Step, type: UpdateType) {
  const totalStepsNumber = choosesEdfFiles(type) ? 4 : 3
  return { stepNumber: numberOf(step, totalStepsNumber), totalStepsNumber }
}

/** None before a flow is chosen, and none after the install. */
export function getNextStep(step: Step, type: UpdateType, flow?: SoftwareUpdateFlow) {
  const { stepNumber } = getStepNumbers(step, type)
  const endings = choosesEdfFiles(type) ? (['1', 'select-1', '2'] as const) : (['1', '2'] as const)
  const ending = endings[stepNumber - 1]
  const nextStep: Step = flow && ending && `${flow}-${ending}`
  return { nextStep }
}

export function choosesEdfFiles(type: UpdateType) {
  return type === UpdateType.EPK || type === UpdateType.ED3
}

function numberOf(step: Step, total: number) {
  if (!step) return 1
  if (step.endsWith('-select-1')) return 3
  return step.endsWith('-1') ? 2 : total
}
