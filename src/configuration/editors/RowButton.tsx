/*
 * Gives the shared button the height and look of a row's control, with long text cut off.
 */
import { Button, type ButtonProps } from '@/design/foundation/buttons/Button'
import { CONTROL_HEIGHT } from '../rows/rowLayout'

/** The button with which a row opens a dialog. */
export function RowButton({ children, ...props }: ButtonProps) {
  // The caller's props are spread last and so override the defaults; a text child doubles as the
  // tooltip.
  return (
    <Button
      variant="secondary"
      small
      block
      height={CONTROL_HEIGHT}
      title={typeof children === 'string' ? children : undefined}
      styles={{ text: CUT_OFF }}
      {...props}
    >
      {children}
    </Button>
  )
}

const CUT_OFF = { display: 'block', overflow: 'hidden', textOverflow: 'ellipsis' } as const
