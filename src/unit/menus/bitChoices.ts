import { ConfigurationEditType, getConfigurationEditType } from './editTypes'
import type { ItemChange } from './itemChanges'
import { type ConfigurationItem, toInteger } from './listItem'

// Permissions and check lists: each box stands for one bit of the row's `iVal`.

export interface BitGroup {
  heading?: string
  choices: { label: string; bit: number }[]
}

/** A right without an `index` has the bit of its place among the rights of all groups. */
export function getPermissionGroups({ listdata = [] }: ConfigurationItem): BitGroup[] {
  let place = 0
  return listdata.map(({ listname, subitem = [] }) => ({
    heading: listname,
    choices: subitem.map(({ _: label = '', index }) => {
      const bit = index ? toInteger(index) : place
      place += 1
      return { label, bit }
    }),
  }))
}

export function getCheckListGroups({ listdata = [] }: ConfigurationItem): BitGroup[] {
  return [{ choices: listdata.map(({ _: label = '', iti }) => ({ label, bit: toInteger(iti) })) }]
}

/** Nothing when the row does not say what is on: saving would then clear bits that nobody saw. */
export function getCheckedBits(
  { iVal = '' }: ConfigurationItem,
  groups: readonly BitGroup[],
): Set<number> | undefined {
  const bits = groups.flatMap(({ choices }) => choices.map(({ bit }) => bit))
  if (!/^-?\d+$/.test(iVal) || bits.length === 0 || !bits.every((bit) => bit >= 0)) return undefined
  return new Set(bits.filter((bit) => (BigInt(iVal) >> BigInt(bit)) & 1n))
}

export function toBitsChange(item: ConfigurationItem, bits: ReadonlySet<number>): ItemChange {
  const mask = [...bits].reduce((sum, bit) => sum + 2 ** bit, 0)
  // Units take permissions as a signed integer of 32 bits.
  const isSigned = getConfigurationEditType(item) === ConfigurationEditType.Permissions
  return { ival: String(isSigned ? mask | 0 : mask), fval: '' }
}
