import { useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { AnimatedCheckIcon, AnimatedCrossIcon } from './AnimatedIcons'
import { ProgressBar } from './ProgressBar'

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

export function AnimatedIcons() {
  const [show, setShow] = useState(false)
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
