/*
 * Offers checkboxes for the parts of a label and translates the ticked ones into display flags.
 * The component keeps no state: it gets the options and hands a changed list back to its owner.
 * That list is turned into flags only when the views are stored.
 */
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { CheckLine } from '@/design/components/fields/CheckLine'
import { Div } from '@/design/foundation/styling/primitives'
import { Heading5 } from '@/design/foundation/text/Headings'
import type { DisplayFlag } from '@/unit/graphics/model/Display'

/**
 * Maps option names to the names used in the display flags; two differ, assetUnit becoming unit
 * and paramName becoming parameterName.
 */
const FLAGS = {
  assetName: 'assetName',
  assetUnit: 'unit',
  paramName: 'parameterName',
  address: 'address',
} as const

export interface DisplayOption {
  name: keyof typeof FLAGS
  /** A message key. */
  label: string
  checked: boolean
}

export const DISPLAY_OPTIONS: DisplayOption[] = [
  { name: 'assetName', label: 't3090', checked: true },
  { name: 'assetUnit', label: 't3153', checked: true },
  { name: 'paramName', label: 't2254', checked: true },
  { name: 'address', label: 't57', checked: true },
]

/**
 * Begins with all flags on, so an option missing from the list stays on. A list with only
 * assetUnit unchecked gives unit false and the other three true.
 */
export function toDisplayFlags(options: readonly DisplayOption[]): Record<DisplayFlag, boolean> {
  const flags = { assetName: true, unit: true, parameterName: true, address: true }
  for (const { name, checked } of options) flags[FLAGS[name]] = checked
  return flags
}

interface MigrationDisplayOptionsProps {
  options: DisplayOption[]
  /**
   * Receives a new array in which the toggled option is a new object. Keep it so: DISPLAY_OPTIONS
   * is the provider's initial state, and changing it in place would carry over to the next
   * opening.
   */
  onChange: (options: DisplayOption[]) => void
}

/** What the labels of the imported plans show beside their values. */
export function MigrationDisplayOptions({ options, onChange }: MigrationDisplayOptionsProps) {
  const { t } = useTranslation()
  const headingId = useId()
  return (
    <Div role="group" aria-labelledby={headingId} mt="16px">
      <Heading5 id={headingId}>{t('t3152')}</Heading5>
      <Div display="flex" flexWrap="wrap">
        {options.map(({ name, label, checked }) => (
          <Div key={name} width="50%">
            <CheckLine
              {...{ name, checked }}
              label={t(label)}
              onChange={(checked) =>
                onChange(options.map((it) => (it.name === name ? { ...it, checked } : it)))
              }
            />
          </Div>
        ))}
      </Div>
    </Div>
  )
}
