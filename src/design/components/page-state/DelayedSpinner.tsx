import { FadeIn } from '../../foundation/feedback/FadeIn'
import { Spinner } from '../../foundation/feedback/Spinner'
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
