import { TextInput } from '../../foundation/inputs/TextInput'
import { Accordion } from './Accordion'
import { AccordionSection } from './AccordionSection'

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
          styles={{ sectionHeader: { p: 3, boxSizing: 'border-box' } }}
          renderHeader={(isOpen) => `${isOpen ? 'Hide' : 'Show'} ${name}`}
        >
          Four compressors
        </AccordionSection>
      ))}
    </Accordion>
  )
}
