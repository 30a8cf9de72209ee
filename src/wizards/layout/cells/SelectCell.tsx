import { SelectInput } from '@/design/foundation/select/SelectInput'

interface SelectCellProps {
  label: string
  entries: readonly string[]
  /** It is shown even when the list lacks it. */
  value: string | undefined
  disabled: boolean
  searchable?: boolean
  onChange: (position: number) => void
}

/** A choice by position, since that is what the unit's lists go by. */
export function SelectCell({ label, entries, value = '', onChange, ...field }: SelectCellProps) {
  return (
    <SelectInput
      {...field}
      size="small"
      aria-label={label}
      options={entries.map((label, value) => ({ label, value }))}
      value={{ label: value, value: entries.indexOf(value) }}
      maxMenuHeight={250}
      menuPlacement="auto"
      // Else a Tab out of an open list would choose its first entry.
      tabSelectsValue={false}
      styles={{ root: { width: '100%' } }}
      onChange={(option) => option && onChange(option.value)}
    />
  )
}
