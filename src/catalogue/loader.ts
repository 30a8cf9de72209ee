// The list of tables grows with the catalogue, so import this file on demand, never at start-up.
import { tableFiles } from 'virtual:catalogue'
import type { CatalogueTable, DeviceParameterGroupTable, DeviceParameterTable } from './rows'

/** From "./NAME" and "./NAME.json" to the table's file, ascending by character code. */
export const deviceParameterTableMap: ReadonlyMap<string, string> = new Map(
  tableFiles.flatMap(([name, file]) => [
    [`./${name}`, file],
    [`./${name}.json`, file],
  ]),
)

/** Every caller gets the same array, so none may change it. */
export function loadDeviceParameterTable(
  key: `./${string}_groups${'' | '.json'}`,
): Promise<DeviceParameterGroupTable>
export function loadDeviceParameterTable(
  key: `./${string}_${number}${string}`,
): Promise<DeviceParameterTable>
export function loadDeviceParameterTable(key: string): Promise<CatalogueTable>
export async function loadDeviceParameterTable(key: string): Promise<CatalogueTable> {
  const file = deviceParameterTableMap.get(key)
  if (!file) {
    throw Object.assign(new Error(`Cannot find module '${key}'`), { code: 'MODULE_NOT_FOUND' })
  }
  // A script and not `fetch`, which a page at a file address cannot use. The platform runs a
  // script once however many ask for it, so no cache is needed here.
  const script: { default: CatalogueTable } = await import(/* @vite-ignore */ file)
  return script.default
}

loadDeviceParameterTable.keys = () => [...deviceParameterTableMap.keys()]
