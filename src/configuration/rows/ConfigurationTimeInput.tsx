/*
 * Edits a time of day in a text field, in 12-hour or 24-hour form, while value and onChange keep
 * to 24-hour time. A change in the field goes through applyTimeEdit, whose text and caret are kept
 * as the entry, and the resulting time goes to the parent. The entry is shown only while it still
 * stands for the value that comes back; otherwise the value is formatted afresh.
 */
import { type ChangeEvent, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { Button } from '@/design/foundation/buttons/Button'
import {
  formatHour,
  type HourFormat,
  Meridiem,
  meridiemOf,
  to24HourTime,
} from '@/unit/menus/itemTimes'
import { applyTimeEdit } from '@/unit/menus/timeEntry'
import { RowInput, type RowInputProps } from './RowInput'

interface TimeInputProps extends Omit<RowInputProps, 'value' | 'onChange'> {
  /** "hh:mm" in 24-hour form, whatever the field shows. */
  value: string
  format: HourFormat
  onChange: (time24: string) => void
}

const MERIDIEM_KEYS: Record<string, Meridiem> = { a: Meridiem.AM, p: Meridiem.PM }

/** A time of day, typed over digit by digit. */
export function ConfigurationTimeInput({
  value,
  format,
  onChange,
  elRef,
  ...props
}: TimeInputProps) {
  const input = useRef<HTMLInputElement>(null)
  useImperativeHandle(elRef, () => input.current as HTMLInputElement, [])
  const meridiem = meridiemOf(value)
  // A 12-hour text does not tell its half, so that comes from the current value: with "15:00"
  // stored, "04:00" means "16:00".
  const toValue = (text: string) => (format === '12' ? to24HourTime(text, meridiem) : text)

  // On the way to "09:30" the text is "00:30", which must not turn into "12:30".
  const [entry, setEntry] = useState({ text: formatHour(value, format), caret: 0 })
  const text = toValue(entry.text) === value ? entry.text : formatHour(value, format)
  // React may move the caret to the end when the text it sets differs from what was typed. This
  // puts it back before the screen is painted.
  useLayoutEffect(() => input.current?.setSelectionRange(entry.caret, entry.caret), [entry])

  function handleChange({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) {
    const typed = (nativeEvent as InputEvent).data ?? undefined
    const half = format === '12' && MERIDIEM_KEYS[typed?.toLowerCase() ?? '']
    const edited = { text: target.value, caret: target.selectionStart ?? 0 }
    const next = applyTimeEdit(format, text, edited, typed)
    setEntry(next)
    // A typed "a" or "p" changes only the half, so it works on the text from before the edit: "p"
    // on "09:30" gives "21:30".
    onChange(half ? to24HourTime(text, half) : toValue(next.text))
  }

  const otherHalf = meridiem === Meridiem.AM ? Meridiem.PM : Meridiem.AM
  return (
    <RowInput
      {...props}
      elRef={input}
      value={text}
      placeholder="12:00"
      inputMode="numeric"
      onChange={handleChange}
      suffix={
        format === '12' && (
          <Button
            variant="tertiary"
            small
            p="4px"
            pointerEvents="auto"
            disabled={props.disabled || props.readOnly}
            // The keyboard chooses with "a" and "p".
            tabIndex={-1}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => onChange(to24HourTime(text, otherHalf))}
          >
            {meridiem}
          </Button>
        )
      }
    />
  )
}
