import { FadeIn } from '../../foundation/feedback/FadeIn'
import { Spinner } from '../../foundation/feedback/Spinner'
import { SpinnerSize } from '../../foundation/theme/spinnerSize'

/** Shows only after `delay` milliseconds, so that a short wait does not flicker. */
export function DelayedSpinner({ delay = 0 }: { delay?: number }) {
  return (
    <FadeIn delay={delay}>
      <Spinner size={SpinnerSize.xSmall} />
    </FadeIn>
  )
}
