/*
 * Opens a local graphic of the login unit for an editor, and builds the bytes that a save will
 * store. Opening fetches the whole file, parses it by the unit's generation into a picture and
 * data points, and turns both into the drawing's XML with its mappings. The file's bytes are kept
 * beside the drawing, because building takes the picture from them and exchanges only the records.
 * The kind chosen at opening therefore has to stay with those bytes.
 */
import type { Translate } from '@/lib/text'
import { readWholeFile } from '../../files/download'
import { credentialsOf, type LoginUser } from '../../session/user'
import type { UnitRecord } from '../../site/unitRecord'
import { CLIENT_MARKS } from '../../wire/vocabulary'
import { formatXml } from '../drawing/formatXml'
import { parseLocalVz2File, writeLocalVz2DataPoints } from '../formats/containers'
import { parseLocalGraphicContent } from '../formats/fileContents'
import type { ProjectDataPoint } from '../formats/projectDataPoint'
import { buildVizFile, splitVizPicture } from '../formats/viz'
import { buildGraphModelFromDataPoints } from '../points/pointDrawings'
import type { UnitNetworkOf, UrlOf } from '../values/pointLists'
import { GRAPHIC_PIECE_TIME_LIMIT_MS } from './graphicFiles'
import type { EditedFile } from './replaceFile'
import { withoutListPlace } from './unitViewList'

interface LocalGraphicSource {
  /** The file's name without its ending, "-" and its place in the unit's list. */
  graphId: string
  url: string
  user: LoginUser
  /** The records name no unit, so their points are looked for on this one alone. */
  loginUnit: UnitRecord
  isHM60A: boolean
  urlOf: UrlOf
  unitNetworkOf: UnitNetworkOf
  t: Translate
}

/**
 * Derived from the function, so the type follows whatever it returns.
 */
export type LocalGraphic = Awaited<ReturnType<typeof openLocalGraphic>>

function fetchLocalGraphicFile(user: LoginUser, url: string, filename: string, isHM60A: boolean) {
  // `access_area` stands after the spread, so it has the last word. For the older units it is
  // undefined.
  const place = { filename, ...CLIENT_MARKS, access_area: isHM60A ? 'user' : undefined }
  return readWholeFile(url, credentialsOf(user), place, GRAPHIC_PIECE_TIME_LIMIT_MS)
}

/** The file and its drawing. Each editor makes its own rules of `mappings` and `points`. */
export async function openLocalGraphic(source: LocalGraphicSource) {
  const { graphId, url, user, loginUnit: unit, isHM60A, urlOf, unitNetworkOf, t } = source
  const kind = isHM60A ? 'vz2' : 'viz'
  // The list's place is cut off and the ending added: `u1site2-3` on a newer unit is fetched as
  // `u1site2.vz2`.
  const name = `${withoutListPlace(graphId)}.${kind}`
  const fileContent = await fetchLocalGraphicFile(user, url, name, isHM60A)
  // Both parsers give the same three parts, so the steps below need not know the kind.
  const content = isHM60A
    ? parseLocalVz2File(fileContent.b64, Number(unit.unit_addr))
    : parseLocalGraphicContent({ fileContent, isHM60A, unit, t })

  const { actualB64ByteArray: bytes, parsedImage, parsedDatapoints: points } = content
  const { xml, mappings, unmatched } = await buildGraphModelFromDataPoints(
    parsedImage,
    points,
    [unit],
    user,
    urlOf,
    unitNetworkOf,
    isHM60A,
  )
  // Saves work on this record and put new bytes in it. `opened` below is a separate object, so it
  // goes on holding the bytes that were read here.
  const file: EditedFile = { kind, name, bytes }
  return {
    file,
    opened: { kind, bytes } as const,
    isHM60A,
    xml: formatXml(xml),
    mappings,
    points,
    unmatched,
  }
}

/** The file's own picture, with other records. */
export function buildLocalGraphicFile(
  { kind, bytes }: Pick<EditedFile, 'kind' | 'bytes'>,
  points: readonly ProjectDataPoint[],
  t: Translate,
): Uint8Array {
  // A viz file is split into its picture parts and built anew around the points. A vz2 file is
  // passed whole, and its data points are written into it.
  return kind === 'viz'
    ? buildVizFile(...splitVizPicture(bytes), t, points)
    : writeLocalVz2DataPoints(bytes, points)
}
