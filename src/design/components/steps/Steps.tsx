/*
 * Draws a row of steps with the current one marked. Steps turns its children into a list, works
 * out number and state from activeStep, and clones these into the elements as props; Step, or an
 * element of the caller that takes StepProps, draws what it receives. No state is held here: a
 * click goes out through onChange, and the owner answers with a new activeStep.
 */
import { Children, cloneElement, isValidElement, type ReactNode } from 'react'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

export interface StepsProps {
  /** The number of the current step; the first is 1. */
  activeStep?: number
  showNumbers?: boolean
  /** Reached through `onStepClick`, which only a caller's own step element uses. */
  onChange?: (stepNumber: number) => void
  id?: string
  styles?: PartStyles
  testId?: string
  children?: ReactNode
}

export interface StepProps {
  /**
   * Counts from 1. When the caller sets it, it replaces the position, and the state flags are
   * worked out from it.
   */
  stepNumber?: number
  index?: number
  title?: ReactNode
  /**
   * Comes from Steps; a Step used alone gets none and shows no number.
   */
  showNumbers?: boolean
  isActive?: boolean
  isCompleted?: boolean
  isLast?: boolean
  onStepClick?: (stepNumber: number) => void
  onRender?: (
    stepNumber: number,
    isActive: boolean,
    isLast: boolean,
    isCompleted: boolean,
  ) => ReactNode
  styles?: PartStyles<'root' | 'number' | 'title'>
  testId?: string
}

export function Steps({
  activeStep = 0,
  showNumbers = true,
  onChange,
  id = 'steps',
  styles,
  testId,
  children,
}: StepsProps) {
  // toArray drops null, undefined and booleans, so a conditional child that is off takes no
  // number. An empty string would survive it and throw below.
  const steps = Children.toArray(children).filter((child) => child !== '')
  const onStepClick = onChange && ((number: number) => number !== activeStep && onChange(number))

  // The isolation keeps the arrow's z-index inside this list, so the arrow cannot rise above other
  // parts of the page.
  return (
    <Div
      id={id}
      testId={testId}
      role="list"
      display="flex"
      overflowX="auto"
      style={{ isolation: 'isolate' }}
      {...styles?.root}
    >
      {steps.map((step, index) => {
        if (!isValidElement<StepProps>(step)) {
          throw new Error('Expecting component children to be of type StepProps')
        }
        const stepNumber = step.props.stepNumber ?? index + 1
        // The order matters: step.props follow the derived values, so a caller's isActive wins,
        // and stepNumber comes last so that an explicit undefined cannot wipe out the counted
        // number. With three steps, activeStep 2 gives completed, active and waiting; activeStep 4
        // completes all three.
        return cloneElement(step, {
          index,
          showNumbers,
          isCompleted: stepNumber < activeStep,
          isActive: stepNumber === activeStep,
          isLast: stepNumber === steps.length,
          ...(onStepClick && { onStepClick }),
          ...step.props,
          stepNumber,
        })
      })}
    </Div>
  )
}

export function Step(props: StepProps) {
  const {
    stepNumber = 1,
    isActive = false,
    isLast = false,
    isCompleted = false,
    title,
    styles,
  } = props
  const theme = useTheme()
  // Stands below useTheme so that the hook runs on both paths. With display contents the wrapper
  // makes no box of its own, and what onRender returns is laid out directly in the row.
  if (props.onRender) {
    return (
      <Div role="listitem" display="contents">
        {props.onRender(stepNumber, isActive, isLast, isCompleted)}
      </Div>
    )
  }

  const { palette, typography } = theme
  const { xxs, xs, lg } = spacingPx(theme)
  const unfinishedColor = isActive ? palette.text.secondary : palette.black[20]
  return (
    <StepBox
      role="listitem"
      aria-current={isActive ? 'step' : undefined}
      testId={props.testId}
      py={xxs}
      px={lg}
      fontSize={typography.fontSizeLarge}
      fontWeight={isActive ? typography.fontWeightBold : typography.fontWeightRegular}
      bg={isCompleted ? palette.text.primary : unfinishedColor}
      color={isActive || isCompleted ? palette.common.white : palette.text.primary}
      $hasArrow={isActive && !isLast}
      {...styles?.root}
    >
      {props.showNumbers && (
        <Div mr={xs} {...styles?.number}>
          {stepNumber}
        </Div>
      )}
      {title && <Div {...styles?.title}>{title}</Div>}
    </StepBox>
  )
}

Steps.Step = Step

/**
 * The arrow is a box without content whose 15px borders make a triangle 30px high, the same as the
 * least height of a step. It starts at the step's right edge and lies over the next step, which
 * the z-index allows; its colour is the background of the active step.
 */
const StepBox = styled(Div).attrs<{ $hasArrow: boolean }>(() => ({
  position: 'relative',
  display: 'flex',
  flex: '1 1 auto',
  alignItems: 'center',
  justifyContent: 'center',
  boxSizing: 'border-box',
  minHeight: 30,
}))`
  &::after {
    content: ${({ $hasArrow }) => ($hasArrow ? "''" : 'none')};
    position: absolute;
    top: calc(50% - 15px);
    left: 100%;
    z-index: 5;
    border-block: 15px solid transparent;
    border-left: ${({ theme }) => `${theme.spacing.xs}px solid ${theme.palette.text.secondary}`};
  }
`
