/*
 * Shows a label around a swatch and a hidden native colour input. A pick changes the swatch at
 * once, but reaches `onChange` after `debounceDelay` milliseconds without another pick, or when
 * the field unmounts. A changed `defaultValue` is compared during render with the last reported
 * colour, so that the parent's echo of a report does not undo a newer pick.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { HiddenInput } from '@/design/components/fields/HiddenInput'
import { focusRing } from '@/design/foundation/keyboard/focusRing'
import { Label, Span } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { toLongHexColor } from './selection'

interface ColorPickerInputProps {
  name: string
  label?: string
  /** A new one counts unless it is the colour just reported, which may be behind the open chooser. */
  defaultValue?: string
  onChange: (color: string) => void
  debounceDelay?: number
}

/** Unlike `ColorPickerField` it reports while the chooser is open, whenever the colour rests. */
export function ColorPickerInput(props: ColorPickerInputProps) {
  const { name, label, defaultValue, onChange, debounceDelay = 50 } = props
  const id = `colorPicker-${name}`
  const [color, setColor] = useState(() => toLongHexColor(defaultValue))
  const [given, setGiven] = useState(defaultValue)
  const [reported, setReported] = useState<string>()
  if (defaultValue !== given) {
    setGiven(defaultValue)
    if (defaultValue !== reported) {
      setColor(toLongHexColor(defaultValue))
      // So that a redo of the reported colour counts.
      setReported(undefined)
    }
  }
  // The pick still to be reported. As a ref it can be set and emptied without a render.
  const waiting = useRef<{ timer: number; color: string }>(undefined)

  function report() {
    if (!waiting.current) return
    const { timer, color } = waiting.current
    // Emptied before `onChange` runs, so that a pick is reported once: a later call finds nothing
    // and returns.
    waiting.current = undefined
    clearTimeout(timer)
    setReported(color)
    onChange(color)
  }
  const reportOnLeaving = useEffectEvent(report)
  useEffect(() => () => reportOnLeaving(), [])

  function choose(color: string) {
    setColor(color)
    clearTimeout(waiting.current?.timer)
    // Each pick restarts the wait. With the default of 50, picks at 0, 30 and 60 ms give one
    // report at 110 ms, with the last colour.
    waiting.current = { color, timer: window.setTimeout(report, debounceDelay) }
  }

  return (
    <Field htmlFor={id}>
      {label}
      <ColorSwatch style={{ backgroundColor: color }} />
      <HiddenInput
        type="color"
        id={id}
        name={id}
        aria-label={label ? undefined : name}
        value={color}
        bottom={0}
        left={0}
        onChange={({ target }) => choose(target.value)}
      />
    </Field>
  )
}

const Field = styled(Label)`
  position: relative;
  display: flex;
  flex-direction: column;
  gap: 4px;
  font-size: 12px;
  color: ${({ theme }) => theme.palette.text.secondary};
  cursor: pointer;
  &:has(:focus-visible) {
    ${focusRing(1)}
  }
`

const ColorSwatch = styled(Span)`
  width: 30px;
  height: 20px;
  border: 1px solid ${({ theme }) => theme.palette.action.hoverBorder};
`
