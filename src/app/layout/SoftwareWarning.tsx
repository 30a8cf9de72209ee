import { useTranslation } from 'react-i18next'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { getLowerVersion, getVersionMajor } from '@/lib/versions'
import { softwareRequirements } from '@/unit/site/generations'
import type { UnitRecord } from '@/unit/site/unitRecord'

const MESSAGE_BY_GENERATION: Partial<Record<string, string>> = {
  G03: 't2201',
  G08: 't2201',
  G09: 't2200',
  G10: 't2200',
}

/** Names the oldest software among `units`, which all run less than the recommended version. */
export function SoftwareWarning({ units }: { units: readonly UnitRecord[] }) {
  const { t } = useTranslation()
  const { typography } = useTheme()
  const currentVersion = units.reduce((low, { software }) => getLowerVersion(low, software), '')
  const generation = getVersionMajor(currentVersion) ?? ''
  const message = MESSAGE_BY_GENERATION[generation]
  if (!message) return null

  const recommendedVersion = softwareRequirements[generation]?.recommended ?? 'n/a'
  return (
    <Banner>
      <Alert
        type="warning"
        testId="warning-Alert"
        message={t(message, { currentVersion, recommendedVersion })}
        props={{ icon: { size: 24 } }}
        styles={{ root: { ...FLUSH, fontSize: typography.fontSizeSmall } }}
      />
    </Banner>
  )
}

const FLUSH = { mb: 0, minHeight: 0, border: 'none', borderRadius: 0, justifyContent: 'flex-end' }

// The alert's text would take all the room, and so leave nothing to align.
const Banner = styled(Div)`
  [role='alert'] > div {
    flex-grow: 0;
  }
`
