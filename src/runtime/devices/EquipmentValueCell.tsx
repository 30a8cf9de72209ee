import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon, type IconProps } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { alpha } from '@/design/foundation/theme/colors'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { EMPTY_VALUE } from '@/lib/text'

export interface EquipmentValueCellProps {
  value?: string
  width?: string | number
  isDefrosting?: boolean
  hasAlarm?: boolean
}

/** A value in a table cell, with the marks of a defrost and of an alarm. */
export function EquipmentValueCell(props: EquipmentValueCellProps) {
  const { value, width = '100%', isDefrosting, hasAlarm } = props
  const { palette } = useTheme()
  const text = value?.trim() || EMPTY_VALUE
  // A measurement keeps its spelling: "4 mA" and "4 MA" are not the same current.
  const isMeasurement = /^[-+]?\d/.test(text)
  const chip = (
    <ValueChip title={text} textTransform={!isMeasurement && 'capitalize'} style={{ width }}>
      {text}
    </ValueChip>
  )
  if (!isDefrosting && !hasAlarm) return chip

  const [defrostColor, alarmColor] = [palette.defrost.main, palette.brand.light]
  return (
    <MarkedCell $barColor={hasAlarm ? alarmColor : defrostColor}>
      {chip}
      {isDefrosting && <Mark nameKey="t403" glyph={ICON.DEFROST} size={20} color={defrostColor} />}
      {hasAlarm && <Mark nameKey="t7" glyph={ICON.ALARM_URGENT} size={16} color={alarmColor} />}
    </MarkedCell>
  )
}

/** It translates for itself: the hook costs more than a plain cell, of which a scroll draws dozens. */
function Mark({ nameKey, ...icon }: IconProps & { nameKey: string }) {
  const name = useTranslation().t(nameKey)
  return <Icon {...icon} role="img" styles={{ root: { 'aria-label': name, title: name } }} />
}

const ValueChip = styled(Div).attrs(({ theme: { palette, shape, spacing, typography } }) => ({
  boxSizing: 'border-box',
  height: 25,
  minWidth: 40,
  px: `${spacing.xxs}px`,
  border: `1px solid ${alpha(palette.primary.main, 0.08)}`,
  borderRadius: shape.borderRadius,
  bg: alpha(palette.primary.main, 0.03),
  color: palette.text.secondary,
  fontFamily: typography.fontFamily,
  fontSize: typography.fontSizeSmall,
  lineHeight: '23px',
  overflow: 'hidden',
  whiteSpace: 'nowrap',
  textOverflow: 'ellipsis',
}))``

const MarkedCell = styled('div')<{ $barColor: string }>`
  display: flex;
  align-items: center;
  align-self: stretch;
  gap: 2px;
  width: 100%;
  min-height: 31px;
  box-shadow: inset 0 -3px ${({ $barColor }) => $barColor};

  & > :first-child {
    /* In a narrow cell the text gives way, not the marks. */
    min-width: min(40px, 100% - 40px);
    margin-right: auto;
  }
`
