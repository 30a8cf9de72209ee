/*
 * Offers two ways to choose dates and keeps them in step: a preset with dates also moves the
 * calendar to the month of its end, and a clicked day is worked into the range given. Each way has
 * its own callback, so the owner can treat them differently. The month in view is the only state
 * here.
 */
import { differenceInCalendarMonths } from 'date-fns'
import { useState } from 'react'
import type { Matcher, PropsBase } from 'react-day-picker'
import { DatePicker } from '../../foundation/date-picker/DatePicker'
import { Div } from '../../foundation/styling/primitives'
import {
  addDayToRange,
  type DateRange,
  type DateRangePreset,
  type PresetEntry,
  presetRange,
} from './dateRanges'
import { PresetList } from './PresetList'

interface RangeChoicesProps {
  range: DateRange
  /** The chosen one; without it no presets are offered. */
  preset?: DateRangePreset
  isOneDay: boolean
  isSmallScreen: boolean
  allowFutureDates?: boolean
  modifiers?: PropsBase['modifiers']
  onPresetChosen: (range: DateRange, entry: PresetEntry) => void
  onDayPicked: (range: DateRange) => void
  testId?: string
}

/** The presets and, beside them, the calendar. */
export function RangeChoices(props: RangeChoicesProps) {
  const { range, preset, isOneDay, isSmallScreen, allowFutureDates, onDayPicked, testId } = props
  const { startDate, endDate } = range
  // Starts at the end of the range, or at today without one. The panel mounts this anew at each
  // opening, so months paged to are forgotten there.
  const [firstMonth, setFirstMonth] = useState(() => endDate ?? new Date())
  // Left among the modifiers, the owner's disabled days would replace the future ones.
  const { disabled = [], ...modifiers } = props.modifiers ?? { start: startDate, end: endDate }
  const future: Matcher = !allowFutureDates && { after: new Date() }
  // Compared with undefined, because `Today` is 0 and would count as false.
  const hasPresets = preset !== undefined

  function choosePreset(entry: PresetEntry) {
    const chosen = presetRange(entry, new Date())
    // "From - to" has no end date and so leaves the calendar where it was; the other presets end
    // today and bring the current month into view.
    setFirstMonth(chosen.endDate ?? firstMonth)
    props.onPresetChosen(chosen, entry)
  }

  function pickDay(day: Date) {
    if (isOneDay) return onDayPicked({ startDate: day, endDate: day })
    const month = differenceInCalendarMonths(day, firstMonth) > 0 ? 'second' : 'first'
    // With two months, a lone 10 April beside March becomes the end. A single month gives no such
    // hint, so 'only' makes a lone day both start and end.
    onDayPicked(addDayToRange(range, day, isSmallScreen ? 'only' : month))
  }

  return (
    <Div
      display="flex"
      alignItems="center"
      justifyContent={hasPresets ? 'space-between' : 'center'}
    >
      {hasPresets && (
        <PresetList {...{ isSmallScreen, testId }} chosen={preset} onChoose={choosePreset} />
      )}
      <DatePicker
        testId={testId}
        mode="range"
        numberOfMonths={isOneDay || isSmallScreen ? 1 : 2}
        month={firstMonth}
        onMonthChange={setFirstMonth}
        selected={{ from: startDate, to: endDate }}
        modifiers={modifiers}
        disabled={[future, disabled].flat()}
        showOutsideDays
        fixedWeeks
        onDayClick={pickDay}
      />
    </Div>
  )
}
