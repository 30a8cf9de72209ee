import type { ReactNode } from 'react'
import { css, keyframes } from 'styled-components'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles } from '../styling/styleProps'
import { bodyText } from '../theme/bodyText'
import { alpha } from '../theme/colors'
import { SpinnerSize, spinnerSizeToPx } from '../theme/spinnerSize'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'

export interface SpinnerProps {
  size?: SpinnerSize
  label?: ReactNode
  color?: string
  /** A white ring, for dark backgrounds. */
  isTransparent?: boolean
  isInline?: boolean
  stopAnimation?: boolean
  styles?: PartStyles<'root' | 'circle' | 'label'>
}

export function Spinner({
  size = SpinnerSize.medium,
  label,
  color,
  isTransparent = false,
  isInline = false,
  stopAnimation = false,
  styles,
}: SpinnerProps) {
  const theme = useTheme()
  const { palette, typography } = theme
  const ringColor = color ?? (isTransparent ? palette.common.white : palette.success.main)
  const hasSmallLabel = size === SpinnerSize.xSmall || size === SpinnerSize.small
  return (
    <Div testId="spinner-wrapper" role={label ? 'status' : undefined} {...styles?.root}>
      <Ring
        $isTurning={!stopAnimation}
        boxSizing="border-box"
        width={spinnerSizeToPx(size)}
        height={spinnerSizeToPx(size)}
        m={isInline ? undefined : 'auto'}
        borderRadius="50%"
        border={`1.5px solid ${alpha(ringColor, 0.25)}`}
        borderTopColor={!stopAnimation && ringColor}
        {...styles?.circle}
      />
      {label && (
        <Div
          {...bodyText(theme)}
          fontSize={hasSmallLabel ? typography.fontSizeSmall : typography.fontSizeBase}
          mt={spacingPx(theme).sm}
          textAlign="center"
          color={color ?? palette.success.main}
          {...styles?.label}
        >
          {label}
        </Div>
      )}
    </Div>
  )
}

const turning = css`
  animation: ${keyframes`to { transform: rotate(360deg); }`} 1.2s infinite
    cubic-bezier(0.53, 0.21, 0.29, 0.67);
`

const Ring = styled(Div)<{ $isTurning: boolean }>`
  ${({ $isTurning }) => $isTurning && turning}
`
