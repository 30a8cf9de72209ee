/*
 * Five headings that take their defaults from the theme through one helper, each with the
 * typography variant of its own level.
 */
import { H2, H3, H4, H5, H6 } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { Theme } from '../theme/theme'

export const Heading2 = styled(H2).attrs(({ theme }) => headingDefaults(theme, 'h2'))``
export const Heading3 = styled(H3).attrs(({ theme }) => headingDefaults(theme, 'h3'))``
export const Heading4 = styled(H4).attrs(({ theme }) => headingDefaults(theme, 'h4'))``
export const Heading5 = styled(H5).attrs(({ theme }) => headingDefaults(theme, 'h5'))``
export const TitleHeading = styled(H6).attrs(({ theme }) => headingDefaults(theme, 'h6'))``

function headingDefaults({ palette, typography }: Theme, variant: `h${2 | 3 | 4 | 5 | 6}`) {
  // The variant is spread last, so a display, colour or margin set in the typography wins over the
  // values before it.
  return { display: 'block', color: palette.text.primary, mt: 0, mb: 0, ...typography[variant] }
}
