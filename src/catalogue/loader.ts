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

const tables = new Map<string, Promise<CatalogueTable>>()
let failures = 0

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
  const table = tables.get(file) ?? importTable(file)
  tables.set(file, table)
  return table
}

loadDeviceParameterTable.keys = () => [...deviceParameterTableMap.keys()]

/** A script and not `fetch`, which a page at a file address cannot use. */
async function importTable(file: string): Promise<CatalogueTable> {
  // A browser may remember a failed import by its address. A fragment makes that new to it, while
  // server and service worker see the same file.
  const address = failures > 0 ? `${file}#${failures}` : file
  try {
    return (await import(/* @vite-ignore */ address)).default
  } catch (error) {
    failures += 1
    tables.delete(file)
    throw error
  }
}
