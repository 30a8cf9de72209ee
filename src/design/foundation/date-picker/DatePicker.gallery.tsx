/*
 * Scenes of the date picker for the gallery and its tests: one day within bounds, a range across
 * two months, and the list of months. Each starts at a fixed month, so its first page does not
 * depend on today's date.
 */
import { useState } from 'react'
import type { DateRange } from 'react-day-picker'
import { DatePicker } from './DatePicker'

/**
 * Months count from 0, so 2 is March.
 */
const MARCH = new Date(2024, 2)

/**
 * `before` and `after` leave out the day they name, so 20 February and 25 March can still be
 * picked.
 */
export function OneDayWithinBounds() {
  const [day, setDay] = useState(new Date(2024, 2, 12))
  return (
    <div className="gallery-row">
      <DatePicker
        testId="day"
        selected={day}
        onDayClick={setDay}
        defaultMonth={MARCH}
        startMonth={new Date(2024, 1)}
        disabled={[{ before: new Date(2024, 1, 20) }, { after: new Date(2024, 2, 25) }]}
      />
      <output>{day.toDateString()}</output>
    </div>
  )
}

export function RangeOverTwoMonths() {
  const [range, setRange] = useState<DateRange | undefined>({
    from: new Date(2024, 2, 19),
    to: new Date(2024, 3, 10),
  })
  return (
    <div style={{ overflowX: 'auto', padding: 8 }}>
      <DatePicker
        testId="range"
        mode="range"
        selected={range}
        onSelect={setRange}
        defaultMonth={MARCH}
        numberOfMonths={2}
        showOutsideDays
        fixedWeeks
      />
    </div>
  )
}

export function WithMonthSelector() {
  return (
    <DatePicker
      testId="months"
      useMonthSelector
      defaultMonth={new Date(2024, 0)}
      fixedWeeks
      showOutsideDays
    />
  )
}
