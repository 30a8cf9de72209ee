/*
 * Draws the closed picker: a text input with a clock in front, a chevron behind and a format hint
 * over it while it is being filled in. It comes in two forms. When typing is allowed the input
 * looks after itself and the chevron opens the panel; when the box is clickable, the frame takes
 * over border and click, and the input is read-only and out of the tab order. Apart from the focus
 * flag, which the hint needs, its state comes from the parent and the dropdown trigger.
 */
import { type FocusEvent, type RefObject, useId, useImperativeHandle, useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import type { FieldProps } from '../../foundation/inputs/FieldFrame'
import { ADDON_SIZE, type FieldError, fieldHeight } from '../../foundation/inputs/fieldLook'
import { InputAddon } from '../../foundation/inputs/InputAddon'
import { TextInput } from '../../foundation/inputs/TextInput'
import { Div, Span } from '../../foundation/styling/primitives'
import { bodyText } from '../../foundation/theme/bodyText'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import type { DropdownTrigger } from '../dropdown/Dropdown'
import { DEFAULT_TIME_PICKER_LABELS, shouldShowMaskHelper } from './timeValues'

export interface TimePickerBoxOptions extends Pick<FieldProps, 'size' | 'styles'> {
  name?: string
  /** The label only names the box for a screen reader. */
  isLabelHidden?: boolean
  disabled?: boolean
  /** No typing and no panel. */
  isReadOnly?: boolean
  onBlur?: (event: FocusEvent<HTMLInputElement>) => void
  testId?: string
}

interface TimePickerBoxProps extends TimePickerBoxOptions {
  label: string
  text: string
  /**
   * The format hint, such as hh:mm (a|p)m.
   */
  mask: string
  error?: FieldError
  takesTyping: boolean
  /** The whole box opens the panel, not only its chevron. */
  isClickable: boolean
  onType: (text: string) => void
  trigger: DropdownTrigger
  box: RefObject<HTMLDivElement | null>
}

export function TimePickerBox(props: TimePickerBoxProps) {
  const { name = 'timePicker', label, text, error, size, disabled, styles, testId } = props
  const { isClickable, trigger, box } = props
  const theme = useTheme()
  const { palette } = theme
  // Gives each picker on a page its own id, since the default name is the same for all of them.
  const id = useId()
  const [isFocused, setFocused] = useState(false)
  // The frame element is needed twice: by the parent through box and by the dropdown through its
  // trigger. This passes the element held in box on to the trigger's ref. It runs after the frame
  // is mounted, so box is filled by then.
  useImperativeHandle(trigger.ref, () => box.current as HTMLDivElement, [box])

  const clock = (
    <InputAddon testId={`clock-${testId}`} position="start" size={size} isPointerEventsDisabled>
      <Icon glyph={ICON.CLOCK} size={24} />
    </InputAddon>
  )
  // A read-only picker has no chevron at all, while a disabled one shows it disabled.
  const chevron = !props.isReadOnly && (
    <InputAddon testId={`openTimePicker-${testId}`} position="end" size={size}>
      <Button
        testId={`openTimePickerButton-${testId}`}
        iconProps={{ glyph: ICON.CHEVRON_DOWN, rotate: trigger.isDropdownOpened ? 180 : 0 }}
        p={0}
        disabled={disabled}
        aria-label={DEFAULT_TIME_PICKER_LABELS.main}
        aria-expanded={trigger.isDropdownOpened}
        onClick={(event) => {
          // In a clickable box the click would otherwise bubble to the frame, whose openDropdown
          // would follow the toggle and undo a closing.
          event.stopPropagation()
          trigger.toggleDropdown()
        }}
      />
    </InputAddon>
  )

  // The frame's border takes 1px on each side, which the margin of -1px on the input makes up for.
  // The owner's root styles are spread after that margin and can replace it. A hidden label is
  // still read out, since aria-label uses the label itself and falls back to the default only when
  // that is empty. Enter blurs the input, so it ends in the same onBlur as leaving the box. The
  // hint lets pointer events through, so a click on it still reaches the input.
  return (
    <Div
      testId={testId}
      elRef={box}
      position="relative"
      boxSizing="border-box"
      minHeight={fieldHeight(theme, size)}
      {...(isClickable && {
        bg: palette.common.white,
        border: `1px solid ${palette.grey[60]}`,
        borderRadius: theme.shape.borderRadius,
        cursor: 'pointer',
        onClick: trigger.openDropdown,
      })}
    >
      <TextInput
        {...{ id, name, error, size, disabled, testId }}
        label={props.isLabelHidden ? '' : label}
        aria-label={label || DEFAULT_TIME_PICKER_LABELS.main}
        value={text}
        readOnly={!props.takesTyping && !disabled}
        // It would show no focus; the chevron stands for it.
        tabIndex={isClickable ? -1 : undefined}
        autoComplete="off"
        // Right up to the chevron, so that a 12-hour time fits a box of 140 px.
        pr={`${theme.spacing.xs + ADDON_SIZE}px`}
        startInputAddon={clock}
        endInputAddon={chevron}
        styles={{ ...styles, root: { m: isClickable && '-1px', ...styles?.root } }}
        onChange={(event) => props.onType(event.target.value)}
        onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
        onFocus={() => setFocused(true)}
        onBlur={(event) => {
          setFocused(false)
          props.onBlur?.(event)
        }}
      />
      {shouldShowMaskHelper(isFocused, text) && (
        <Span
          {...bodyText(theme)}
          testId={`maskHelperText-${testId}`}
          position="absolute"
          left="42px"
          top={size === 'small' ? '18px' : '24px'}
          lineHeight="18px"
          color={palette.text.disabled}
          pointerEvents="none"
        >
          {props.mask}
        </Span>
      )}
    </Div>
  )
}
