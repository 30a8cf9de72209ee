// Local graphics, from a zip onto the login unit.
import { bytesToImageDataUrl } from '@/lib/base64'
import type { OpenedZip } from '@/lib/readZip'
import type { Translate } from '@/lib/text'
import type { LoginUser } from '../../session/user'
import { isNewerGeneration } from '../../site/generations'
import type { UnitRecord } from '../../site/unitRecord'
import { TimeLimitError } from '../../wire/timeLimit'
import { isSessionLost } from '../../wire/xmlError'
import { MAX_LOCAL_VIEWS } from '../constants'
import { uploadUnitFileBase64 } from '../files/graphicFiles'
import { uploadLocalVz2File } from '../files/localCopy'
import { buildBmpFile } from '../formats/bmp'
import { parseLocalGraphicFile } from '../formats/fileContents'
import { resolveProjectDataPoints } from '../points/matchPoints'
import { buildViewFromLocalFile, type FlpView, type NamedBase64File } from '../points/pointDrawings'
import { type StorageResult, toFailure } from '../storage/connector'
import { withFreshListing } from '../vizFiles'
import { type MigrationSite, parseNamedFile } from './legacyViews'
import { entriesEndingIn, readEntryAsBase64 } from './viewsFromZip'

/** Only a `.vz2` has the drawing and the mappings. */
export interface LocalGraphic extends Partial<FlpView> {
  filename: string
  /** A PNG, or the pixels of a `.viz`. */
  imageParsed: Uint8Array
  b64: NamedBase64File
}

/** The outcome of the last write, and the source names of all files that were not written. */
export type LocalImportResult = StorageResult & { failedFiles: string[] }

type Unit = Pick<UnitRecord, 'unit_addr'> | null

/** Leaves a failure's message as its key, like those of the other parsers of an import. */
const untranslated: Translate = (key) => key

export async function readLocalGraphicsFromZip(
  zip: OpenedZip,
  site: MigrationSite,
  loginUnit: Unit,
): Promise<LocalGraphic[]> {
  const isNewer = isNewerGeneration(site.units)
  const entries = entriesEndingIn(zip, extensionOf(isNewer))
  if (entries.length === 0) throw new Error('t3100')
  const files = await Promise.all(entries.map(readEntryAsBase64))
  return Promise.all(
    files.map((file) => (isNewer ? parseVz2(file, site) : parseViz(file, loginUnit))),
  )
}

export function toPreview({ imageParsed }: LocalGraphic, isNewer: boolean): string {
  const picture = isNewer
    ? bytesToImageDataUrl(imageParsed, 'jpeg')
    : buildBmpFile(imageParsed).bmpImageSource
  return picture.base64Src
}

/**
 * Each file goes under the first free name. A failed write does not stop the later ones, unless the
 * unit has let its time run out: each of them would keep the user waiting just as long.
 */
export function writeLocalGraphicsToUnit(
  url: string,
  unit: Unit,
  user: LoginUser | null,
  files: readonly LocalGraphic[],
  t: Translate,
  isNewer: boolean,
): Promise<LocalImportResult> {
  async function write(base64: string, takenNames: string[]): Promise<StorageResult> {
    const name = findFreeLocalName(takenNames, unit, isNewer)
    if (!name) return toFailure(new Error(t('t3572')))
    takenNames.push(name)
    const written = isNewer
      ? await uploadLocalVz2File([user, url, name, base64, t])
      : await uploadUnitFileBase64(base64, true, url, user, name)
    return written ?? toFailure(new Error(t('t3633')))
  }

  return withFreshListing(url, user, async ({ files: { file: takenNames } }) => {
    let result: StorageResult = toFailure(new Error(t('t3008')))
    const failedFiles: string[] = []
    for (const { filename, b64 } of files) {
      if (!(result.error instanceof TimeLimitError)) result = await write(b64.b64, takenNames)
      if (isSessionLost(result.error)) throw result.error
      if (!result.succeeded) failedFiles.push(filename)
    }
    return { ...result, failedFiles }
  })
}

/** By the whole name: unlike a new view, an import takes a place that only another unit's file has. */
function findFreeLocalName(takenNames: readonly string[], unit: Unit, isNewer: boolean) {
  return Array.from(
    { length: MAX_LOCAL_VIEWS },
    (_, place) => `u${unit?.unit_addr ?? 0}site${place + 1}${extensionOf(isNewer)}`,
  ).find((name) => !takenNames.includes(name))
}

function extensionOf(isNewer: boolean) {
  return isNewer ? '.vz2' : '.viz'
}

async function parseVz2(file: NamedBase64File, site: MigrationSite): Promise<LocalGraphic> {
  const { units, user, urlOf, unitNetworkOf } = site
  const parsed = parseLocalGraphicFile(file.b64, true, untranslated)
  const supplyPoints = () =>
    resolveProjectDataPoints(units, user, urlOf, unitNetworkOf, parsed.projectDatapointsParsed)
  return parseNamedFile(file.name, () =>
    buildViewFromLocalFile(file.name, file, parsed.imageParsed, supplyPoints),
  )
}

async function parseViz(file: NamedBase64File, unit: Unit): Promise<LocalGraphic> {
  try {
    const { imageParsed } = parseLocalGraphicFile(file.b64, false, untranslated, unit)
    return { filename: file.name, imageParsed, b64: file }
  } catch (cause) {
    throw new Error('t3633', { cause })
  }
}
