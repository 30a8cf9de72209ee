/*
 * Shows the owner's dates as text in a box and lets the user change them through one set of
 * choices. The dates live with the owner: a preset or a day goes out through `onChange`, and the
 * box changes when new props come back. The picker itself keeps the chosen preset, which decides
 * between a range and a single day, while `useOpenOnFocus` holds the open flag and moves the
 * focus.
 */
import { useId, useState } from 'react'
import type { PropsBase } from 'react-day-picker'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import type { FieldPartStyles } from '../../foundation/inputs/FieldFrame'
import type { FieldSize } from '../../foundation/inputs/fieldLook'
import { InputAddon } from '../../foundation/inputs/InputAddon'
import { TextInput } from '../../foundation/inputs/TextInput'
import { ClickOutside } from '../../foundation/layout/ClickOutside'
import { useIsExtraSmall } from '../../foundation/layout/useScreenSize'
import { Modal } from '../../foundation/modal/Modal'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { Heading4 } from '../../foundation/text/Headings'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { type DateRange, DateRangePreset, rangeText, withoutInvalidDates } from './dateRanges'
import { RangeChoices } from './RangeChoices'
import { RangePanel } from './RangePanel'
import { useOpenOnFocus } from './useOpenOnFocus'

export interface DateRangePickerProps extends DateRange {
  /**
   * Called at each choice, also for an unfinished range: "From - to" reports no dates, and with
   * two months shown the first day picked comes with the other end undefined.
   */
  onChange: (range: DateRange) => void
  label?: string
  /** The label only names the box for a screen reader, and heads the dialog on a phone. */
  isLabelHidden?: boolean
  name?: string
  /** In the notation of the units ("MM/DD/YY") or of the date library. */
  dateFormat?: string
  /** Picks a single day, reported as both start and end. */
  disableRange?: boolean
  /**
   * Without it the days after today are disabled in the calendar; dates passed in as props are not
   * checked against it.
   */
  allowFutureDates?: boolean
  /**
   * Takes the handlers off the box, so that focus, mouse and keys no longer open it.
   */
  disabled?: boolean
  /**
   * Counts for the panel; the dialog takes no notice of it.
   */
  alignRight?: boolean
  /** Leaves the dates out of the box, whatever the screen's size. */
  noRenderInputValueXsScreen?: boolean
  /**
   * Replaces the default marks on the start and the end, but a `disabled` entry is added to the
   * future days.
   */
  modifiers?: PropsBase['modifiers']
  size?: FieldSize
  styles?: PartStyles<'root' | 'inputRoot' | 'filterContainer'> & {
    [Part in 'input' | 'inputLabel']?: FieldPartStyles
  }
  testId?: string
}

/** A date box with presets and a calendar under it; on a phone they open in a dialog. */
export function DateRangePicker(props: DateRangePickerProps) {
  const { label = 'Time period', name = 'dateRange', dateFormat = 'yyyy-MM-dd' } = props
  const { onChange, disableRange, isLabelHidden, disabled, size, styles, testId } = props
  const theme = useTheme()
  const isSmallScreen = useIsExtraSmall()
  const { isOpen, close, dismiss, boxProps } = useOpenOnFocus()
  // Lives here and not in the choices, so it outlasts the panel, which is unmounted at each
  // closing.
  const [preset, setPreset] = useState(DateRangePreset.Today)
  const choicesId = useId()
  // The "Date" preset works like `disableRange` until another preset is chosen.
  const isOneDay = disableRange || preset === DateRangePreset.CustomDay
  // At most one of panel and dialog is open. Outside clicks, a leaving focus and Escape are
  // handled here under this flag, so these handlers leave the dialog alone.
  const isPanelOpen = isOpen && !isSmallScreen
  // Has to come before the text is written, because date-fns throws when it formats an invalid
  // date.
  const range = withoutInvalidDates(props)
  const text = rangeText(range, dateFormat, isOneDay)
  const partId = (part: string) => testId && `${part}-${testId}`

  const choices = (
    <div id={choicesId}>
      <RangeChoices
        {...{ range, isOneDay, isSmallScreen, testId }}
        preset={disableRange ? undefined : preset}
        allowFutureDates={props.allowFutureDates}
        modifiers={props.modifiers}
        onPresetChosen={(chosen, entry) => {
          onChange(chosen)
          setPreset(entry.preset)
          // On a phone the dialog waits for its button. Elsewhere "Last 7 days" closes the panel,
          // while "From - to" and "Date" leave it open for the calendar.
          if (!entry.keepsOpen && !isSmallScreen) close()
        }}
        onDayPicked={(picked) => {
          onChange(picked)
          // A single day is complete with one click. In a range, a day picked by hand moves the
          // mark to "From - to", as the dates may no longer match the preset chosen before.
          if (isOneDay) close()
          else setPreset(DateRangePreset.FromTo)
        }}
      />
    </div>
  )

  return (
    <ClickOutside
      testId={partId('daterange-picker')}
      position="relative"
      styles={styles}
      onClickOutside={() => isPanelOpen && dismiss()}
      onBlur={({ currentTarget, relatedTarget }) => {
        // Closes the panel when the user tabs away. Without a `relatedTarget` no other element
        // took the focus, for instance because the window lost it, and the panel stays.
        if (isPanelOpen && relatedTarget && !currentTarget.contains(relatedTarget)) dismiss()
      }}
      onKeyDown={(event) => {
        // With the panel closed the key goes on to whatever surrounds the picker.
        if (event.key !== 'Escape' || !isPanelOpen) return
        // A dialog around the picker stays open.
        event.stopPropagation()
        close()
      }}
    >
      <TextInput
        {...{ name, size, disabled }}
        {...(isLabelHidden ? { 'aria-label': label } : { label })}
        {...(!disabled && boxProps)}
        testId={partId('textinput')}
        role="combobox"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        aria-controls={isOpen ? choicesId : undefined}
        value={text && props.noRenderInputValueXsScreen ? ' ' : text}
        // Takes no typing, but `readOnly` would draw it as a bare text.
        onChange={() => {}}
        inputMode="none"
        autoComplete="off"
        cursor={disabled ? 'not-allowed' : 'pointer'}
        style={{ caretColor: 'transparent' }}
        styles={{ root: styles?.inputRoot, input: styles?.input, label: styles?.inputLabel }}
        startInputAddon={
          <InputAddon
            testId={partId('input-addon')}
            position="start"
            size={size}
            isPointerEventsDisabled
          >
            <Icon glyph={ICON.CALENDAR} />
          </InputAddon>
        }
      />
      {isPanelOpen && (
        <RangePanel
          {...{ label, size }}
          box={boxProps.elRef}
          alignRight={props.alignRight}
          styles={styles?.filterContainer}
        >
          {choices}
        </RangePanel>
      )}
      <Modal
        testId={partId('modal')}
        contentLabel={label}
        isOpen={isOpen && isSmallScreen}
        onClose={close}
        shouldCloseOnOverlayClick={false}
        actionButtons={[
          { testId: partId('modal-button'), variant: 'primary', children: 'Close', onClick: close },
        ]}
      >
        <Heading4 testId={partId('modal-label')} mb={spacingPx(theme).md}>
          {label}
        </Heading4>
        {choices}
      </Modal>
    </ClickOutside>
  )
}
