import { RadioGroup } from '@/design/components/fields/RadioGroup'
import { RadioGroupTile } from '@/design/components/tiles/RadioGroupTile'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getEntryAddress, getEntryLabel, isUnit, useSiteEntries } from './siteEntries'

interface UnitRadioListProps {
  selected: UnitRecord | undefined
  onSelect: (unit: UnitRecord) => void
  testId: string
}

/** The choice of one unit. Those that failed to load are listed, but cannot be chosen. */
export function UnitRadioList({ selected, onSelect, testId }: UnitRadioListProps) {
  const { entries, isSingleNetwork } = useSiteEntries()
  return (
    <RadioGroup
      name="units"
      testId={testId}
      selected={selected?.unit_addr}
      onChange={({ target }) => {
        const unit = entries.filter(isUnit).find(({ unit_addr }) => unit_addr === target.value)
        if (unit) onSelect(unit)
      }}
    >
      {entries.map((entry) => (
        <RadioGroupTile
          key={getEntryAddress(entry)}
          value={getEntryAddress(entry)}
          label={getEntryLabel(entry)}
          isDisabled={isSingleNetwork || !isUnit(entry)}
        />
      ))}
    </RadioGroup>
  )
}
