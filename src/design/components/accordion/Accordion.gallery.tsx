/*
 * Shows the accordion in four small screens: single opening with kept content, headers drawn by
 * the caller, an owner that follows the open names, and restyled sections. The accordion's tests
 * render two of them and rely on their names, texts and order.
 */
import { useState } from 'react'
import { TextInput } from '../../foundation/inputs/TextInput'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { Accordion } from './Accordion'
import { AccordionSection } from './AccordionSection'
import { EXPANDER_COLORS, getExpanderStyles } from './expanderStyles'

/**
 * Period starts open and closes when another section opens. Export keeps its field mounted, so
 * what was typed outlives closing.
 */
export function SingleSection() {
  return (
    <Accordion enableSingleSectionOpen>
      <AccordionSection name="Period" defaultOpen>
        The last 24 hours
      </AccordionSection>
      <AccordionSection name="Points" renderHeaderFarItem={() => '3 chosen'}>
        Air on, air off, defrost
      </AccordionSection>
      <AccordionSection name="Export" keepSectionContentInDOM>
        <TextInput label="File name" />
      </AccordionSection>
    </Accordion>
  )
}

export function OwnHeaders() {
  return (
    <Accordion>
      {['Pack A', 'Pack B'].map((name) => (
        <AccordionSection
          key={name}
          name={name}
          styles={{ sectionHeader: { p: 3 } }}
          renderHeader={(isOpen) => `${isOpen ? 'Hide' : 'Show'} ${name}`}
        >
          Four compressors
        </AccordionSection>
      ))}
    </Accordion>
  )
}

export function NeverAllClosed() {
  const [openNames, setOpenNames] = useState(['Shapes'])
  // `preExpanded` counts only when the accordion first meets a section, so the state here follows
  // the accordion for the output and does not drive it.
  return (
    <>
      <Accordion preExpanded={openNames} allowZeroExpanded={false} onChange={setOpenNames}>
        <AccordionSection name="Background">A floor plan</AccordionSection>
        <AccordionSection name="Shapes">Lines and boxes</AccordionSection>
      </Accordion>
      <output>Open: {openNames.join(', ')}</output>
    </>
  )
}

export function DarkAndWhiteHeader() {
  const styles = getExpanderStyles(useTheme())
  // The spread below is shallow: this `header` replaces a whole `header` in `styles` and is not
  // merged with it.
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
