import SelectKit from 'react-select'
import { FormErrorText, ReadOnlyContainer } from '../inputs/FieldFrame'
import type { SelectFieldProps, SelectOption } from './selectTypes'
import { useSelectKit } from './useSelectKit'

export type SelectInputProps<
  Option = SelectOption,
  IsMulti extends boolean = false,
> = SelectFieldProps<Option, IsMulti> & { clearable?: boolean }

/** A choice among fixed options. Properties that it does not know go to the select kit. */
export function SelectInput<Option extends SelectOption, IsMulti extends boolean = false>(
  props: SelectInputProps<Option, IsMulti>,
) {
  const { wrapperProps, kitProps } = useSelectKit<Option, IsMulti>(props)
  return (
    <ReadOnlyContainer {...wrapperProps}>
      <SelectKit<Option, IsMulti> isClearable={props.clearable} {...kitProps} />
      {props.error && <FormErrorText>{props.error.errorMessage}</FormErrorText>}
    </ReadOnlyContainer>
  )
}
