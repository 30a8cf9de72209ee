// What an editor has saved, read from the simulated unit without the program's own readers.
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { STORAGE_NAME } from '../../simulator/graphics/siteGraphics'
import type { RunningUnit } from '../../simulator/startSite'

interface StoredView {
  name: string
  _xml: string
  rules: {
    name: string
    display: object
    styles: object
    mappings: { mappings: { shapeIdentifier?: string; [field: string]: unknown }[] }
  }[]
}

export const FLP = {
  path: 'graphics/sitefp1.flp',
  marker: 'deaddead',
  countSize: 2,
  recordSize: 48,
}
export const VZ2 = { path: 'user/u0site1.vz2', marker: 'deadbeef', countSize: 2, recordSize: 46 }
export const VIZ = { path: 'user/u0site1.viz', marker: 'deadbeef', countSize: 1, recordSize: 14 }

/** The unit's own bytes: all up to the end of the picture, and each record in hexadecimal. */
export function readFile(unit: RunningUnit, { path, marker, countSize, recordSize }: typeof FLP) {
  const bytes = unit.files.get(path) ?? Buffer.alloc(0)
  const countStart = bytes.lastIndexOf(marker, undefined, 'hex') + 4
  const records = Array.from({ length: bytes.readUIntBE(countStart, countSize) }, (_, index) => {
    const start = countStart + countSize + index * recordSize
    return bytes.toString('hex', start, start + recordSize)
  })
  return { picture: bytes.toString('base64', 0, countStart), records }
}

export const without = (records: string[], others: string[]) =>
  records.filter((it) => !others.includes(it))

export function storedView(unit: RunningUnit, name: string) {
  const entries = unzipSync(unit.files.get(`user/${STORAGE_NAME}`) ?? Buffer.alloc(0))
  const views = Object.values(entries).map((bytes): StoredView => JSON.parse(strFromU8(bytes)))
  const view = views.find((view) => view.name === name)
  if (!view) throw new Error(`"${name}" is not stored`)
  return view
}

/** Puts a storage with this one view on the unit. */
export function storeOnly(unit: RunningUnit, view: object) {
  const entries = { 'only/view.json': strToU8(JSON.stringify(view)) }
  unit.files.set(`user/${STORAGE_NAME}`, Buffer.from(zipSync(entries)))
}
