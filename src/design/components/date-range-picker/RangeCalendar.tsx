/*
 * Shows one or two months and turns a click on a day into a new range for the caller. The range
 * comes in through props and goes out through `onPick`; only the month in view is kept here.
 */
import { differenceInCalendarMonths } from 'date-fns'
import { useState } from 'react'
import type { Matcher, PropsBase } from 'react-day-picker'
import { DatePicker } from '../../foundation/date-picker/DatePicker'
import { addDayToRange, type DateRange } from './dateRanges'

interface RangeCalendarProps {
  range: DateRange
  isOneDay: boolean
  isSmallScreen: boolean
  allowFutureDates?: boolean
  modifiers?: PropsBase['modifiers']
  onPick: (range: DateRange) => void
  testId?: string
}

export function RangeCalendar(props: RangeCalendarProps) {
  const { range, isOneDay, isSmallScreen, allowFutureDates, onPick } = props
  const { startDate, endDate } = range
  // Read once, on mounting; afterwards paging moves it and a new range does not.
  const [firstMonth, setFirstMonth] = useState(() => endDate ?? new Date())
  // Left among the modifiers, the owner's disabled days would replace the future ones.
  const { disabled = [], ...modifiers } = props.modifiers ?? { start: startDate, end: endDate }
  // False matches no day, and `after` leaves today itself open.
  const future: Matcher = !allowFutureDates && { after: new Date() }

  function pick(day: Date) {
    if (isOneDay) return onPick({ startDate: day, endDate: day })
    // Counted from the first month in view: with March there, a day in April is 'second', and a
    // late February day shown before 1 March is 'first'.
    const month = differenceInCalendarMonths(day, firstMonth) > 0 ? 'second' : 'first'
    onPick(addDayToRange(range, day, isSmallScreen ? 'only' : month))
  }

  return (
    <DatePicker
      testId={props.testId}
      mode="range"
      numberOfMonths={isOneDay || isSmallScreen ? 1 : 2}
      month={firstMonth}
      onMonthChange={setFirstMonth}
      selected={{ from: startDate, to: endDate }}
      modifiers={modifiers}
      disabled={[future, disabled].flat()}
      showOutsideDays
      fixedWeeks
      onDayClick={pick}
    />
  )
}
