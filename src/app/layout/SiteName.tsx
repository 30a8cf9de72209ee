import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { styled } from '@/design/foundation/styling/styled'
import { Heading4 } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { useUnit } from '@/runtime/site/UnitProvider'
import { getSiteName } from '@/unit/site/unitRecord'

const LONGEST_IN_BASE_FONT = 11

export function SiteName() {
  const theme = useTheme()
  const { fontSizeSmall, fontSizeBase } = theme.typography
  const { xs, md } = spacingPx(theme)
  const name = getSiteName(useUnit().units)
  const isTight = useIsSmallScreen() && name.length > LONGEST_IN_BASE_FONT
  if (!name) return null

  return (
    <Name
      testId="layout-siteName"
      title={name}
      alignSelf="center"
      ml={[xs, md]}
      color="inherit"
      fontSize={isTight ? fontSizeSmall : fontSizeBase}
    >
      {name}
    </Name>
  )
}

const Name = styled(Heading4)`
  display: -webkit-box;
  -webkit-box-orient: vertical;
  -webkit-line-clamp: 2;
  overflow: hidden;
  overflow-wrap: anywhere;
  line-height: 1.2;
`
