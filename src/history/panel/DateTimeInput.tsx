import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { DateRangePicker } from '@/design/components/date-range-picker/DateRangePicker'
import { TimePicker } from '@/design/components/time-picker/TimePicker'
import { buildTimeValue } from '@/design/components/time-picker/timeValues'
import { styled } from '@/design/foundation/styling/styled'
import { UnitTimeFormat } from '@/unit/site/preferences'
import { useHistoryContext } from '../state/HistoryContext'

interface DateTimeInputProps {
  name: string
  /** Neither label is shown: they name the two boxes for a screen reader. */
  label: string
  timeLabel: string
  value: Date
  disabled: boolean
  onChange: (value: Date) => void
  /** With each change of the time's text: what it stands for, or nothing if it is no time. */
  onTimeTyped: (value: Date | undefined) => void
}

const TIME_TEXT = /^([01]?\d|2[0-3]):([0-5]\d)(:[0-5]\d)?$/

export function DateTimeInput(props: DateTimeInputProps) {
  const { name, label, timeLabel, value, disabled, onChange, onTimeTyped } = props
  const { t } = useTranslation()
  const { dateFormat, timeFormat } = useHistoryContext().formats
  // Kept as typed until the box is left, or "9:30" would be completed on the way to "9:30 PM".
  const [typed, setTyped] = useState<string>()
  const [hours, minutes] = [value.getHours(), value.getMinutes()]

  function changeTime(text: string) {
    const [, hourText, minuteText] = TIME_TEXT.exec(text) ?? []
    const date = hourText ? atTime(value, Number(hourText), Number(minuteText)) : undefined
    // With seconds, it is a whole time that the picker has read already.
    setTyped(date && text.split(':').length > 2 ? undefined : text)
    onTimeTyped(date)
    if (date) onChange(date)
  }

  return (
    <Pair>
      <DateRangePicker
        {...{ label, dateFormat, disabled }}
        testId={`dateTimeInput-dateRangePicker-${name}`}
        name={`datetime-date-${name}`}
        size="small"
        disableRange
        isLabelHidden
        startDate={value}
        endDate={value}
        onChange={({ startDate }) => startDate && onChange(atTime(startDate, hours, minutes))}
      />
      <TimePicker
        testId={`datetime-time-${name}`}
        name={`datetime-time-${name}`}
        size="small"
        labels={{
          main: timeLabel,
          hours: t('t4281'),
          minutes: t('t4282'),
          cancel: t('t45'),
          apply: t('t3278'),
        }}
        isLabelHidden
        disabled={disabled}
        useMeridiem={timeFormat === UnitTimeFormat.meridiem}
        value={typed ?? buildTimeValue({ hours, minutes })}
        dropdownProps={{ portalContainer: document.body }}
        onChange={changeTime}
        onBlur={() => TIME_TEXT.test(typed ?? '') && setTyped(undefined)}
      />
    </Pair>
  )
}

function atTime(day: Date, hours: number, minutes: number) {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hours, minutes)
}

const Pair = styled('div')`
  display: grid;
  grid-template-columns: minmax(0, 1fr) 148px;
  gap: ${({ theme }) => theme.spacing.xs}px;
`
