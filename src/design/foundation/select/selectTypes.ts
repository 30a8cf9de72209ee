import type { CSSProperties, ReactNode, Ref } from 'react'
import type { GroupBase, Props, SelectInstance } from 'react-select'
import type { FieldPartStyles } from '../inputs/FieldFrame'
import type { FieldError, FieldLayout } from '../inputs/fieldLook'
import type { StyleProps } from '../styling/styleProps'

export interface SelectOption<Value = unknown> {
  label: string
  value: Value
  isDisabled?: boolean
  /** Drawn in place of the label, in the menu and as the chosen value. */
  renderLabel?: () => ReactNode
}

/** The parts that the kit draws take plain style rules, the others style properties. */
export interface SelectStyles {
  root?: StyleProps
  input?: StyleProps
  label?: FieldPartStyles
  indicators?: StyleProps
  valueContainer?: StyleProps
  option?: CSSProperties
  menu?: CSSProperties
  menuList?: CSSProperties
  multiValue?: CSSProperties
}

/** What the slots read from the kit's property record, beside the kit's own properties. */
export interface SelectField extends FieldLayout {
  readOnly?: boolean
  disabled?: boolean
  error?: FieldError
  indicatorColor?: string
  /** Scrolls an opening menu into view. */
  useAutoScroll?: boolean
  partStyles: SelectStyles
}

export type SelectFieldProps<Option, IsMulti extends boolean> = Omit<
  Props<Option, IsMulti, GroupBase<Option>>,
  'styles' | 'tabIndex'
> &
  Omit<SelectField, 'partStyles'> & {
    searchable?: boolean
    defaultOpen?: boolean
    tabIndex?: number | string
    elRef?: Ref<SelectInstance<Option, IsMulti>>
    styles?: SelectStyles
    testId?: string
  }
