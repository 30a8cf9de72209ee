/*
 * Covers the top of its nearest positioned ancestor with half-transparent white and a small
 * spinner. Without such an ancestor it would be placed against the page.
 */
import { Div } from '../styling/primitives'
import { alpha, colors } from '../theme/colors'
import { SpinnerSize } from '../theme/spinnerSize'
import { Spinner } from './Spinner'

export function LoadingOverlay({ height = 100 }: { height?: number | string }) {
  return (
    <Div
      position="absolute"
      top={0}
      left={0}
      width="100%"
      display="flex"
      alignItems="center"
      justifyContent="center"
      zIndex={5}
      bg={alpha(colors.common.white, 0.5)}
      style={{ height }}
    >
      <Spinner size={SpinnerSize.small} />
    </Div>
  )
}
