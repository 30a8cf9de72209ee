/*
 * Shows how many devices have each status, and offers the offline setting, a refresh and a rescan.
 * Counts and setting come from the layout provider and the setting is written back there, which
 * makes the step filter its rows anew. Refresh and rescan are left to the caller's callbacks.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Checkbox } from '@/design/foundation/inputs/Checkbox'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { DiscoveryStatusColor } from '@/unit/layout/enumerations'
import { useRefriglayout } from '../RefrigLayoutProvider'
import { StatusGlyph } from './DeviceStatusIcon'

interface DiscoveryToolbarProps {
  hasRows: boolean
  rescanTitle: string
  onRefresh: () => void
  onRescan: () => void
}

/**
 * The two callbacks are gathered in `on`, so a further prop that is not named here would land
 * there too.
 */
export function DiscoveryToolbar({ hasRows, rescanTitle, ...on }: DiscoveryToolbarProps) {
  const { t } = useTranslation()
  const { scan, isOfflineProgramming, update } = useRefriglayout()
  const all = scan?.discoveryDeviceStatusCnt
  // While offline programming is off, the orange and red counts are withheld and show as 0,
  // whatever the scan holds.
  const doubtful = isOfflineProgramming ? all : undefined
  // With 5 green, 2 orange and 1 red, the bar reads 5, 0, 0 with the setting off and 5, 2, 1 with
  // it on. An undefined count, as before the first scan, becomes 0 through the default in the
  // destructuring below.
  const counts = [
    [DiscoveryStatusColor.GREEN, all?.statusGreenCnt, 't3366'],
    [DiscoveryStatusColor.ORANGE, doubtful?.statusOrangeCnt, 't517'],
    [DiscoveryStatusColor.RED, doubtful?.statusRedCnt, 't3367'],
  ] as const

  // The checkbox and the refresh need rows to work on. The rescan button stays enabled without
  // them, since a rescan is how an empty table can get its first rows.
  return (
    <Group flex="none" justifyContent="space-between" mb="12px">
      <Group testId="discovery-status-counts">
        {counts.map(([status, count = 0, label]) => (
          <Labelled key={status}>
            <StatusGlyph status={status} />
            {count} {t(label)}
          </Labelled>
        ))}
      </Group>
      <Group>
        <Labelled as="label">
          <Checkbox
            testId="discovery-offline-devices"
            checked={isOfflineProgramming}
            disabled={!hasRows}
            onChange={() => update({ isOfflineProgramming: !isOfflineProgramming })}
          />
          {t('t513')}
        </Labelled>
        <Labelled>
          <Button
            variant="tertiary"
            aria-label={t('t3344')}
            iconProps={{ glyph: ICON.REFRESH }}
            toolTip={{ message: t('t3344'), placement: 'bottom' }}
            disabled={!hasRows}
            onClick={on.onRefresh}
          />
          <Button variant="secondary" textCenter minWidth={150} flex="none" onClick={on.onRescan}>
            {rescanTitle}
          </Button>
        </Labelled>
      </Group>
    </Group>
  )
}

/**
 * The first gap value separates wrapped lines, the second the neighbours within a line. Both
 * styled elements may stand below the component because they are read only when it renders.
 */
const Group = styled(Div)`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: ${({ theme }) => `${theme.spacing.xxs}px ${theme.spacing.md}px`};
`

const Labelled = styled(Div)`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xxs}px;
`
