/*
 * Lays out the fields of a device definition: the general ones on top, and below them a section
 * for each list of the form. The fields are bound to the form by name, so no values pass through
 * the props. Which sections are open is held by the parent, which can thus open one from outside.
 * SECTIONS decides the order, titles and contents of the accordion.
 */
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { Accordion } from '@/design/components/accordion/Accordion'
import { AccordionSection } from '@/design/components/accordion/AccordionSection'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { Heading5 } from '@/design/foundation/text/Headings'
import { DeviceCategory, optionsOf } from '../description/enumerations'
import { SelectField, TextField } from '../fields/BoundFields'
import { FieldLine, SectionHeading } from '../fields/layout'
import { AlarmFields } from './AlarmFields'
import { GroupFields } from './GroupFields'
import { LabelListFields } from './LabelListFields'
import { ParameterFields } from './ParameterFields'

const CATEGORIES = optionsOf(DeviceCategory)

/** Each is named after its list in the form. */
const SECTIONS = [
  { name: 'parameters', title: 't941', tooltip: 't3244', Fields: ParameterFields },
  { name: 'alarms', title: 't152', tooltip: 't3245', Fields: AlarmFields },
  { name: 'dynlists', title: 't3246', tooltip: 't3247', Fields: LabelListFields },
  { name: 'groups', title: 't3248', tooltip: 't3249', Fields: GroupFields },
]

/**
 * The editor starts with all of these open. It also matches them against the start of an error's
 * path, so "alarms[0].bit" leads to the alarms section; a name that differs from its list in the
 * form would break that.
 */
export const ALL_SECTIONS = SECTIONS.map(({ name }) => name)

/**
 * The open sections are controlled: a click on a header only reports the new list, and nothing
 * changes until it comes back as a prop.
 */
interface DefinitionFieldsProps {
  openSections: readonly string[]
  onSectionsChange: (openSections: string[]) => void
}

/**
 * Memoised because the form is large. It skips a render of the parent as long as both props stay
 * the same, so the parent should pass a stable callback, such as a state setter.
 */
export const DefinitionFields = memo(function DefinitionFields(props: DefinitionFieldsProps) {
  const { t } = useTranslation()
  // Gives a field the same text as label and as tooltip.
  const labelled = (key: string) => ({ label: t(key), tooltip: t(key) })
  return (
    <>
      <SectionHeading>{t('t292')}</SectionHeading>
      <FieldLine mb="16px">
        <TextField name="fileName" {...labelled('t76')} />
        <TextField name="basicInfo.description" {...labelled('t132')} />
        <SelectField
          name="basicInfo.deviceCategory"
          label={t('t34')}
          tooltip={t('t3243')}
          tooltipPlacement="bottom"
          options={CATEGORIES}
        />
        <TextField name="basicInfo.model" {...labelled('t355')} />
        <TextField name="basicInfo.version" {...labelled('t311')} />
      </FieldLine>
      <Accordion openNames={props.openSections} onChange={props.onSectionsChange}>
        {SECTIONS.map(({ name, title, tooltip, Fields }) => (
          <AccordionSection
            key={name}
            name={name}
            styles={{ sectionContent: { p: '0 0 16px' } }}
            renderHeader={(isOpen) => (
              <Div display="flex" alignItems="center" p="12px 8px">
                <Icon glyph={ICON.CHEVRON_DOWN} rotate={isOpen ? 180 : 0} />
                <Heading5 mx="8px">{t(title)}</Heading5>
                <Tooltip message={t(tooltip)} styles={{ div: { display: 'flex' } }}>
                  <Icon glyph={ICON.INFO_CIRCLE} size={20} />
                </Tooltip>
              </Div>
            )}
          >
            <Fields />
          </AccordionSection>
        ))}
      </Accordion>
    </>
  )
})
