import { useCallback, useMemo, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { type Choice, numberedOptions, positionOf } from '../description/enumerations'
import { type AnyOption, SelectField, type SelectFieldProps } from '../fields/BoundFields'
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
  const [search, setSearch] = useState('')
  const shown = positionOf(useFormValue<Choice<string>>(field.name)) ?? fallback ?? -1
  useFormValue(pathOfName(list, shown))

  const labelOf = useCallback(
    // A row that has no name yet must still be told from the others.
    ({ value }: AnyOption): string => getValues(pathOfName(list, value)) || `#${Number(value) + 1}`,
    [list, getValues],
  )
  // Enter takes the first: "Door" must not become the "Door 1" that stands before it. The options are
  // new ones for each text, since the select would keep its mark on a former first.
  const options = useMemo(() => {
    const all = numberedOptions(count)
    const exact = search ? all.filter((option) => isSameText(labelOf(option), search)) : []
    return [...new Set([...exact, ...all])]
  }, [count, search, labelOf])

  return (
    <SelectField
      {...field}
      options={options}
      fallback={options.find(({ value }) => value === String(fallback))}
      getOptionLabel={labelOf}
      onSearch={setSearch}
    />
  )
}

function pathOfName(list: keyof typeof NAME_FIELDS, position: number | string) {
  return `${list}.${position}.${NAME_FIELDS[list]}`
}

function isSameText(one: string, other: string) {
  return one.trim().toLowerCase() === other.trim().toLowerCase()
}
