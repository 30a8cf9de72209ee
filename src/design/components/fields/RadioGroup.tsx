import {
  type ChangeEvent,
  Children,
  cloneElement,
  isValidElement,
  type ReactNode,
  useId,
} from 'react'
import { useSeededState } from '../../foundation/hooks/useSeededState'
import { type ChangeRecord, toChangeRecord } from '../../foundation/inputs/changeRecord'
import { Div } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import type { RadioProps } from './Radio'

export type RadioGroupChange = ChangeRecord<
  RadioGroupProps & { value: string; checked: boolean; originalRadioTarget: HTMLInputElement }
>

export interface RadioGroupProps {
  name?: string
  selected?: string
  onChange?: (change: RadioGroupChange) => void
  horizontal?: boolean
  /** `Radio`s, or components that hand their properties on to one. */
  children?: ReactNode
  styles?: PartStyles
  testId?: string
}

export function RadioGroup(props: RadioGroupProps) {
  const [current, setCurrent] = useSeededState(props.selected)
  // The arrow keys move only among radios of one name.
  const fallbackName = useId()

  function onChange(event: ChangeEvent<HTMLInputElement>) {
    const { value, checked } = event.target
    setCurrent(value)
    props.onChange?.(
      toChangeRecord(event, { ...props, originalRadioTarget: event.target, value, checked }),
    )
  }

  return (
    <Div
      role="radiogroup"
      testId={props.testId}
      position="relative"
      display="flex"
      flexDirection={props.horizontal ? 'row' : 'column'}
      justifyContent="space-between"
      {...props.styles?.root}
    >
      {Children.toArray(props.children)
        .filter(isValidElement<RadioProps>)
        .map((radio) =>
          cloneElement(radio, {
            name: radio.props.name ?? props.name ?? fallbackName,
            isChecked: radio.props.value === current,
            onChange,
          }),
        )}
    </Div>
  )
}
