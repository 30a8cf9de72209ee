import { byNumber } from '@/catalogue/rows'
import { generateCatalogue } from '@/catalogue/tooling/generate'
import type { Device } from './layOutDevices'
import type { Reading } from './models'

/** The models keep all their own parameters in one component. */
export const CID = '0'

interface ListedParameter {
  cid: string
  vid: string
  name: string
  tag?: string
  /** A signal, or a raw number that stands still. */
  shows: Reading | number
}

let catalogue: Map<string, string> | undefined
const lists = new WeakMap<Device, ListedParameter[]>()

/**
 * The model's own parameters, since the catalogue knows neither tags nor units, then the other
 * rows of the catalogue's table for the device's code and version, where there is one.
 */
export function listedParameters(device: Device) {
  const list = lists.get(device) ?? makeList(device)
  lists.set(device, list)
  return list
}

/** Empty where the catalogue has none of that name. */
export function catalogueTable<Row>(name = ''): Row[] {
  catalogue ??= generateCatalogue()
  return JSON.parse(catalogue.get(name) ?? '[]')
}

function makeList({ model, fields }: Device): ListedParameter[] {
  const own = model.parameters.map((parameter) => {
    const { vid, name, tag } = parameter
    return { cid: CID, vid: String(vid), name, tag, shows: parameter }
  })

  const rows = byNumber(catalogueTable(fields.device_id))
    .filter((row) => !own.some(({ cid, vid }) => cid === row.cid && vid === row.vid))
    .map(({ cid, vid, name, default: preset, min }) => {
      const shows = model.liveRows?.[vid] ?? Math.max(preset, min)
      return { cid, vid, name, shows }
    })
  return [...own, ...rows]
}
