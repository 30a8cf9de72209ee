import { useTheme } from '../../foundation/theme/ThemeProvider'
import { Accordion } from './Accordion'
import { AccordionSection } from './AccordionSection'
import { EXPANDER_COLORS, getExpanderStyles } from './expanderStyles'

export function DarkAndWhiteHeader() {
  const styles = getExpanderStyles(useTheme())
  const header = { root: { bg: EXPANDER_COLORS.specialBg } }
  return (
    <Accordion>
      <AccordionSection name="Points" styles={styles}>
        Six points are chosen.
      </AccordionSection>
      <AccordionSection name="Period" defaultOpen styles={{ ...styles, header }}>
        The last 24 hours.
      </AccordionSection>
    </Accordion>
  )
}
