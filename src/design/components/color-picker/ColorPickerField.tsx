/*
 * Shows a colour as a labelled swatch that stands in for a hidden native colour input. The swatch
 * is painted from state, while the input keeps its own value, so both are set when the owner
 * passes another colour. A choice is reported by the native change event or, failing that, when
 * the focus leaves; a shared flag keeps one choice from being reported by both.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { singleLineStyles } from '../../foundation/inputs/fieldLook'
import { focusRing } from '../../foundation/keyboard/focusRing'
import { Div, Label, Span } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { HiddenInput } from '../fields/HiddenInput'

export interface ColorPickerFieldProps {
  name: string
  label?: string
  /** As "#rrggbb". The field follows when it changes. */
  defaultValue?: string
  /** Called when the chooser closes, also with an unchanged colour. */
  onChange?: (color: string) => void
  /** `input` is the swatch. */
  styles?: PartStyles<'root' | 'wrapper' | 'label' | 'input' | 'htmlInput'>
}

export function ColorPickerField({
  name,
  label,
  defaultValue = '#000000',
  onChange,
  styles = {},
}: ColorPickerFieldProps) {
  const theme = useTheme()
  const { palette, typography } = theme
  // Ties the label to the input and is also its form name, so two fields of one `name` on a page
  // would clash.
  const id = `colorPicker-${name}`
  const input = useRef<HTMLInputElement>(null)
  const [color, setColor] = useState(defaultValue)
  const isReported = useRef(false)

  function report(chosen: string) {
    setColor(chosen)
    onChange?.(chosen)
  }

  useEffect(() => {
    setColor(defaultValue)
    // Setting the value by script fires no change event, so following the owner reports nothing
    // back.
    if (input.current) input.current.value = defaultValue
  }, [defaultValue])

  // Some browsers keep the focus on the input after the chooser has closed, and tell of the closing
  // only by the native change event (React's `onChange` fires at every move inside the chooser).
  const onChooserClosed = useEffectEvent((chosen: string) => {
    isReported.current = true
    report(chosen)
  })
  // Attached once: the effect event reads the latest `onChange` at each call, so a new callback
  // needs no new listener.
  useEffect(() => {
    const element = input.current
    const listener = () => element && onChooserClosed(element.value)
    element?.addEventListener('change', listener)
    return () => element?.removeEventListener('change', listener)
  }, [])

  return (
    <Root htmlFor={id} {...styles.root}>
      <Div display="flex" flexDirection="column" size={52} {...styles.wrapper}>
        <Span
          color={palette.text.secondary}
          fontSize={typography.fontSizeSmall}
          {...singleLineStyles}
          mb={spacingPx(theme).xxs}
          title={label}
          {...styles.label}
        >
          {label}
        </Span>
        <Div
          flex={1}
          border={`1px solid ${palette.divider}`}
          borderRadius={theme.shape.borderRadius}
          {...styles.input}
          style={{ backgroundColor: color }}
        />
      </Div>
      <HiddenInput
        ref={input}
        type="color"
        id={id}
        name={id}
        defaultValue={defaultValue}
        bottom={0}
        left={0}
        p={0}
        border="none"
        {...styles.htmlInput}
        onClick={() => {
          // Each click starts unreported. Otherwise, once a choice had been made, opening the
          // chooser again and leaving without a change would report nothing.
          isReported.current = false
        }}
        onBlur={({ target }) => isReported.current || report(target.value)}
      />
    </Root>
  )
}

/**
 * The input itself is hidden, so the label around it carries the focus ring and the change of
 * opacity under the pointer.
 */
const Root = styled(Label).attrs(() => ({
  position: 'relative',
  display: 'block',
  maxWidth: 'max-content',
  cursor: 'pointer',
}))`
  &:hover > div {
    opacity: ${({ theme }) => theme.palette.action.hoverOpacity};
  }
  &:has(:focus-visible) {
    ${focusRing(1)}
  }
`
