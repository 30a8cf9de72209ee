import type { ComponentProps } from 'react'
import { Spinner, type SpinnerProps } from '../../foundation/feedback/Spinner'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { alpha } from '../../foundation/theme/colors'
import { SpinnerSize } from '../../foundation/theme/spinnerSize'

/** A layer over the whole positioned parent. `transparent` wins over `noBackground`. */
export const Overlay = styled(Div).attrs<{ noBackground?: boolean; transparent?: boolean }>(
  ({ theme: { palette }, noBackground, transparent }) => ({
    position: 'absolute',
    top: 0,
    left: 0,
    width: '100%',
    height: '100%',
    zIndex: 1,
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'center',
    bg: transparent ? alpha(palette.common.white, 0.5) : !noBackground && palette.common.white,
  }),
)``

export function SpinnerOverlay({
  label,
  size = SpinnerSize.small,
  ...props
}: Pick<SpinnerProps, 'label' | 'size'> & Omit<ComponentProps<typeof Overlay>, 'size'>) {
  return (
    <Overlay {...props}>
      <Spinner size={size} label={label} />
    </Overlay>
  )
}
