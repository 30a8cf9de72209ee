import { Div, Span } from '@/design/foundation/styling/primitives'
import { css, keyframes, styled } from '@/design/foundation/styling/styled'

/**
 * Of a panel that opens beside the drawing, perhaps under the pointer: the second half of a double click
 * would press what the user has not seen yet. The keyboard works at once.
 */
export const OPENING_PANEL = css`
  animation: ${keyframes`from, to { pointer-events: none; }`} 500ms;
`

/** Floats over the canvas. */
export const ViewerControlsContainer = styled(Div)`
  position: absolute;
  top: 15px;
  left: 15px;
  z-index: 5;
  display: flex;
  align-items: center;
  background: ${({ theme }) => theme.palette.common.white};
  box-shadow: 0 0 2px 1px rgb(0 0 0 / 8%);
`

export const ViewerControlLabel = styled(Span)`
  display: inline-block;
  padding: 3px 8px;
`
