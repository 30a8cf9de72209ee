// The zips that the editor's list saves, and that the import reads back.
import { strToU8, zipSync } from 'fflate'
import { saveFile } from '@/lib/saveFile'
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { readUnitFileChunked } from './files/graphicFiles'
import { convertUnitViewFile } from './files/unitView'
import type { ViewRecord } from './model/View'
import { refuseAbsentOwners } from './points/matchPoints'
import { entryNameOf, type ZipBytes } from './storage/convertors'
import type { UnitNetworkOf, UrlOf } from './values/pointLists'
import { hasOldFormatName, type ListedView } from './viewList'

export interface ExportSite {
  url: string
  user: LoginUser
  /** With those that are not loaded. */
  units: readonly UnitRecord[]
  urlOf: UrlOf
  unitNetworkOf: UnitNetworkOf
}

/**
 * Reading comes first, and it throws when the view cannot be converted or has a point whose owner
 * is absent, so no zip is saved then. The zip takes the unit's file name as it is: `sitefp1.flp`
 * becomes `sitefp1.flp.zip`.
 */
export async function exportUnitView(filename: string, site: ExportSite) {
  // Only these six fields go into the file. The rest of the converted view, such as `unmatched`,
  // serves the check in `readUnitView` and stays out.
  const { id, name, xml, rules, sortIndex, source } = await readUnitView(filename, site)
  const text = JSON.stringify({ id, name, xml, rules, sortIndex, source }, null, 2)
  saveZip(filename, [['view.json', text]])
}

/** Saves all of them or nothing: a backup with a gap would pass for a whole one. */
export async function exportListedViews(views: readonly ListedView[], site: ExportSite) {
  // A view with `stored` is written from the records at hand, sub-views included. One without is
  // read from the unit, where its `name` is the file name.
  async function toEntry(view: ListedView): Promise<Entry> {
    const { id, name, source } = view
    const ofUnit = view.stored ? undefined : await readUnitView(name, site)
    const record = ofUnit
      ? { id, name, xml: ofUnit.xml, source, rules: ofUnit.rules }
      : { ...toStoredRecord(view), source }
    return [entryNameOf(id), JSON.stringify(record, null, 1)]
  }
  // Filtered before any reading, so a view with an old format name costs no request and cannot
  // fail the export.
  const exported = views.filter((view) => !hasOldFormatName(view))
  // `Promise.all` rejects with the first failure, so `saveZip` is not reached unless each entry is
  // complete.
  saveZip('scada-views', await Promise.all(exported.map(toEntry)))
}

/**
 * The sub-views come from the list, converted in the same way down the tree, and replace what
 * `toJSON` gave under that key. Without `stored` the record holds `subViews` alone.
 */
function toStoredRecord({ stored, subViews }: ListedView): ViewRecord {
  return { ...stored?.toJSON(), subViews: subViews.map(toStoredRecord) }
}

async function readUnitView(filename: string, site: ExportSite) {
  const { url, user, units, urlOf, unitNetworkOf } = site
  const { b64 } = await readUnitFileChunked([user, url, filename])
  const [view] = await convertUnitViewFile({ b64, filename }, units, user, urlOf, unitNetworkOf)
  const unmatched = view.unmatched.map(({ point }) => point)
  // Called for its failure alone: the view is returned only if this does not throw.
  refuseAbsentOwners(unmatched, units, urlOf)
  return view
}

type Entry = [name: string, text: string]

function saveZip(name: string, entries: Entry[]) {
  // The names become object keys, so they must differ: of two equal ones only the later text would
  // be saved.
  const files = Object.fromEntries(entries.map(([name, text]) => [name, strToU8(text)]))
  // Level 0 stores the texts without compressing them.
  const zip = zipSync(files, { level: 0 }) as ZipBytes
  saveFile(new Blob([zip], { type: 'application/zip' }), `${name}.zip`)
}
