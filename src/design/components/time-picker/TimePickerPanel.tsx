/*
 * Draws the body of a time picker: an hour and a minute field and, depending on the props, an
 * AM/PM or a before/after field, with Cancel and Apply below. The value is split into parts that
 * seed the local state, the fields change only that state, and nothing reaches the owner until
 * apply joins the parts into one time value for onApply. Enter in a field runs the same apply as
 * the button, while Cancel calls onCancel and passes nothing.
 */
import { useEffect, useRef, useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { Div, Span } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { TimeField, TimeOptionField } from './TimeField'
import {
  buildTimeValue,
  getClock,
  getHoursRange,
  getMeridiemOptions,
  getRelativeModeOptions,
  MINUTE_TEXT,
  parseTimeValue,
  RelativeFieldPosition,
  type TimePickerLabels,
} from './timeValues'

interface TimePickerPanelProps {
  /** Read once, at the start. */
  value?: string
  useMeridiem?: boolean
  /** None for a time of day. */
  relativeFieldPosition?: RelativeFieldPosition
  labels: TimePickerLabels
  onApply: (value: string) => void
  onCancel: () => void
  testId: string
}

export function TimePickerPanel(props: TimePickerPanelProps) {
  const { value, useMeridiem, relativeFieldPosition, labels, testId } = props
  const theme = useTheme()
  const { xxs, xs, sm, md, lg } = spacingPx(theme)
  const initial = parseTimeValue(value, useMeridiem)
  // With no value the parser returns hour 0 even for the 12-hour clock, whose range starts at 1,
  // so 0 is shown as 12. Together with the initial AM it is built back as 00:00:00.
  const [hours, setHours] = useState(useMeridiem ? initial.hours || 12 : initial.hours)
  const [minutes, setMinutes] = useState(initial.minutes)
  const [meridiem, setMeridiem] = useState(initial.meridiem)
  const [relativeValue, setRelativeValue] = useState(initial.relativeModeValue)
  const { minHoursValue, maxHoursValue } = getHoursRange(useMeridiem)

  // Drawn into a portal, the panel does not follow its box in the tab order.
  const content = useRef<HTMLDivElement>(null)
  // The empty list limits this to the mount, so later renders do not pull the focus out of a
  // field. A tabIndex of -1 lets a script focus the div without making it a tab stop.
  useEffect(() => content.current?.focus({ preventScroll: true }), [])

  // For an offset whose hour is unchanged, the hour is read again from the value on the 24-hour
  // clock. On the 12-hour clock 13:30:00 shows 1 and goes out as 13 again; changed to 2, it is
  // joined with the parsed PM and goes out as 14.
  function apply() {
    // Without a field position this is undefined, so a time of day gets no sign.
    const relativeMode = relativeFieldPosition && relativeValue
    // An offset has no AM/PM field, and its "12" may stand for 0 hours or for 12.
    const clockHours =
      relativeMode && hours === initial.hours
        ? { hours: parseTimeValue(value).hours }
        : { hours, meridiem, useMeridiem }
    // An hour or minute that is undefined goes out as 00, by the defaults of buildTimeValue.
    props.onApply(buildTimeValue({ ...clockHours, minutes, relativeMode }))
  }

  const divider = (text: string) => (
    <Span testId={`timeDivider-${testId}`} mx={md}>
      {text}
    </Span>
  )
  // One element serves both places, since relativeFieldPosition can match only one of them.
  const relativeField = (
    <TimeOptionField
      testId={`relativeMode-${testId}`}
      name="relativeMode"
      options={getRelativeModeOptions(labels)}
      value={relativeValue}
      textTransform="capitalize"
      onChange={(option) => setRelativeValue(option.value)}
      onEnter={apply}
    />
  )

  return (
    <Div
      testId={`timePickerContent-${testId}`}
      elRef={content}
      tabIndex={-1}
      p={md}
      outline="none"
      cursor="default"
    >
      <Div display="flex" alignItems="center" justifyContent="center" my={sm}>
        {relativeFieldPosition === RelativeFieldPosition.LEFT && (
          <>
            {relativeField}
            <Span mx={md}>:</Span>
          </>
        )}
        <TimeField
          testId={`hours-${testId}`}
          label={labels.hours}
          value={hours}
          min={minHoursValue}
          max={maxHoursValue}
          acceptedText={getClock(useMeridiem).hourText}
          onChange={setHours}
          onEnter={apply}
        />
        {divider(':')}
        <TimeField
          testId={`minutes-${testId}`}
          label={labels.minutes}
          value={minutes}
          min={0}
          max={59}
          acceptedText={MINUTE_TEXT}
          onChange={setMinutes}
          onEnter={apply}
        />
        {useMeridiem && !relativeFieldPosition && (
          <>
            {divider('')}
            <TimeOptionField
              testId={`meridiemMode-${testId}`}
              name="timePeriodFormat"
              options={getMeridiemOptions()}
              value={meridiem}
              textTransform="uppercase"
              onChange={(option) => setMeridiem(option.value)}
              onEnter={apply}
            />
          </>
        )}
        {relativeFieldPosition === RelativeFieldPosition.RIGHT && (
          <>
            {divider(':')}
            {relativeField}
          </>
        )}
      </Div>
      <Div testId={`timePickerControls-${testId}`} display="flex" justifyContent="flex-end" mt={xs}>
        <Button
          testId={`cancel-${testId}`}
          variant="tertiary"
          small
          border={`2px solid ${theme.palette.primary.main}`}
          p={`${xxs} ${lg}`}
          lineHeight={1}
          onClick={props.onCancel}
        >
          {labels.cancel}
        </Button>
        <Button
          testId={`apply-${testId}`}
          variant="primary"
          small
          ml={sm}
          p={`${xxs} ${lg}`}
          onClick={apply}
        >
          {labels.apply}
        </Button>
      </Div>
    </Div>
  )
}
