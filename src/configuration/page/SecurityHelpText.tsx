/*
 * Renders a fixed table of translation keys as help sections, in the order of the table. Each
 * entry may have a heading, a bold title or both, followed by its points, and the keys are
 * translated while rendering.
 */
import { useTranslation } from 'react-i18next'
import { P } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { Heading5 } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'

/** Each section's title, and the points under it. */
const SECURITY_HELP: { heading?: string; title?: string; points: string[] }[] = [
  { heading: 't3622', points: ['t3623', 't3624'] },
  { heading: 't3586', title: 't3587', points: ['t3588', 't3589', 't3590'] },
  {
    title: 't3591',
    points: ['t3592', 't3593', 't3594', 't3595', 't3596', 't3597', 't3598', 't3599', 't3600'],
  },
  { title: 't3601', points: ['t3602', 't3603', 't3604', 't3605'] },
  { title: 't3606', points: ['t3607', 't3608'] },
  { title: 't3609', points: ['t3610', 't3611'] },
  { title: 't3612', points: ['t3613', 't3614'] },
  { title: 't3615', points: ['t3616', 't3617'] },
  { title: 't3618', points: ['t3619', 't3620', 't3621'] },
]

export function SecurityHelpText() {
  const { t } = useTranslation()
  const theme = useTheme()
  const { xxs, sm, lg } = spacingPx(theme)

  // The key is the heading or else the title, so an entry needs at least one of them, and no two
  // entries may share it. Only the entry at position 0 drops the margin above its heading.
  return SECURITY_HELP.map(({ heading, title, points }, position) => (
    <section key={heading ?? title}>
      {heading && (
        <Heading5 as="h3" testId="helpText-header" mt={position === 0 ? 0 : lg} mb={sm}>
          {t(heading)}
        </Heading5>
      )}
      {title && (
        <P my={sm} fontWeight={theme.typography.fontWeightBold}>
          {t(title)}
        </P>
      )}
      {points.map((point) => (
        <Point key={point} my={xxs}>
          {t(point)}
        </Point>
      ))}
    </section>
  ))
}

/**
 * As a flex row, the dash and the text become separate columns, so wrapped lines align with the
 * text and not with the dash. `pre` keeps the space after the dash, which would otherwise
 * collapse.
 */
const Point = styled(P)`
  display: flex;

  &::before {
    content: '- ';
    white-space: pre;
  }
`
