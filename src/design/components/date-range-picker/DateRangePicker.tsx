import { useState } from 'react'
import type { PropsBase } from 'react-day-picker'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import type { FieldPartStyles } from '../../foundation/inputs/FieldFrame'
import { type FieldSize, fieldHeight } from '../../foundation/inputs/fieldLook'
import { InputAddon } from '../../foundation/inputs/InputAddon'
import { TextInput } from '../../foundation/inputs/TextInput'
import { ClickOutside } from '../../foundation/layout/ClickOutside'
import { useIsExtraSmall } from '../../foundation/layout/useScreenSize'
import { Modal } from '../../foundation/modal/Modal'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { Heading4 } from '../../foundation/text/Headings'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import {
  type DateRange,
  DateRangePreset,
  presetRange,
  rangeText,
  withoutInvalidDates,
} from './dateRanges'
import { PresetList } from './PresetList'
import { RangeCalendar } from './RangeCalendar'
import { useOpenOnFocus } from './useOpenOnFocus'

export interface DateRangePickerProps extends DateRange {
  onChange: (range: DateRange) => void
  label?: string
  name?: string
  /** In the notation of the units ("MM/DD/YY") or of the date library. */
  dateFormat?: string
  /** Picks a single day, reported as both start and end. */
  disableRange?: boolean
  allowFutureDates?: boolean
  alignRight?: boolean
  /** Leaves the dates out of the box, whatever the screen's size. */
  noRenderInputValueXsScreen?: boolean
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
  const { onChange, disableRange, size, styles, testId } = props
  const theme = useTheme()
  const isSmallScreen = useIsExtraSmall()
  const { isOpen, close, dismiss, boxProps } = useOpenOnFocus()
  const [preset, setPreset] = useState(DateRangePreset.Today)
  const isOneDay = disableRange || preset === DateRangePreset.CustomDay
  const isPanelOpen = isOpen && !isSmallScreen
  const range = withoutInvalidDates(props)
  const text = rangeText(range, dateFormat, isOneDay)
  const partId = (part: string) => testId && `${part}-${testId}`

  const choices = (
    <Div
      display="flex"
      alignItems="center"
      justifyContent={disableRange ? 'center' : 'space-between'}
    >
      {!disableRange && (
        <PresetList
          {...{ isSmallScreen, testId }}
          chosen={preset}
          onChoose={(entry) => {
            onChange(presetRange(entry, new Date()))
            setPreset(entry.preset)
            if (!entry.keepsOpen && !isSmallScreen) close()
          }}
        />
      )}
      <RangeCalendar
        {...{ range, isOneDay, isSmallScreen, testId }}
        allowFutureDates={props.allowFutureDates}
        modifiers={props.modifiers}
        onPick={(picked) => {
          onChange(picked)
          if (isOneDay) close()
          else setPreset(DateRangePreset.FromTo)
        }}
      />
    </Div>
  )

  return (
    <ClickOutside
      testId={partId('daterange-picker')}
      position="relative"
      styles={styles}
      onClickOutside={() => isPanelOpen && dismiss()}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (isPanelOpen && relatedTarget && !currentTarget.contains(relatedTarget)) dismiss()
      }}
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || !isPanelOpen) return
        // A dialog around the picker stays open.
        event.stopPropagation()
        close()
      }}
    >
      <TextInput
        {...{ label, name, size }}
        {...boxProps}
        testId={partId('textinput')}
        role="combobox"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        value={text && props.noRenderInputValueXsScreen ? ' ' : text}
        // Takes no typing, but `readOnly` would draw it as a bare text.
        onChange={() => {}}
        inputMode="none"
        autoComplete="off"
        cursor="pointer"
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
        <Panel
          testId="filterContainer"
          aria-label={label}
          top={`${fieldHeight(theme, size) - 1}px`}
          {...(props.alignRight ? { right: 0 } : { left: 0 })}
          {...styles?.filterContainer}
        >
          {choices}
        </Panel>
      )}
      <Modal
        testId={partId('modal')}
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

const Panel = styled(Div).attrs(({ theme }) => ({
  role: 'dialog',
  // So that a click on its bare ground keeps the focus, and with it Escape, in the picker.
  tabIndex: -1,
  position: 'absolute',
  zIndex: 101,
  width: 'max-content',
  p: spacingPx(theme).md,
  bg: theme.palette.common.white,
  border: `1px solid ${theme.palette.grey[60]}`,
  borderTopColor: theme.palette.grey[40],
  outline: 'none',
  boxShadow: '0 7px 10px -5px rgba(0, 0, 0, 0.3)',
}))``
