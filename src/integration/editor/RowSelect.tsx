import { useMemo } from 'react'
import { useFormContext } from 'react-hook-form'
import { type Choice, numberedOptions, positionOf } from '../description/enumerations'
import { SelectField, type SelectFieldProps } from '../fields/BoundFields'
import { useFormValue } from '../fields/useField'

const NAME_FIELDS = { parameters: 'description', dynlists: 'name', groups: 'name' }

interface RowSelectProps extends Omit<SelectFieldProps, 'options' | 'fallback'> {
  list: keyof typeof NAME_FIELDS
  /** The position that is shown while nothing is chosen. */
  fallback?: number
}

/**
 * A choice among the rows of another list. It follows the name of the row that it shows, and reads
 * the others when its menu opens: a key in one of 800 names does not redraw every select.
 */
export function RowSelect({ list, fallback, ...field }: RowSelectProps) {
  const { getValues } = useFormContext()
  const count = useFormValue<number>(`${list}.length`) ?? 0
  const options = useMemo(() => numberedOptions(count), [count])
  const pathOfName = (position: number | string) => `${list}.${position}.${NAME_FIELDS[list]}`
  const shown = positionOf(useFormValue<Choice<string>>(field.name)) ?? fallback ?? -1
  useFormValue(pathOfName(shown))

  return (
    <SelectField
      {...field}
      options={options}
      fallback={options[fallback ?? -1]}
      // A row that has no name yet must still be told from the others.
      getOptionLabel={({ value }) => getValues(pathOfName(value)) || `#${Number(value) + 1}`}
    />
  )
}
