/*
 * Sample scenes for SpinnerProgress: one shares a value among rings of several sizes, the other
 * shows its special modes.
 */
import { useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { SpinnerProgress } from './SpinnerProgress'

export function Sizes() {
  // Shared by the four rings, which are 60, 90, 130 and 180 px wide. The button leads from 100 to
  // 0, because 120 % 120 is 0.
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

export function EndlessDisabledAndOwnContent() {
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
