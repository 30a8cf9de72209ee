import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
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
  const { t } = useTranslation()
  const { palette } = useTheme()
  const text = value?.trim() || EMPTY_VALUE
  const chip = (
    <ValueChip title={text} style={{ width }}>
      {text}
    </ValueChip>
  )
  if (!isDefrosting && !hasAlarm) return chip

  const [defrostColor, alarmColor] = [palette.defrost.main, palette.brand.light]
  return (
    <MarkedCell $barColor={hasAlarm ? alarmColor : defrostColor}>
      {chip}
      {isDefrosting && (
        <Mark name={t('t403')} glyph={ICON.DEFROST} size={20} color={defrostColor} />
      )}
      {hasAlarm && <Mark name={t('t7')} glyph={ICON.ALARM_URGENT} size={16} color={alarmColor} />}
    </MarkedCell>
  )
}

function Mark({ name, ...icon }: { name: string; glyph: string; size: number; color: string }) {
  return <Icon {...icon} role="img" styles={{ root: { 'aria-label': name, title: name } }} />
}

const ValueChip = styled('div')`
  box-sizing: border-box;
  height: 25px;
  min-width: 40px;
  padding: 0 ${({ theme }) => theme.spacing.xxs}px;
  border: 1px solid ${({ theme }) => alpha(theme.palette.primary.main, 0.08)};
  border-radius: ${({ theme }) => theme.shape.borderRadius}px;
  background: ${({ theme }) => alpha(theme.palette.primary.main, 0.03)};
  color: ${({ theme }) => theme.palette.text.secondary};
  font-family: ${({ theme }) => theme.typography.fontFamily};
  font-size: ${({ theme }) => theme.typography.fontSizeSmall};
  line-height: 23px;
  text-transform: capitalize;
  overflow: hidden;
  white-space: nowrap;
  text-overflow: ellipsis;
`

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
