import type { ReactNode } from 'react'
import { Card } from '@/design/foundation/layout/Card'
import { Div, Li, Ul } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { getEntryAddress, getEntryLabel, type SiteEntry } from '@/runtime/site/siteEntries'

interface UnitInfoListProps {
  units: readonly SiteEntry[]
  content: (entry: SiteEntry) => ReactNode
}

/** A card for each unit: its label, and `content` below. */
export function UnitInfoList({ units, content }: UnitInfoListProps) {
  const theme = useTheme()
  const { xs, sm, md } = spacingPx(theme)
  return (
    <Ul listStyle="none" m={0} p={0}>
      {units.map((entry) => (
        <Li key={getEntryAddress(entry)} mb={xs}>
          <Card styles={{ content: { p: `${sm} ${md}`, wordWrap: 'break-word' } }}>
            <Div mb={xs} fontWeight={theme.typography.fontWeightBold}>
              {getEntryLabel(entry)}
            </Div>
            {content(entry)}
          </Card>
        </Li>
      ))}
    </Ul>
  )
}
