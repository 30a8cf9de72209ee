import { Button, type ButtonProps } from '@/design/foundation/buttons/Button'
import { styled } from '@/design/foundation/styling/styled'

type WizardButton = ButtonProps & { text?: string }

export function WizardButtons({ back, next }: { back: WizardButton; next: WizardButton }) {
  return (
    <Bar data-testid="wizard-buttons">
      <BarButton variant="secondary" {...back} />
      <BarButton variant="primary" {...next} />
    </Bar>
  )
}

function BarButton({ text, children = text, onClick, ...button }: WizardButton) {
  const press: ButtonProps['onClick'] = (event) => {
    // The second half of a double click would skip a step, or press Finish on one that nobody has seen.
    if (event.detail > 1) return
    // A cell takes its text when it is left, and on a phone a tap on a button does not leave it.
    event.currentTarget.focus()
    onClick?.(event)
  }
  return (
    <Button keepsFocus textCenter width={150} minWidth={0} {...button} onClick={press}>
      {children}
    </Button>
  )
}

const Bar = styled('div')`
  display: flex;
  justify-content: flex-end;
  gap: ${({ theme }) => theme.spacing.xs}px;
`
