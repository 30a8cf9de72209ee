import type { ConfigurationItem } from '../menus/listItem'
import { SETTINGS_TABLE } from './sourceSettings'

/**
 * The choice is looked up among all controllers, since "2 Dairy" is also part of "12 Dairy", and
 * counts only while it is among those offered.
 */
export function getSourceIndex(
  tableAddress: string,
  [, choice]: readonly ConfigurationItem[],
  [, offered]: readonly ConfigurationItem[],
): string | undefined {
  const { listdata = [], value = '' } = choice ?? {}
  const text = value.trim()
  const { datavalue } =
    listdata.find(({ _ }) => _ === text) ?? listdata.find(({ _ }) => _?.includes(text)) ?? {}
  const isOffered = offered?.listdata?.slice(1).some((option) => option.datavalue === datavalue)
  return datavalue && isOffered ? toSourceIndex(tableAddress, datavalue) : undefined
}

/** As the settings pages count the controller that the unit lists under `datavalue`. */
export function toSourceIndex(tableAddress: string, datavalue: string) {
  return tableAddress === SETTINGS_TABLE ? String(Number(datavalue) - 1) : datavalue
}
