/*
 * Sample scenes for the progress components, one exported component per scene. Most scenes are
 * fixed sets of props that put edge cases side by side. The icons and the rings keep a little
 * state behind a button, so that their animations can be replayed. The tests also render the icon
 * scene.
 */
import { useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { AnimatedCheckIcon, AnimatedCrossIcon } from './AnimatedIcons'
import { CircularProgressCheck } from './CircularProgressCheck'
import { ProgressBar } from './ProgressBar'
import { SpinnerProgress } from './SpinnerProgress'
import { WorkProgress } from './WorkProgress'

/**
 * The bars fill to 0, 5, 60 and 100 per cent: the second is raised to its minimum, the last is
 * capped.
 */
export function Bars() {
  return (
    <div className="gallery-column">
      <ProgressBar progress={0} />
      <ProgressBar progress={2} minProgress={5} text="Waiting for the unit" />
      <ProgressBar progress={60} text="Uploading" />
      <ProgressBar progress={150} failure text="The upload failed" />
    </div>
  )
}

/**
 * The test finds the button by its text and the check by its test id, so these belong together.
 */
export function AnimatedIcons() {
  const [show, setShow] = useState(false)
  // AnimatedPaths is positioned absolutely by default, which would take the icons out of the row.
  const inLine = { root: { position: 'static' } }
  return (
    <div className="gallery-row">
      <Button small onClick={() => setShow(!show)}>
        {show ? 'Hide' : 'Show'}
      </Button>
      <AnimatedCheckIcon show={show} styles={inLine} testId="check" />
      <AnimatedCrossIcon show={show} styles={inLine} />
    </div>
  )
}

export function Rings() {
  // Advancing gives 60, 80, 100, 0, 20 and 40 again; the modulus of 120 lets 100 be reached before
  // the wrap.
  const [value, setValue] = useState(40)
  return (
    <div className="gallery-row">
      <SpinnerProgress size="small" value={value} />
      <SpinnerProgress value={value} />
      <SpinnerProgress size="large" value={value} />
      <SpinnerProgress radius={90} stroke={4} value={value} />
      <Button variant="secondary" small onClick={() => setValue((value + 20) % 120)}>
        Advance
      </Button>
    </div>
  )
}

/**
 * The last ring has no value and so is full, and its icon takes the place of the percentage.
 */
export function RingsEndlessDisabledAndOwnContent() {
  return (
    <div className="gallery-row">
      <SpinnerProgress intermediateMode content={false} />
      <SpinnerProgress disabled value={60} />
      <SpinnerProgress>
        <Icon glyph={ICON.CHECKMARK} size={32} />
      </SpinnerProgress>
    </div>
  )
}

export function RingWithCheckMark() {
  return (
    <div className="gallery-row">
      <CircularProgressCheck />
      <CircularProgressCheck isInProgress />
      <CircularProgressCheck isDone />
    </div>
  )
}

/**
 * With neither flag set, WorkProgress shows the success icon.
 */
export function Works() {
  return (
    <div className="gallery-row">
      <WorkProgress isWorking text="The unit restarts" />
      <WorkProgress text="The view is stored" />
      <WorkProgress hasFailed text="The export has failed" />
    </div>
  )
}
