/*
 * Shows a line of text after a warning sign in the theme's warning color. Neither grows or shrinks
 * in a flex column, so whatever stands below gets the remaining height.
 */
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'

export function WarningLine({ text }: { text: string }) {
  const theme = useTheme()
  const { xs } = spacingPx(theme)
  return (
    <Div display="flex" alignItems="center" flex="none" mb={xs}>
      <Div display="flex" flex="none" mr={xs} color={theme.palette.warning.main}>
        <Icon glyph={ICON.WARNING} />
      </Div>
      {text}
    </Div>
  )
}
