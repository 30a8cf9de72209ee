import type { ReactNode } from 'react'
import { Accordion } from '@/design/components/accordion/Accordion'
import { AccordionSection } from '@/design/components/accordion/AccordionSection'
import { ICON } from '@/design/foundation/icons/glyphs'
import type { DivProps } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { EquipmentAlarmBaseTile } from './EquipmentAlarmBaseTile'

interface TileSectionProps {
  name: string
  title: ReactNode
  /** Default: open. */
  defaultOpen?: boolean
  /** Laid over the content's box, which has no padding. */
  contentStyles?: DivProps
  headerTestId?: string
  children: ReactNode
}

/** A tile that folds away under its header. */
export function TileSection(props: TileSectionProps) {
  const { name, title, defaultOpen = true, contentStyles, headerTestId, children } = props
  const { palette, shape } = useTheme()
  const card = { bg: palette.common.white, borderRadius: shape.borderRadius, boxShadow: 2 }
  return (
    <Accordion styles={{ root: card }}>
      <AccordionSection
        name={name}
        defaultOpen={defaultOpen}
        renderHeader={(isOpen) => (
          <EquipmentAlarmBaseTile
            {...{ title, isOpen }}
            icon={ICON.CHEVRON_DOWN}
            testId={headerTestId}
            // The section's own background shows the hover and the focus.
            styles={{ root: { bg: 'transparent', boxShadow: 'none' } }}
          />
        )}
        styles={{
          sectionHeader: { bg: 'transparent' },
          sectionContent: { position: 'relative', p: 0, ...contentStyles },
        }}
      >
        {children}
      </AccordionSection>
    </Accordion>
  )
}
