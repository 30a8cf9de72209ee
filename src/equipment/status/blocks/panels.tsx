import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { styled } from '@/design/foundation/styling/styled'
import { EquipmentAlarmBaseTile } from '../../panels/EquipmentAlarmBaseTile'
import { TileSection } from '../../panels/TileSection'

/** What stands below the summary band, one under the other. */
export const StatusPanels = styled('div')`
  display: grid;
  grid-template-columns: minmax(0, 1fr);
  gap: ${({ theme }) => theme.spacing.md}px;
  padding: ${({ theme }) => theme.spacing.md}px;

  > :empty {
    display: none;
  }
`

/** Panels of equal width that share a line where there is room. */
export const SideBySide = styled('div')`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(440px, 100%), 1fr));
  align-items: start;
  gap: ${({ theme }) => theme.spacing.md}px;
`

interface SchematicPanelProps {
  /** The device's. */
  name: string | undefined
  isLoading: boolean
  children: ReactNode
}

/** A schematic that can be folded away. */
export function SchematicSection({ name, isLoading, children }: SchematicPanelProps) {
  const { t } = useTranslation()
  return (
    <TileSection
      name="schematic"
      title={name || t('t87')}
      headerTestId="equipmentItem-accordion-tile"
    >
      {children}
      {isLoading && <SpinnerOverlay />}
    </TileSection>
  )
}

export function SchematicTile({ name, isLoading, children }: SchematicPanelProps) {
  const { t } = useTranslation()
  return (
    <EquipmentAlarmBaseTile
      title={name || t('t87')}
      isLoading={isLoading}
      styles={{ content: { p: 0 } }}
    >
      {children}
    </EquipmentAlarmBaseTile>
  )
}
