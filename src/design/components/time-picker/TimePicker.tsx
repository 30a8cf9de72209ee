import { useRef } from 'react'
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
  parseTimeValue,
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
  const labels = { ...DEFAULT_TIME_PICKER_LABELS, ...props.labels }
  const isRelativeMode = props.mode === 'relative'
  const time = useTimeValue(props, isRelativeMode)
  const chevron = useRef<HTMLButtonElement>(null)
  const box = useRef<HTMLDivElement>(null)

  const isLocked = isReadOnly || disabled
  const takesTyping = !isReadOnly && isInlineEditMode && !isRelativeMode
  const isClickable = !isLocked && !takesTyping
  const text = isValidRelativeTime(time.shown)
    ? formatTimePickerValue({
        ...{ isRelativeMode, relativeFieldPosition, labels },
        timePickerValue: time.shown,
        timeFormat: getClock(useMeridiem).displayPattern,
      })
    : time.shown

  return (
    <Dropdown
      // To the dropdown, the box is outside as well.
      onClickOutside={(closeDropdown, { target }) => {
        const isOn = (part: Element | null) => target instanceof Node && part?.contains(target)
        if (!isClickable || !isOn(box.current) || isOn(chevron.current)) closeDropdown()
      }}
      {...dropdownProps}
      openByDefault={props.openByDefault && !isLocked}
      testIds={{ contentContainer: `${testId}-content` }}
      styles={{
        ...dropdownProps?.styles,
        menuContainer: { width: 'max-content', zIndex: 2, ...dropdownProps?.styles?.menuContainer },
      }}
      renderButton={(trigger) => (
        <TimePickerBox
          {...props}
          {...{ trigger, box, chevron, takesTyping, isClickable, testId }}
          label={labels.main}
          text={text ?? ''}
          mask={getTimeMask(useMeridiem)}
          error={
            showDefaultError ? getTimeInputError(time.current, time.isValid, labels) : undefined
          }
          onType={time.type}
        />
      )}
      renderList={({ closeDropdown }) => {
        function close() {
          closeDropdown()
          chevron.current?.focus()
        }
        return (
          <TimePickerPanel
            {...{ useMeridiem, labels }}
            testId={`timePickerPanel-${testId}`}
            initial={parseTimeValue(time.shown || props.defaultValue, useMeridiem)}
            relativeFieldPosition={isRelativeMode ? relativeFieldPosition : undefined}
            onApply={(value) => {
              time.apply(value)
              close()
            }}
            onCancel={() => {
              props.onBeforeCancel?.()
              close()
            }}
          />
        )
      }}
    />
  )
}
