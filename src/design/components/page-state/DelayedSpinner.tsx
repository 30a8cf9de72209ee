import { createPortal } from 'react-dom'
import { FadeIn } from '../../foundation/feedback/FadeIn'
import { Spinner } from '../../foundation/feedback/Spinner'
import { styled } from '../../foundation/styling/styled'
import { SpinnerSize } from '../../foundation/theme/spinnerSize'
import { Overlay } from './Overlay'

/** Shows only after `delay` milliseconds, so that a short wait does not flicker. */
export function DelayedSpinner({ delay = 0 }: { delay?: number }) {
  return (
    <FadeIn delay={delay}>
      <Spinner size={SpinnerSize.xSmall} />
    </FadeIn>
  )
}

/** In the middle of a positioned parent whose code is on its way, which takes seconds on a slow line. */
export function CodeOnItsWay() {
  return (
    <Overlay noBackground>
      <DelayedSpinner delay={500} />
    </Overlay>
  )
}

/** In the middle of the window. It takes no click, so the page can be used while the line is down. */
export function DialogOnItsWay() {
  return createPortal(
    <Window>
      <FadeIn delay={500}>
        <Plate>
          <Spinner size={SpinnerSize.xSmall} />
        </Plate>
      </FadeIn>
    </Window>,
    document.body,
  )
}

const Window = styled('div')`
  position: fixed;
  inset: 0;
  z-index: ${({ theme }) => theme.zIndex.modal};
  display: grid;
  place-items: center;
  pointer-events: none;
`

const Plate = styled('div')`
  padding: ${({ theme }) => theme.spacing.md}px;
  border-radius: ${({ theme }) => theme.shape.borderRadius}px;
  background: ${({ theme }) => theme.palette.common.white};
  box-shadow: 0 4px 16px rgba(0, 0, 0, 0.4);
`
