import { useEffect, useRef } from 'react'
import { Steps } from '@/design/components/steps/Steps'
import { styled } from '@/design/foundation/styling/styled'
import type { StepListEntry } from './stepLists'

interface WizardStepsProps {
  steps: readonly StepListEntry[]
  activeStepNumber: number
}

export function WizardSteps({ steps, activeStepNumber }: WizardStepsProps) {
  const strip = useRef<HTMLDivElement>(null)
  const position = Math.min(activeStepNumber, steps.length) - 1
  // On a phone the steps are wider than the window.
  useEffect(() => {
    const step = strip.current?.querySelectorAll('[role=listitem]')[position]
    step?.scrollIntoView({ block: 'nearest', inline: 'center' })
  }, [position])

  return (
    <Strip ref={strip}>
      {steps.length > 0 && (
        <Steps activeStep={activeStepNumber} testId="wizard-steps" styles={STRIP}>
          {steps.map((step) => (
            <Steps.Step key={step.stepNumber} {...step} styles={STEP} />
          ))}
        </Steps>
      )}
    </Strip>
  )
}

const STRIP = { root: { overflowX: 'hidden' } } as const
const STEP = { root: { px: '8px' }, title: { whiteSpace: 'nowrap' } } as const

const Strip = styled('div')`
  flex: none;
  margin-bottom: ${({ theme }) => theme.spacing.sm}px;
`
