import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Accordion } from '@/design/components/accordion/Accordion'
import { AccordionSection } from '@/design/components/accordion/AccordionSection'
import { useSeededState } from '@/design/foundation/hooks/useSeededState'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { styled } from '@/design/foundation/styling/styled'
import { DEVICE_TYPE_GLYPHS } from '@/runtime/devices/DeviceKindIcon'
import { type DeviceTypeName, getDeviceTypeLabelKey } from '@/unit/devices/deviceTypes'

interface KindAccordionProps {
  kinds: readonly DeviceTypeName[]
  chosen: DeviceTypeName
  onChoose: (kind: DeviceTypeName) => void
  /** The content of the chosen kind's section. */
  children: ReactNode
}

/** A heading for each kind. The open section takes the height that the headings leave. */
export function KindAccordion({ kinds, chosen, onChoose, children }: KindAccordionProps) {
  const { t } = useTranslation()
  const [open, setOpen] = useSeededState<DeviceTypeName | undefined>(chosen)

  function toggle([name]: string[]) {
    const kind = kinds.find((kind) => kind === name)
    if (kind && kind !== chosen) onChoose(kind)
    else setOpen(kind)
  }

  return (
    <Accordion
      enableSingleSectionOpen
      openNames={open ? [open] : []}
      onChange={toggle}
      styles={{ root: { ...COLUMN, height: '100%' } }}
    >
      {kinds.map((kind) => {
        const label = t(getDeviceTypeLabelKey(kind))
        return (
          <AccordionSection
            key={kind}
            name={kind}
            renderHeader={(isOpen) => (
              <Heading $isOpen={isOpen}>
                <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
                <Icon glyph={DEVICE_TYPE_GLYPHS[kind]} />
                <span title={label} style={singleLineStyles}>
                  {label}
                </span>
              </Heading>
            )}
            styles={{
              root: { ...COLUMN, flex: kind === open ? '1 0 250px' : 'none', borderTop: 'none' },
              sectionContent: { ...COLUMN, flex: '1 1 0', p: 0 },
            }}
          >
            {children}
          </AccordionSection>
        )
      })}
    </Accordion>
  )
}

const COLUMN = { display: 'flex', flexDirection: 'column', minHeight: 0 } as const

const Heading = styled('div')<{ $isOpen: boolean }>`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  height: 50px;
  padding: 0 ${({ theme }) => theme.spacing.sm}px;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  font-weight: ${({ theme, $isOpen }) => $isOpen && theme.typography.fontWeightBold};

  > :not(:last-child) {
    flex: none;
  }
`
