/*
 * Turns the picture and point records of a graphic file into a graph model, with mappings that tie
 * its cells to the points of the units. The records name points by numbers only, so they must be
 * resolved against the units before the XML is built. One path serves open files and also reports
 * the points that no unit lists. The other builds views to be stored, where each mapping carries
 * the look of its point.
 */
import { bytesToBase64 } from '@/lib/base64'
import type { LoginUser } from '../../session/user'
import type { UnitRecord } from '../../site/unitRecord'
import { buildGraphModelXml, type PointMapping } from '../drawing/buildGraphModelXml'
import { buildBmpFile } from '../formats/bmp'
import { parseFlpFile } from '../formats/containers'
import {
  GENERIC_NODE_TYPE,
  type ProjectDataPoint,
  type UnmatchedPoint,
} from '../formats/projectDataPoint'
import type { RuleStyles } from '../model/Rules'
import type { UnitNetworkOf, UrlOf } from '../values/pointLists'
import { resolveProjectDataPoints } from './matchPoints'
import { stylesInViewFile } from './pointRules'

/** A graphic file on its way to becoming a view. */
export interface FlpView {
  filename: string
  imageParsed: Uint8Array
  drawIOXml: string
  mappings: (PointMapping & { styles: RuleStyles })[]
}

export interface NamedBase64File {
  name: string
  b64: string
}

/**
 * Must give points that are already resolved, since those without a paramId get no look in
 * buildViewFromFlp.
 */
type PointSupplier = () => Promise<readonly ProjectDataPoint[]>

/** For the editors and the viewer. `image` is a PNG, or else the pixels of a `.viz`. */
export async function buildGraphModelFromDataPoints(
  image: Uint8Array,
  points: readonly ProjectDataPoint[],
  units: readonly UnitRecord[],
  user: LoginUser | null,
  urlOf: UrlOf,
  unitNetworkOf: UnitNetworkOf,
  isPng: boolean,
): Promise<{ xml: string; mappings: PointMapping[]; unmatched: UnmatchedPoint[] }> {
  // In a `.viz` record `generic_node` is just the node, whatever the kind of point.
  const isGeneric = isPng ? undefined : hasGenericNodeType
  // The result has the generic points first, so from here on positions refer to this list and not
  // to the points passed in.
  const value = await resolveProjectDataPoints(units, user, urlOf, unitNetworkOf, points, isGeneric)
  const backgroundImage = isPng
    ? bytesToBase64(image)
    : buildBmpFile(image).bmpImageSource.imageString

  const { xml, mappings, cellIds } = await buildGraphModelXml({ value, backgroundImage }, true)
  // The cell ids run parallel to the resolved list, which is why the index is taken before
  // anything is filtered out.
  const unmatched = value.flatMap(({ paramId, ...point }, index) =>
    paramId ? [] : [{ cellId: cellIds[index] ?? '', point: { ...point, name: '' } }],
  )
  return { xml, mappings, unmatched }
}

export function parseFlpFilesToViews(
  units: readonly UnitRecord[],
  user: LoginUser | null,
  files: readonly NamedBase64File[],
  urlOf: UrlOf,
  unitNetworkOf: UnitNetworkOf,
): Promise<FlpView[]> {
  // Views come back in the order of the files. One file that cannot be parsed or resolved rejects
  // the whole call.
  return Promise.all(
    files.map(async ({ name, b64 }) => {
      const { imageParsed, projectDatapointsParsed: points } = parseFlpFile(b64)
      return buildViewFromFlp(name, imageParsed, () =>
        resolveProjectDataPoints(units, user, urlOf, unitNetworkOf, points),
      )
    }),
  )
}

export async function buildViewFromFlp(
  filename: string,
  image: Uint8Array,
  supplyPoints: PointSupplier,
): Promise<FlpView> {
  const value = await supplyPoints()
  const { xml, mappings } = await buildGraphModelXml({
    value,
    backgroundImage: bytesToBase64(image),
  })
  // Looks are joined to mappings by position, so points without a paramId have to be left out
  // first. If the second of three has none, place 1 holds the look of the third.
  const looks = value.filter(({ paramId }) => paramId).map(stylesInViewFile)
  // Migrated drawings are stored without a first written-out line break and a first backslash.
  const drawIOXml = xml.replace('\\n', '').replace('\\', '')
  return {
    ...{ filename, imageParsed: image, drawIOXml },
    mappings: mappings.map((mapping, place) => ({ ...mapping, styles: looks[place] ?? {} })),
  }
}

export async function buildViewFromLocalFile(
  filename: string,
  source: NamedBase64File,
  image: Uint8Array,
  supplyPoints: PointSupplier,
): Promise<FlpView & { b64: NamedBase64File }> {
  // Keeps the source file beside the view built from it.
  return { ...(await buildViewFromFlp(filename, image, supplyPoints)), b64: source }
}

function hasGenericNodeType({ nodetype }: ProjectDataPoint) {
  return nodetype === GENERIC_NODE_TYPE
}
