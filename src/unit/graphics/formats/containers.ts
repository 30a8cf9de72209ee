/*
 * Takes apart, builds and relabels the container that wraps a picture and its label records. The
 * four parsers all run through `readContainer` and differ in the record layout, in how strictly
 * they treat the marker and in where the owner of the points comes from. Building leaves the
 * records out, so a new file has no labels until `replaceRecords` has run on its bytes. Every
 * offset follows from the picture length in the first four bytes, which is why `findImageEnd`
 * checks the file's size before anything is cut out.
 */
import { base64ToBytes, bytesToBase64 } from '@/lib/base64'
import { getInitialUnit, getSelectedUnit } from '../../site/storedUnits'
import { type Bytes, hasBytesAt, joinBytes, viewOf } from './bytes'
import type { ProjectDataPoint } from './projectDataPoint'
import {
  FLP_RECORD,
  OLD_FLP_RECORD,
  type RecordLayout,
  readRecords,
  VZ2_RECORD,
  writeRecords,
} from './records'

// ".flp", "_flp" and ".vz2" files are one container around a PNG:
//   picture length (4), kind (1), zeros (16), picture, marker (4), [record count (2), records]

export interface GraphicFileContent {
  /** The whole file, from which a save takes the picture. */
  actualB64ByteArray: Bytes
  parsedImage: Bytes
  parsedDatapoints: ProjectDataPoint[]
}

export interface ParsedGraphicFile {
  imageParsed: Bytes
  projectDatapointsParsed: ProjectDataPoint[]
  actualB64ByteArray: Bytes
}

const HEADER_SIZE = 21
const PNG_KIND = 1
const MARKER_SIZE = 4
const COUNT_SIZE = 2

const FLP_MARKER = [0xde, 0xad, 0xde, 0xad]
export const LOCAL_GRAPHIC_MARKER = [0xde, 0xad, 0xbe, 0xef]

export function parseFlpFile(base64: string): ParsedGraphicFile {
  try {
    return toParsedFile(readContainer(base64, FLP_RECORD, { marker: FLP_MARKER }))
  } catch (cause) {
    // A wrong marker, a cut-off file and missing records all end here; only the `cause` tells them
    // apart.
    throw new Error('Could not parse flpFile', { cause })
  }
}

/** For a file with "_flp" in its name, which may end with its picture. */
export function parseUnitViewFile(base64: string): GraphicFileContent {
  return readContainer(base64, OLD_FLP_RECORD, { mayLackMarker: true })
}

/** The records name no unit: they belong to the one that holds the file, by default the current one. */
export function parseLocalVz2File(base64: string, host = getCurrentHost()): GraphicFileContent {
  // Without a `marker` option the four marker bytes must be present, but they are not compared.
  return readContainer(base64, VZ2_RECORD, { host })
}

/** The same for a file from outside, which must prove its kind by the marker. */
export function parseCheckedVz2File(base64: string): ParsedGraphicFile {
  const options = { marker: LOCAL_GRAPHIC_MARKER, host: getCurrentHost() }
  return toParsedFile(readContainer(base64, VZ2_RECORD, options))
}

export function buildFlpFile(image: Uint8Array): string {
  return buildContainer(image, FLP_MARKER)
}

export function buildVz2File(image: Uint8Array): string {
  return buildContainer(image, LOCAL_GRAPHIC_MARKER)
}

export function writeFlpDataPoints(file: Uint8Array, points: readonly ProjectDataPoint[]): Bytes {
  return replaceRecords(file, points, FLP_RECORD)
}

export function writeLocalVz2DataPoints(
  file: Uint8Array,
  points: readonly ProjectDataPoint[],
): Bytes {
  return replaceRecords(file, points, VZ2_RECORD)
}

function readContainer(
  base64: string,
  layout: RecordLayout,
  options: { marker?: readonly number[]; mayLackMarker?: boolean; host?: number },
): GraphicFileContent {
  const { marker, mayLackMarker, host } = options
  const bytes = base64ToBytes(base64)
  const imageEnd = findImageEnd(bytes, mayLackMarker ? 0 : MARKER_SIZE)
  if (marker && !hasBytesAt(bytes, imageEnd, marker)) throw new Error('The file is of another kind')

  // For a picture of 100 bytes, `imageEnd` is 121, the count stands at 125 and the records begin
  // at 127. `subarray` clamps, so a file that ends with its picture leaves `rest` empty and has no
  // points.
  const rest = bytes.subarray(imageEnd + MARKER_SIZE)
  const count = rest.length < COUNT_SIZE ? 0 : viewOf(rest).getUint16(0)
  return {
    actualB64ByteArray: bytes,
    parsedImage: bytes.subarray(HEADER_SIZE, imageEnd),
    parsedDatapoints: readRecords(rest.subarray(COUNT_SIZE), count, layout, host),
  }
}

/**
 * A file shorter than the header is taken to have a picture of length 0, so that it fails the size
 * check here and not a read past its end.
 */
function findImageEnd(file: Uint8Array, bytesNeededAfter: number): number {
  const end = HEADER_SIZE + (file.length < HEADER_SIZE ? 0 : viewOf(file).getUint32(0))
  if (file.length < end + bytesNeededAfter) throw new Error('The file is cut off')
  return end
}

function buildContainer(image: Uint8Array, marker: readonly number[]): string {
  const header = new Uint8Array(HEADER_SIZE)
  viewOf(header).setUint32(0, image.length)
  header[4] = PNG_KIND
  return bytesToBase64(joinBytes(header, image, marker))
}

function replaceRecords(
  file: Uint8Array,
  points: readonly ProjectDataPoint[],
  layout: RecordLayout,
) {
  // Keeps the file's own marker, whichever it is, and drops the old count and records.
  const upToMarker = file.subarray(0, findImageEnd(file, MARKER_SIZE) + MARKER_SIZE)
  // High byte first, as `getUint16` reads it back: 300 points give 1 and 300, of which the second
  // is to be stored as its low byte, 44.
  const count = [points.length >> 8, points.length]
  return joinBytes(upToMarker, count, points.length > 0 ? writeRecords(points, layout) : [0, 0])
}

export function toFileContent(file: ParsedGraphicFile): GraphicFileContent {
  const { actualB64ByteArray, imageParsed, projectDatapointsParsed } = file
  return { actualB64ByteArray, parsedImage: imageParsed, parsedDatapoints: projectDatapointsParsed }
}

function toParsedFile(content: GraphicFileContent): ParsedGraphicFile {
  const { actualB64ByteArray, parsedImage, parsedDatapoints } = content
  return { imageParsed: parsedImage, projectDatapointsParsed: parsedDatapoints, actualB64ByteArray }
}

function getCurrentHost(): number {
  // The selected unit goes before the initial one; with neither, the points get host 0.
  return Number((getSelectedUnit() ?? getInitialUnit())?.unit_addr ?? 0)
}
