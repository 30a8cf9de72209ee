import type { KeyboardEvent } from 'react'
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
    <Button
      keepsFocus
      textCenter
      width={150}
      minWidth={0}
      {...button}
      onClick={press}
      onKeyDown={ignoreHeldEnter}
    >
      {children}
    </Button>
  )
}

/** The button keeps the focus from step to step, so a held key would run on through Finish. */
function ignoreHeldEnter(event: KeyboardEvent) {
  if (event.repeat && event.key === 'Enter') event.preventDefault()
}

const Bar = styled('div')`
  display: flex;
  justify-content: flex-end;
  gap: ${({ theme }) => theme.spacing.xs}px;
`
