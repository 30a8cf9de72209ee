import type { GroupBase } from 'react-select'
import CreatableKit, { type CreatableProps } from 'react-select/creatable'
import { ReadOnlyContainer } from '../../foundation/inputs/FieldFrame'
import type { SelectFieldProps, SelectOption } from '../../foundation/select/selectTypes'
import { useSelectKit } from '../../foundation/select/useSelectKit'

export type SelectProps<Option = SelectOption> = Omit<SelectFieldProps<Option, false>, 'error'> &
  Pick<
    CreatableProps<Option, false, GroupBase<Option>>,
    | 'onCreateOption'
    | 'createOptionPosition'
    | 'allowCreateWhileLoading'
    | 'formatCreateLabel'
    | 'isValidNewOption'
    | 'getNewOptionData'
  >

/** A single choice that also offers to create what was typed; the owner adds it and sets the value. */
export function Select<Option extends SelectOption>(props: SelectProps<Option>) {
  const { name, onCreateOption } = props
  const { wrapperProps, kitProps } = useSelectKit<Option, false>({
    id: name,
    ...(name && { inputId: `${name}-input` }),
    ...props,
  })
  return (
    <ReadOnlyContainer {...wrapperProps}>
      <CreatableKit<Option, false>
        {...kitProps}
        // Always given: without it the kit makes the typed text the value by itself.
        onCreateOption={(text) => onCreateOption?.(text)}
      />
    </ReadOnlyContainer>
  )
}
