import { bytesToBase64 } from '@/lib/base64'
import { isMacShadow, type OpenedZip, type OpenedZipEntry } from '@/lib/readZip'
import { readDrawing } from '../drawing/drawing'
import { parseProjectFile } from '../formats/projectFile'
import { parseNodeList } from '../model/graphNode'
import { View, type ViewRecord } from '../model/View'
import type { FlpView, NamedBase64File } from '../points/pointDrawings'
import { type MigrationSite, type ParsedProject, parseNamedFile, toFlpView } from './legacyViews'

/** A view as the list of views exports it. */
export interface ExportedView extends ViewRecord {
  name: string
  source?: string
}

interface ZipViews {
  /** Each is null when the zip has no file of its kind. */
  projects: ParsedProject[] | null
  records: ExportedView[] | null
}

export function entriesEndingIn(zip: OpenedZip, ...endings: string[]): OpenedZipEntry[] {
  return zip.filter(
    ({ name }) => !isMacShadow(name) && endings.some((ending) => name.endsWith(ending)),
  )
}

export function readEntryAsBase64({ name, read }: OpenedZipEntry): Promise<NamedBase64File> {
  return parseNamedFile(name, async () => ({ name, b64: bytesToBase64(await read()) }))
}

/** Unpacks only what it offers. */
export async function readViewsFromZip(zip: OpenedZip, site: MigrationSite): Promise<ZipViews> {
  const projects = await readProjects(zip, site)
  const exports = entriesEndingIn(zip, '.json')
  const records = (await Promise.all(exports.map(readExportedView))).flat()

  const hasPlans = projects?.some(({ flpFiles }) => flpFiles.length > 0)
  const offersNothing = exports.length > 0 ? !hasPlans && records.length === 0 : !projects
  if (offersNothing) throw new Error('t3100')
  return { projects, records: exports.length > 0 ? records : null }
}

async function readProjects(zip: OpenedZip, site: MigrationSite) {
  const plans = entriesEndingIn(zip, '.flp')
  const projects = await Promise.all(
    entriesEndingIn(zip, '.dpj').map(async (entry) => {
      const listed = await parseNamedFile(entry.name, async () =>
        parseProjectFile(await readText(entry)),
      )
      // As the names of an archive's files are read.
      return { name: entry.name, listed: listed.map((name) => name.normalize()) }
    }),
  )

  const isListed = (name: string) => projects.some(({ listed }) => listed.includes(name))
  const views: FlpView[] = []
  // In turn: each plan asks the units for their points.
  for (const entry of plans.filter(({ name }) => projects.length === 0 || isListed(name))) {
    views.push(await toFlpView(await readEntryAsBase64(entry), site))
  }

  if (projects.length === 0) return views.length > 0 ? [{ flpFiles: views }] : null
  return projects.map(({ name, listed }) => ({
    name,
    flpFiles: views.filter(({ filename }) => listed.includes(filename)),
  }))
}

/** A zip may hold any other JSON beside the views. */
async function readExportedView(entry: OpenedZipEntry): Promise<ExportedView[]> {
  const text = await parseNamedFile(entry.name, () => readText(entry))
  try {
    const record: ExportedView = JSON.parse(text)
    const hasDrawing = [record.xml, record._xml].some((xml) => typeof xml === 'string')
    if (typeof record.name !== 'string' || !hasDrawing) return []
    checkDrawing(record)
    return [record]
  } catch {
    return []
  }
}

/** Fails where the storage would, which would stop the import of all other views. */
function checkDrawing(record: ExportedView) {
  const { xml } = new View('').importView(record)
  const isNodeList = xml.startsWith('[') && parseNodeList(xml)
  if (!isNodeList) readDrawing(xml)
}

async function readText({ read }: OpenedZipEntry) {
  return new TextDecoder().decode(await read())
}
