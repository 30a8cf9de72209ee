import type { ReactNode } from 'react'
import { mediaExtraSmall } from '../../foundation/styling/mediaQueries'
import { Div, Span } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { alpha } from '../../foundation/theme/colors'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { SkeletonLoader } from '../page-state/Skeleton'

export interface BigValueProps {
  value?: ReactNode
  suffix?: ReactNode
  warning?: boolean
  /** Wins over `medium`. */
  small?: boolean
  medium?: boolean
  loading?: boolean
  testId?: string
  styles?: PartStyles<'root' | 'bigValue' | 'suffix'>
}

/** In em: on a phone, and on wider screens. */
type Sizes = { phone: number; wide: number }

const VALUE_SIZES = {
  small: { phone: 1.5 * 1.3 ** 2, wide: 2 * 1.2 ** 2 },
  medium: { phone: 1.5 * 1.2 ** 6, wide: 2 * 1.3 ** 2 },
  large: { phone: 1.5 * 1.2 ** 6, wide: 2 * 1.2 ** 6 },
}
const MEDIUM_PLACEHOLDER = { phone: 1.5 * 1.2 ** 5, wide: 2 * 1.2 ** 3 }

export function BigValue({
  value,
  suffix,
  warning,
  small,
  medium,
  loading = false,
  testId,
  styles = {},
}: BigValueProps) {
  const theme = useTheme()
  const { palette, typography } = theme
  const color = warning ? palette.error.main : palette.text.primary
  const size = medium ? 'medium' : 'large'

  return (
    <Div
      testId={testId}
      display="flex"
      alignItems="baseline"
      justifyContent="center"
      {...styles.root}
    >
      {loading ? (
        <Placeholder
          testId="bigValueSkeletonLoader"
          $heights={medium ? MEDIUM_PLACEHOLDER : VALUE_SIZES.large}
          {...styles.bigValue}
        />
      ) : (
        <>
          <Value
            // A rule would win over the caller's own font size.
            $sizes={styles.bigValue?.fontSize ? undefined : VALUE_SIZES[small ? 'small' : size]}
            fontWeight={typography.fontWeightBold}
            lineHeight={small ? 1.5 : 1}
            color={color}
            textShadow={`2px 2px ${alpha(color, 0.1)}`}
            {...styles.bigValue}
          >
            {value}
          </Value>
          {suffix && (
            <Span fontSize="1.44em" ml={spacingPx(theme).xxs} {...styles.suffix}>
              {suffix}
            </Span>
          )}
        </>
      )}
    </Div>
  )
}

const Value = styled(Span)<{ $sizes?: Sizes }>`
  ${({ theme, $sizes }) =>
    $sizes && [
      `font-size: ${$sizes.wide}em;`,
      mediaExtraSmall(theme)`font-size: ${$sizes.phone}em;`,
    ]}
`

const Placeholder = styled(SkeletonLoader)<{ $heights: Sizes }>`
  width: 55px;
  height: calc(${({ $heights, theme }) => `${$heights.wide}em - ${theme.spacing.sm}px`});
  margin-top: ${({ theme }) => theme.spacing.sm}px;
  border-radius: 5%;

  ${({ theme, $heights }) => mediaExtraSmall(theme)`
    width: 45px;
    height: calc(${$heights.phone}em - ${theme.spacing.sm}px);
  `}
`
