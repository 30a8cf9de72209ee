import { useTranslation } from 'react-i18next'
import { RadioGroup } from '@/design/components/fields/RadioGroup'
import { RadioGroupTile } from '@/design/components/tiles/RadioGroupTile'
import { getEntryAddress, getEntryLabel, isUnit, useSiteEntries } from '@/runtime/site/siteEntries'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { isUpdateForUnit, type UpdateType } from '@/unit/updates/updateTypes'

interface UnitRadioListProps {
  selected: UnitRecord | undefined
  onSelect: (unit: UnitRecord) => void
  /** Units of another generation than such an update is for cannot be chosen. */
  updateType?: UpdateType
  testId: string
}

/** The choice of one unit. Those that failed to load are listed, but cannot be chosen. */
export function UnitRadioList({ selected, onSelect, updateType, testId }: UnitRadioListProps) {
  const { t } = useTranslation()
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
      {entries.map((entry) => {
        const isUnfit = updateType && isUnit(entry) && !isUpdateForUnit(updateType, entry)
        return (
          <RadioGroupTile
            key={getEntryAddress(entry)}
            value={getEntryAddress(entry)}
            label={getEntryLabel(entry)}
            note={isUnfit && t('t4350')}
            isDisabled={isSingleNetwork || isUnfit || !isUnit(entry)}
          />
        )
      })}
    </RadioGroup>
  )
}
