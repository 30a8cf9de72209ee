import { useTranslation } from 'react-i18next'
import { DateRangePicker } from '@/design/components/date-range-picker/DateRangePicker'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { addUtcDays, fromUtcDate, toUtcDate } from '@/lib/dates'
import { useUnitPreferences } from '@/runtime/site/UnitProvider'

interface HaccpDatePickerProps {
  /** A midnight in UTC. */
  day: Date
  onChange: (day: Date) => void
  disabled: boolean
}

/** Steps through UTC days up to the present one. The calendar knows only local days of the same date. */
export function HaccpDatePicker({ day, onChange, disabled }: HaccpDatePickerProps) {
  const { t } = useTranslation()
  const { dateFormat } = useUnitPreferences()
  const now = new Date()

  function drawStep(days: 1 | -1, label: string) {
    const target = addUtcDays(day, days)
    return (
      <Button
        variant="tertiary"
        aria-label={t(label)}
        iconProps={{ glyph: ICON.CHEVRON_DOWN, size: 16, rotate: -90 * days }}
        size={42}
        p={0}
        keepsFocus
        disabled={disabled || target > now}
        onClick={() => onChange(target)}
      />
    )
  }

  return (
    <Div display="flex" alignItems="center">
      {drawStep(-1, 't4420')}
      <DateRangePicker
        {...{ dateFormat, disabled }}
        testId="haccp"
        label={t('t647')}
        size="small"
        disableRange
        alignRight
        startDate={fromUtcDate(day)}
        endDate={fromUtcDate(day)}
        allowFutureDates
        modifiers={{ disabled: { after: fromUtcDate(now) } }}
        styles={{ root: { width: 150 }, inputRoot: { mb: 0 } }}
        onChange={({ startDate }) => startDate && onChange(toUtcDate(startDate))}
      />
      {drawStep(1, 't4421')}
    </Div>
  )
}
