import { memo, useEffect, useImperativeHandle, useRef } from 'react'
import {
  type ClearIndicatorProps,
  type ControlProps,
  components,
  type DropdownIndicatorProps,
  type IndicatorsContainerProps,
  type MenuProps,
  type OptionProps,
  type SingleValueProps,
  type ValueContainerProps,
} from 'react-select'
import { ICON } from '../icons/glyphs'
import { Icon } from '../icons/Icon'
import { FloatingLabel } from '../inputs/FloatingLabel'
import {
  ADDON_SIZE,
  addonRoom,
  fieldBoxStyles,
  fixedBorderColor,
  verticalPadding,
} from '../inputs/fieldLook'
import { InputAddon } from '../inputs/InputAddon'
import { focusRing } from '../keyboard/focusRing'
import { scrollIntoViewIfHidden } from '../layout/scrollIntoViewIfHidden'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import { titleCutParts } from '../text/titleCutText'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'
import { createTransition } from '../theme/transitions'
import type { SelectField, SelectOption } from './selectTypes'

export const selectSlots = {
  // The floating label stands in the placeholder's place.
  Placeholder: () => null,
  IndicatorSeparator: null,
  Control: SelectControl,
  ValueContainer: SelectValueContainer,
  IndicatorsContainer: SelectIndicatorsContainer,
  DropdownIndicator: SelectDropdownIndicator,
  ClearIndicator: SelectClearIndicator,
  Menu: SelectMenu,
  Option: memo(SelectMenuOption, looksAlike) as typeof SelectMenuOption,
  SingleValue: SelectSingleValue,
}

const SMALL_HEIGHT = 42

function SelectControl<Option, IsMulti extends boolean>(props: ControlProps<Option, IsMulti>) {
  const theme = useTheme()
  const { palette, shape } = theme
  const { menuIsOpen, hasValue, isFocused, isMulti } = props
  const { size, label, disabled, readOnly, error, partStyles, ...field } = fieldOf(props)
  const { borderColor, ...inputStyles } = partStyles.input ?? {}
  const fixedColor = fixedBorderColor(theme, {
    disabled,
    borderColor: error ? palette.error.main : borderColor,
  })
  const restingBackground = readOnly ? 'transparent' : palette.common.white
  return (
    <ControlBox
      {...fieldBoxStyles(theme, disabled)}
      position="relative"
      display="flex"
      height={isMulti && hasValue ? 'auto' : size === 'small' ? SMALL_HEIGHT : shape.inputHeight}
      color={palette.text.primary}
      bg={disabled ? palette.action.disabledBackground : restingBackground}
      border={`${readOnly ? 0 : 1}px solid`}
      borderColor={fixedColor ?? palette.grey[menuIsOpen ? 100 : 60]}
      borderBottomLeftRadius={menuIsOpen && 0}
      borderBottomRightRadius={menuIsOpen && 0}
      boxShadow={menuIsOpen && !disabled && !readOnly ? 4 : 'none'}
      $highlightsBorder={!fixedColor}
      $hasNoFrame={fixedColor === 'transparent'}
      onMouseOver={titleCutParts}
      {...props.innerProps}
      elRef={props.innerRef}
      {...inputStyles}
    >
      {label && (
        <FloatingLabel
          htmlFor={props.selectProps.inputId}
          shouldFloat={menuIsOpen || hasValue || isFocused}
          size={size}
          startInputAddon={field.startInputAddon}
          // The chevron needs the same room as an addon in its place.
          endInputAddon
          {...partStyles.label}
        >
          {label}
        </FloatingLabel>
      )}
      {props.children}
    </ControlBox>
  )
}

const ControlBox = styled(Div)<{ $highlightsBorder: boolean; $hasNoFrame: boolean }>`
  &:hover,
  &:focus-within {
    ${({ $highlightsBorder, theme }) => $highlightsBorder && `border-color: ${theme.palette.grey[100]};`}
  }
  &:focus-within {
    ${({ $hasNoFrame }) => $hasNoFrame && focusRing(-2)}
  }
`

function SelectValueContainer<Option, IsMulti extends boolean>(
  props: ValueContainerProps<Option, IsMulti>,
) {
  const theme = useTheme()
  const field = fieldOf(props)
  const { name } = props.selectProps
  return (
    <Div
      position="relative"
      display="flex"
      alignItems="center"
      boxSizing="border-box"
      width="100%"
      minWidth={0}
      {...verticalPadding(theme, field)}
      pl={`${field.startInputAddon ? addonRoom(theme) - 1 : theme.spacing.xs}px`}
      {...(props.isMulti && { flex: '1 1 0', flexWrap: 'wrap', width: '90%' })}
      aria-label={name}
      aria-labelledby={name}
      {...field.partStyles.valueContainer}
    >
      {field.startInputAddon}
      {props.children}
    </Div>
  )
}

function SelectIndicatorsContainer<Option, IsMulti extends boolean>(
  props: IndicatorsContainerProps<Option, IsMulti>,
) {
  const theme = useTheme()
  const { partStyles, indicatorColor } = fieldOf(props)
  return (
    <Div
      position="relative"
      display="flex"
      alignItems="center"
      justifyContent="center"
      flexShrink={0}
      width={props.isMulti && props.hasValue ? 60 : 'auto'}
      px={spacingPx(theme).xs}
      color={theme.palette.grey[100]}
      {...partStyles.indicators}
      {...(indicatorColor && { color: indicatorColor })}
    >
      {props.children}
    </Div>
  )
}

function SelectDropdownIndicator<Option, IsMulti extends boolean>(
  props: DropdownIndicatorProps<Option, IsMulti>,
) {
  const { size, endInputAddon } = fieldOf(props)
  if (endInputAddon) return endInputAddon
  return (
    <InputAddon
      {...props.innerProps}
      position="end"
      size={size}
      styles={{ root: { position: 'relative', top: 0, right: 0 } }}
      display="flex"
      alignItems="center"
      transform={props.selectProps.menuIsOpen && 'rotate(180deg)'}
      transition={createTransition()}
    >
      <Icon glyph={ICON.CHEVRON_DOWN} size={ADDON_SIZE} />
    </InputAddon>
  )
}

function SelectClearIndicator<Option, IsMulti extends boolean>(
  props: ClearIndicatorProps<Option, IsMulti>,
) {
  return (
    <components.ClearIndicator {...props}>
      <Icon glyph={ICON.CLOSE} size={ADDON_SIZE} />
    </components.ClearIndicator>
  )
}

function SelectMenu<Option, IsMulti extends boolean>(props: MenuProps<Option, IsMulti>) {
  const { useAutoScroll } = fieldOf(props)
  const menu = useRef<HTMLDivElement>(null)
  useImperativeHandle(props.innerRef, () => menu.current as HTMLDivElement, [])
  useEffect(() => {
    if (useAutoScroll && menu.current) scrollIntoViewIfHidden(menu.current)
  }, [useAutoScroll])
  return <components.Menu {...props} innerRef={menu} />
}

function SelectMenuOption<Option extends SelectOption, IsMulti extends boolean>(
  props: OptionProps<Option, IsMulti>,
) {
  return (
    <components.Option {...props}>{props.data.renderLabel?.() ?? props.children}</components.Option>
  )
}

/** The kit draws every option anew when the highlight moves, and a menu may have 800. */
function looksAlike<Props extends OptionProps<SelectOption, boolean>>(one: Props, other: Props) {
  const looks = ['data', 'children', 'isFocused', 'isSelected', 'isDisabled'] as const
  return one.innerProps.id === other.innerProps.id && looks.every((key) => one[key] === other[key])
}

function SelectSingleValue<Option extends SelectOption, IsMulti extends boolean>(
  props: SingleValueProps<Option, IsMulti>,
) {
  return (
    <components.SingleValue {...props}>
      {props.data.renderLabel?.() ?? props.children}
    </components.SingleValue>
  )
}

/** The kit hands every slot the whole property record, but its types know only its own part. */
function fieldOf({ selectProps }: { selectProps: object }) {
  return selectProps as SelectField
}
