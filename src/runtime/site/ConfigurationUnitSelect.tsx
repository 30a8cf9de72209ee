import { SelectInput } from '@/design/foundation/select/SelectInput'
import { Div, Span } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { UnitNetwork, UnitRecord } from '@/unit/site/unitRecord'

export interface ConfigurationUnitSelectProps {
  label: string
  units?: readonly UnitRecord[]
  selectedUnit?: UnitRecord
  /** The units that could not be read. Like those that refused the user, they cannot be chosen. */
  disabledUnitNetworks?: readonly UnitNetwork[]
  unauthorizedUnitNetworks?: readonly UnitNetwork[]
  onUnitSelection?: (unit: UnitRecord) => void
}

export function ConfigurationUnitSelect({
  label,
  units = [],
  selectedUnit,
  disabledUnitNetworks = [],
  unauthorizedUnitNetworks = [],
  onUnitSelection,
}: ConfigurationUnitSelectProps) {
  const { palette } = useTheme()
  const isRefusing = (address: string) =>
    unauthorizedUnitNetworks.some(({ addr }) => addr === address)
  // A unit that refused the user has failed to load as well, and is listed once.
  const unusable = disabledUnitNetworks.filter(({ addr }) => !isRefusing(addr))
  const options = [
    ...units.filter(({ unit_addr }) => !isRefusing(unit_addr)).map(toUnitOption),
    ...[...unusable, ...unauthorizedUnitNetworks].map(({ name, addr }) => toOption(name, addr)),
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
        label={label}
        options={options}
        value={selectedUnit ? toUnitOption(selectedUnit) : null}
        onChange={(option) => option?.unit && onUnitSelection?.(option.unit)}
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
