import { Button } from '@/design/foundation/buttons/Button'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { useSoftwareUpdate } from './state/SoftwareUpdateProvider'

const FULL_WIDTH = { root: { display: 'block' } }

/** The buttons that the current step has published, side by side in equal widths. */
export function SoftwareUpdateStepButtons() {
  const { step, buttonsByStep } = useSoftwareUpdate()
  const { xs, md } = spacingPx(useTheme())
  const buttons = step && buttonsByStep[step]
  if (!buttons?.length) return null
  return (
    <Div display="flex" px={md} pb={md} style={{ gap: xs }}>
      {buttons.map(({ toolTip, onClick, ...button }) => (
        <Div key={button.children} flex="1 1 0" minWidth={0}>
          <Button
            {...button}
            block
            testId={`software-update-button-${button.children}`}
            toolTip={toolTip && { ...toolTip, styles: FULL_WIDTH }}
            // The second half of a double click would hit the next step's button, unread.
            onClick={({ detail }) => detail < 2 && onClick()}
          />
        </Div>
      ))}
    </Div>
  )
}
