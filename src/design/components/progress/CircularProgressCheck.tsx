/*
 * Combines SpinnerProgress and AnimatedPaths into one sign with an idle, a running and a done
 * state. The check mark is passed as the ring's child, which also keeps the ring from showing its
 * percentage. It stays mounted while hidden, so setting `isDone` starts its drawing.
 */
import { Div } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { AnimatedPaths } from './AnimatedPaths'
import { SpinnerProgress } from './SpinnerProgress'

export interface CircularProgressCheckProps {
  isInProgress?: boolean
  isDone?: boolean
}

const RADIUS = 80
/**
 * A single path, so both legs are drawn in one stroke of about 82 units.
 */
const CHECK_MARK = ['M14 45L33 64L71 24']
/**
 * Size for the ring's inner disc: 160 - 30 = 130 px, where the disc itself asks for 20 px less
 * than the ring.
 */
const SMALLER_RING = { indicator: { size: 'calc(100% - 30px)' } }

/** A large ring that turns while something runs, and closes around a check mark when it is done. */
export function CircularProgressCheck({
  isInProgress = false,
  isDone = false,
}: CircularProgressCheckProps) {
  const { palette } = useTheme()
  return (
    <Div size={`${2 * RADIUS}px`} flex="none" mx="auto" testId="circularProgressCheck">
      <SpinnerProgress
        radius={RADIUS}
        value={isDone ? 100 : 0}
        intermediateMode={isInProgress}
        styles={isDone ? SMALLER_RING : undefined}
      >
        <AnimatedPaths
          show={isDone}
          items={CHECK_MARK}
          color={palette.success.main}
          width={RADIUS}
          height={RADIUS}
        />
      </SpinnerProgress>
    </Div>
  )
}
