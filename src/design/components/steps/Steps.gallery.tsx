/*
 * Shows the step strip in three uses: numbered, without numbers, and with clickable step elements
 * of its own. The strip hands number, state and click handler down to its children, so ButtonStep
 * receives them although the markup passes just a title.
 */
import { useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { Div } from '../../foundation/styling/primitives'
import { Step, type StepProps, Steps } from './Steps'

const TITLES = ['Units', 'File', 'Install']

/**
 * At 0 no step has begun, at 2 the first is done and the second current, and at 3 the last is
 * current and carries no arrow.
 */
export function Titled() {
  return (
    <div className="gallery-column">
      {[0, 2, 3].map((activeStep) => (
        <Steps key={activeStep} id={`steps-${activeStep}`} activeStep={activeStep}>
          {TITLES.map((title) => (
            <Step key={title} title={title} />
          ))}
        </Steps>
      ))}
    </div>
  )
}

export function WithoutNumbers() {
  return (
    <Steps activeStep={1} showNumbers={false}>
      {TITLES.map((title) => (
        <Step key={title} title={title} />
      ))}
    </Steps>
  )
}

export function OwnClickableSteps() {
  const [activeStep, setActiveStep] = useState(1)
  return (
    <Steps id="own-steps" activeStep={activeStep} onChange={setActiveStep}>
      {TITLES.map((title) => (
        <ButtonStep key={title} title={title} />
      ))}
    </Steps>
  )
}

function ButtonStep({ title, stepNumber = 0, isActive, onStepClick }: StepProps) {
  return (
    <Div role="listitem">
      <Button
        variant="tertiary"
        active={isActive}
        aria-pressed={isActive}
        onClick={() => onStepClick?.(stepNumber)}
      >
        {title}
      </Button>
    </Div>
  )
}
