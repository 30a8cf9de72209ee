import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Tooltip, type TooltipPlacement } from '@/design/foundation/feedback/Tooltip'
import { Icon } from '@/design/foundation/icons/Icon'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'

interface StatusIcon {
  /** Also its test id. */
  key: string
  /** A message key. */
  label: string
  glyph: string
  color: string
  isActive: boolean
}

/** The relays and states of a device, lit while they are on. */
export function StatusIconBar({ items, size }: { items: readonly StatusIcon[]; size: number }) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  return (
    <Bar>
      {items.map(({ key, label, glyph, color, isActive }) => (
        <RoundIcon
          key={key}
          testId={key}
          size={size}
          placement="bottom"
          tooltip={t(label)}
          isOn={isActive}
          ringColor={isActive ? color : undefined}
        >
          <Icon
            glyph={glyph}
            size={size - 2 * RING_MARGIN}
            color={isActive ? color : palette.text.disabled}
          />
        </RoundIcon>
      ))}
    </Bar>
  )
}

const RING_MARGIN = 3

interface RoundIconProps {
  tooltip: string
  /** Said after the tooltip to those who do not see the colour. */
  isOn?: boolean
  size: number
  /** With one, the icon stands on white. */
  ringColor?: string
  placement?: TooltipPlacement
  testId?: string
  children: ReactNode
}

export function RoundIcon(props: RoundIconProps) {
  const { tooltip, isOn, size, ringColor, placement, testId, children } = props
  const { t } = useTranslation()
  const label = isOn === undefined ? tooltip : `${tooltip}: ${t(isOn ? 't64' : 't63')}`
  return (
    <Tooltip message={tooltip} placement={placement}>
      <Circle role="img" aria-label={label} testId={testId} $size={size} $ringColor={ringColor}>
        {children}
      </Circle>
    </Tooltip>
  )
}

const Bar = styled('div')`
  display: flex;
  justify-content: space-evenly;
  padding-top: ${({ theme }) => theme.spacing.sm}px;
  margin-top: -${({ theme }) => theme.spacing.xs}px;
  border-top: 1px solid ${({ theme }) => theme.palette.divider};
`

const Circle = styled('div')<{ $size: number; $ringColor?: string }>`
  display: flex;
  align-items: center;
  justify-content: center;
  width: ${({ $size }) => $size}px;
  height: ${({ $size }) => $size}px;
  border: 1px solid ${({ $ringColor }) => $ringColor ?? 'transparent'};
  border-radius: 50%;
  background: ${({ $ringColor, theme }) => ($ringColor ? theme.palette.common.white : 'none')};
  /* The colours tell what is on. */
  forced-color-adjust: none;
`
