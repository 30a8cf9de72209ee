/*
 * Shows the date picker as a range, as a single day and in several variants. The picker takes its
 * dates as props and reports a choice through `onChange`, so each sample sits in a small wrapper
 * that holds the range.
 */
import { useState } from 'react'
import { DateRangePicker, type DateRangePickerProps } from './DateRangePicker'
import type { DateRange } from './dateRanges'

/**
 * Months count from 0, so 2 is March.
 */
const [MARCH_1, MARCH_7] = [new Date(2024, 2, 1), new Date(2024, 2, 7)]

export function RangeWithPresets() {
  return <Held testId="range" startDate={MARCH_1} endDate={MARCH_7} />
}

export function SingleDay() {
  return (
    <Held
      testId="day"
      label="Date"
      disableRange
      dateFormat="MM/DD/YY"
      startDate={MARCH_7}
      endDate={MARCH_7}
    />
  )
}

export function Variants() {
  const day = { startDate: MARCH_7, endDate: MARCH_7 }
  return (
    <div className="gallery-row" style={{ minHeight: 380, alignItems: 'flex-start' }}>
      <Held name="future" label="Small, future allowed" size="small" allowFutureDates />
      <Held
        name="locked"
        label="No day can be picked"
        disableRange
        modifiers={{ disabled: true }}
        {...day}
      />
      <Held name="blank" label="Dates hidden" noRenderInputValueXsScreen {...day} />
      <Held name="right" label="Aligned right" alignRight {...day} />
    </div>
  )
}

/**
 * The given dates only seed the state, and later changes to them are ignored. `range` follows
 * `props`, so the held dates win.
 */
function Held({ startDate, endDate, ...props }: Omit<DateRangePickerProps, 'onChange'>) {
  const [range, setRange] = useState<DateRange>({ startDate, endDate })
  return (
    <DateRangePicker
      name={props.testId}
      styles={{ root: { width: 240 } }}
      {...props}
      {...range}
      onChange={setRange}
    />
  )
}
