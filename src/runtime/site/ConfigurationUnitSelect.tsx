import { useTranslation } from 'react-i18next'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { Div, Span } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { isSameAddress, type UnitRecord } from '@/unit/site/unitRecord'
import { useUnit } from './UnitProvider'

interface ConfigurationUnitSelectProps {
  selectedUnit: UnitRecord | undefined
  onUnitSelection: (unit: UnitRecord) => void
}

/** Lists every unit of the site. Those that are not loaded, or refused the user, cannot be chosen. */
export function ConfigurationUnitSelect(props: ConfigurationUnitSelectProps) {
  const { selectedUnit, onUnitSelection } = props
  const { t } = useTranslation()
  const { palette } = useTheme()
  const { units, unreadNetworks, unauthorizedNetworks } = useUnit()
  const isRefusing = (address: string) =>
    unauthorizedNetworks.some(({ addr }) => isSameAddress(addr, address))
  // A unit that refused the user has failed to load as well, and is listed once.
  const unusable = unreadNetworks.filter(({ addr }) => !isRefusing(addr))
  const options = [
    ...units.filter(({ unit_addr }) => !isRefusing(unit_addr)).map(toUnitOption),
    ...[...unusable, ...unauthorizedNetworks].map(({ name, addr }) => toOption(name, addr)),
  ]

  return (
    <Div
      testId="configurationMenu-unit-select"
      position="relative"
      zIndex={4}
      borderBottom={`1px solid ${palette.divider}`}
    >
      <SelectInput
        name="unit-select"
        label={t('t136')}
        options={options}
        value={selectedUnit ? toUnitOption(selectedUnit) : null}
        onChange={(option) => option?.unit && onUnitSelection(option.unit)}
        styles={{ input: { borderColor: 'transparent', boxShadow: 'none' } }}
      />
    </Div>
  )
}

function toUnitOption(unit: UnitRecord) {
  return toOption(unit.unit_name, unit.unit_addr, unit)
}

function toOption(name = '', addr = '', unit?: UnitRecord) {
  const label = `${name} addr: ${addr}`
  const renderLabel = () => <UnitLabel name={name} addr={addr} />
  return { value: label, label, renderLabel, unit, isDisabled: !unit }
}

function UnitLabel({ name, addr }: { name: string; addr: string }) {
  const { typography } = useTheme()
  return (
    <Span testId="unit-selector-div" fontWeight={typography.fontWeightRegular}>
      <Span fontWeight={typography.fontWeightExtraBold}>{name}</Span> addr: {addr}
    </Span>
  )
}
