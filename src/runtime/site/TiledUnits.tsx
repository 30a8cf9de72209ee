import type { CSSProperties, ReactNode } from 'react'
import { Card } from '@/design/foundation/layout/Card'
import { Div, Li, Ul } from '@/design/foundation/styling/primitives'
import { Heading5 } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx, type Theme } from '@/design/foundation/theme/theme'
import { getEntryAddress } from './siteEntries'

type Entry = Parameters<typeof getEntryAddress>[0]

export interface TiledUnitsProps<Unit extends Entry> {
  units: readonly Unit[]
  content: (unit: Unit) => ReactNode
  title?: ReactNode
  theme?: Theme
  styles?: { list?: CSSProperties; listItem?: Pick<CSSProperties, 'height'> }
}

export function TiledUnits<Unit extends Entry>({
  units,
  content,
  title,
  theme,
  styles,
}: TiledUnitsProps<Unit>) {
  const pageTheme = useTheme()
  const { palette } = theme ?? pageTheme
  const { xs, sm } = spacingPx(theme ?? pageTheme)
  return (
    <>
      {title && (
        <Div mb={1}>
          <Card
            styles={{ content: { p: 0 } }}
            testIds={{ content: 'systems-tiledUnitsTitle-tile' }}
          >
            <Heading5 testId="tiledUnits-header" ml={xs} py={sm}>
              {title}
            </Heading5>
          </Card>
        </Div>
      )}
      <Ul
        listStyle="none"
        pl={0}
        mt={0}
        bg={palette.common.white}
        maxHeight="100%"
        overflowY="auto"
        style={styles?.list}
      >
        {units.map((unit) => {
          const address = getEntryAddress(unit)
          return (
            <Li key={address} mb={1}>
              <Card
                styles={{ content: { p: xs } }}
                testIds={{ content: `systems-tiledUnits-${address}-tile` }}
              >
                <Div
                  display="flex"
                  alignItems="center"
                  style={{ height: styles?.listItem?.height }}
                >
                  {content(unit)}
                </Div>
              </Card>
            </Li>
          )
        })}
      </Ul>
    </>
  )
}
