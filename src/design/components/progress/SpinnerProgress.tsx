import { animated, useSpring } from '@react-spring/web'
import type { ComponentProps, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { css, keyframes } from 'styled-components'
import { Div, Svg } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { bodyText } from '../../foundation/theme/bodyText'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { createTransition } from '../../foundation/theme/transitions'

export interface SpinnerProgressProps {
  /** From 0 to 100. */
  value?: number
  /** Where the animation starts. */
  from?: number
  stroke?: number
  radius?: number
  /** Wins over `radius`. */
  size?: keyof typeof RADII
  /** Shows the percentage when there are no children. */
  content?: boolean
  /** An endlessly turning arc instead of a value. */
  intermediateMode?: boolean
  intermediateTimeMs?: number
  disabled?: boolean
  children?: ReactNode
  styles?: PartStyles<'root' | 'indicator'>
  props?: { svg?: ComponentProps<typeof Svg>; circle?: Omit<ComponentProps<'circle'>, 'ref'> }
}

const RADII = { small: 30, medium: 45, large: 65 }

/** A ring that fills to a percentage. */
export function SpinnerProgress({
  value = 100,
  from = 0,
  stroke = 3,
  radius: givenRadius = RADII.medium,
  size,
  content = true,
  intermediateMode = false,
  intermediateTimeMs = 3000,
  disabled = false,
  children,
  styles,
  props,
}: SpinnerProgressProps) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const radius = (size && RADII[size]) || givenRadius
  const circleRadius = radius - 2 * stroke
  const circumference = 2 * Math.PI * circleRadius
  const percent = Math.min(Math.max(value || 0, 0), 100)
  const { shown } = useSpring({
    from: { shown: from },
    to: { shown: percent },
    delay: 250,
    immediate: disabled,
  })

  const arc = intermediateMode
    ? { strokeDasharray: `${0.25 * circumference} ${0.6 * circumference}` }
    : {
        strokeDasharray: `${circumference} ${circumference}`,
        strokeDashoffset: shown.to((part) => circumference * (1 - part / 100)),
      }

  return (
    <Root
      testId="progress-wrapper"
      role="progressbar"
      aria-label={t('t4132')}
      aria-valuenow={intermediateMode ? undefined : percent}
      width={2 * radius}
      {...styles?.root}
    >
      <Ring size={2 * radius} $turnMs={intermediateMode ? intermediateTimeMs : 0} {...props?.svg}>
        <animated.circle
          className="progress-indicator"
          cx={radius}
          cy={radius}
          r={circleRadius}
          fill="none"
          stroke={disabled ? palette.grey[40] : palette.success.main}
          strokeWidth={stroke}
          {...arc}
          {...props?.circle}
        />
      </Ring>
      <Disc
        testId="progress-inner-circle"
        fontSize={`${radius / 2}px`}
        color={palette.text[disabled ? 'disabled' : 'primary']}
        border={`1px solid ${disabled ? palette.action.disabledBackground : palette.success.main}`}
        {...styles?.indicator}
      >
        {children ??
          (content && <animated.span>{shown.to((part) => `${Math.round(part)}%`)}</animated.span>)}
      </Disc>
    </Root>
  )
}

const appear = keyframes`
  from { opacity: 0; }
`

const turn = keyframes`
  to { transform: rotate(270deg); }
`

const Root = styled(Div).attrs(({ theme }) => ({
  position: 'relative',
  display: 'flex',
  flex: 'none',
  alignItems: 'center',
  justifyContent: 'center',
  ...bodyText(theme),
}))`
  animation: ${appear} 750ms;
`

const Ring = styled(Svg)<{ $turnMs: number }>`
  transform: rotate(-90deg);
  ${({ $turnMs }) => $turnMs > 0 && css`animation: ${turn} ${$turnMs}ms linear infinite;`}
`

const Disc = styled(Div).attrs(() => ({
  position: 'absolute',
  size: 'calc(100% - 20px)',
  boxSizing: 'border-box',
  borderRadius: '50%',
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-evenly',
  whiteSpace: 'nowrap',
  transition: createTransition(['width', 'height', 'color']),
}))``
