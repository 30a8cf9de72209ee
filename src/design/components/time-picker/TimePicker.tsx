/*
 * Joins a text box and a dropdown panel into one time input. The value comes from useTimeValue:
 * typing goes to its type function, Apply in the panel to its apply function, and the shown value
 * flows back into both. Mode and flags decide whether the box takes typing, opens the panel on a
 * click, or is locked. The dropdown owns the open state and hands the box a trigger for it.
 */
import { useRef } from 'react'
import { useIsInDialog } from '../../foundation/modal/useIsInDialog'
import { Dropdown, type DropdownProps } from '../dropdown/Dropdown'
import { TimePickerBox, type TimePickerBoxOptions } from './TimePickerBox'
import { TimePickerPanel } from './TimePickerPanel'
import {
  DEFAULT_TIME_PICKER_LABELS,
  formatTimePickerValue,
  getClock,
  getTimeInputError,
  getTimeMask,
  isValidRelativeTime,
  RelativeFieldPosition,
  type TimePickerLabels,
  type TimePickerMode,
} from './timeValues'
import { type TimeValueOptions, useTimeValue } from './useTimeValue'

export interface TimePickerProps extends TimeValueOptions, TimePickerBoxOptions {
  /** "relative" takes a signed offset in place of a time of day. */
  mode?: TimePickerMode
  relativeFieldPosition?: RelativeFieldPosition
  labels?: Partial<TimePickerLabels>
  /** The time can be typed into the box. */
  isInlineEditMode?: boolean
  showDefaultError?: boolean
  onBeforeCancel?: () => void
  openByDefault?: boolean
  dropdownProps?: DropdownProps
}

/** A time, typed into a box or chosen in a panel under it. */
export function TimePicker(props: TimePickerProps) {
  const { useMeridiem, disabled, isReadOnly, dropdownProps, testId = 'timePicker' } = props
  const { isInlineEditMode = true, showDefaultError = true } = props
  const { relativeFieldPosition = RelativeFieldPosition.RIGHT } = props
  // An empty label given by the owner survives the merge; only labels left out take the default.
  const labels = { ...DEFAULT_TIME_PICKER_LABELS, ...props.labels }
  const isRelativeMode = props.mode === 'relative'
  const time = useTimeValue(props, isRelativeMode)
  const box = useRef<HTMLDivElement>(null)
  const isInDialog = useIsInDialog(box)

  const isLocked = isReadOnly || disabled
  const takesTyping = !isReadOnly && isInlineEditMode && !isRelativeMode
  // An unlocked picker has either a box for typing or a box that opens the panel, not both. An
  // offset is never typed, even with isInlineEditMode.
  const isClickable = !isLocked && !takesTyping
  // A complete value is put into display form, as +01:30:00 becomes + 01:30 with the sign on the
  // left. Anything else is shown as it stands, so half-typed text is not rewritten under the
  // user's hands.
  const text = isValidRelativeTime(time.shown)
    ? formatTimePickerValue({
        ...{ isRelativeMode, relativeFieldPosition, labels },
        timePickerValue: time.shown,
        timeFormat: getClock(useMeridiem).displayPattern,
      })
    : time.shown

  // Props after the dropdownProps spread cannot be overridden by the owner, except that the
  // owner's menu styles are merged in last. A locked picker ignores openByDefault.
  return (
    <Dropdown
      // To the dropdown, the box is outside as well.
      onClickOutside={(closeDropdown, { target }) => {
        const isOnText =
          target instanceof Element && box.current?.contains(target) && !target.closest('button')
        // In a box that opens on click, a click on the text keeps the panel and what has been set
        // in it. In a box for typing the same click closes it, to make way for the keyboard.
        if (!isClickable || !isOnText) closeDropdown()
      }}
      {...dropdownProps}
      // In a portal the panel would lie under the dialog.
      {...(isInDialog && { portalContainer: undefined })}
      openByDefault={props.openByDefault && !isLocked}
      testIds={{ contentContainer: `${testId}-content` }}
      styles={{
        ...dropdownProps?.styles,
        menu: { width: 'max-content', zIndex: 2, ...dropdownProps?.styles?.menu },
      }}
      renderButton={(trigger) => (
        <TimePickerBox
          {...props}
          {...{ trigger, box, takesTyping, isClickable, testId }}
          label={labels.main}
          text={text ?? ''}
          mask={getTimeMask(useMeridiem)}
          error={
            showDefaultError ? getTimeInputError(time.current, time.isValid, labels) : undefined
          }
          onType={time.type}
        />
      )}
      renderList={({ closeDropdown }) => (
        <TimePickerPanel
          {...{ useMeridiem, labels }}
          testId={`timePickerPanel-${testId}`}
          value={time.shown || props.defaultValue}
          relativeFieldPosition={isRelativeMode ? relativeFieldPosition : undefined}
          onApply={(value) => {
            // The value is stored and reported here; moving the steppers before that reports
            // nothing.
            time.apply(value)
            closeDropdown()
          }}
          onCancel={() => {
            // The owner hears of it while the panel is still open. Nothing is applied, so the old
            // value stays.
            props.onBeforeCancel?.()
            closeDropdown()
          }}
        />
      )}
    />
  )
}
