// A package is the simulator's own format: a line with a checksum, a line with the head, padding.
import { createHash } from 'node:crypto'
import { zipSync } from 'fflate'
import { type EdfFile, edfContent, noise, packagedEdfFiles, writtenAt } from './edfFiles'

export type PackageKind = keyof typeof KINDS

export interface PackageHead {
  kind: PackageKind
  /** Of the package, the operating system or the set of EDF files; a database has its name here. */
  version: string
  /** The version of the application. */
  software?: string
  /** The oldest operating system that it runs on. */
  needsOrbos?: string
  edfFiles?: EdfFile[]
}

/** In the form that a browser test hands to a file input. */
export interface PackageFile {
  name: string
  mimeType: string
  buffer: Buffer
}

/** Each is an update for the test sites and for the supermarket. */
const KINDS = {
  spk: { prefix: 'HM60A-', usual: { version: '4.2.1', software: 'G09.000.160' } },
  lpk: { prefix: 'Orbos', usual: { version: '5.4' } },
  epk: {
    prefix: 'EDF_Files_Update_',
    usual: { version: '20240603', edfFiles: packagedEdfFiles() },
  },
  dpk: { prefix: '', usual: { version: 'Saved_Database' } },
  q47: { prefix: '', usual: { version: 'latest' } },
}

const USUAL_SIZE = 300_000
const CHECKSUM_LINE_LENGTH = 65

/** `size` is that of the whole file, in bytes. */
export function buildPackage({
  size,
  ...wishes
}: Partial<PackageHead> & { kind: PackageKind; size?: number }): PackageFile {
  const { prefix, usual } = KINDS[wishes.kind]
  const head: PackageHead = { ...usual, ...wishes }
  const headLine = `${JSON.stringify(head)}\n`
  const leastSize = CHECKSUM_LINE_LENGTH + Buffer.byteLength(headLine)
  const padding = (size ?? Math.max(USUAL_SIZE, leastSize)) - leastSize
  if (padding < 0) throw new Error(`This package needs at least ${leastSize} bytes`)

  const body = Buffer.concat([Buffer.from(headLine), noise(headLine, padding)])
  return {
    name: `${prefix}${head.version}.${head.kind}`,
    mimeType: 'application/octet-stream',
    buffer: Buffer.concat([Buffer.from(checksumLine(body)), body]),
  }
}

/** The package that goes by this name. */
export function packageNamed(kind: PackageKind, name: string): PackageFile {
  const version = name.replace(KINDS[kind].prefix, '').replace(`.${kind}`, '')
  return { ...buildPackage({ kind, version }), name }
}

/** Nothing for a damaged or foreign file. */
export function readPackage(content: Buffer): PackageHead | undefined {
  const body = content.subarray(CHECKSUM_LINE_LENGTH)
  if (content.toString('latin1', 0, CHECKSUM_LINE_LENGTH) !== checksumLine(body)) return undefined
  return JSON.parse(body.toString('utf8', 0, body.indexOf('\n')))
}

/** The EDF package of the older generations. */
export function buildEdfZip(
  files = packagedEdfFiles(),
  name = 'RZ_ED3_files_2024_06_03.zip',
): PackageFile {
  const entries = files.map((file) => [
    `edf/${file.name}`,
    [edfContent(file), { mtime: writtenAt(file.date) }],
  ])
  // Not compressed, so that nothing but its checksum gives a changed byte away.
  const zip = zipSync(Object.fromEntries(entries), { level: 0 })
  return { name, mimeType: 'application/zip', buffer: Buffer.from(zip) }
}

/** The same file with one byte changed; in a zip, a byte of the first entry. */
export function damaged(file: PackageFile): PackageFile {
  const buffer = Buffer.from(file.buffer)
  const place = Math.min(1000, buffer.length - 1)
  buffer.writeUInt8(buffer.readUInt8(place) ^ 0xff, place)
  return { ...file, buffer }
}

function checksumLine(body: Buffer) {
  return `${createHash('sha256').update(body).digest('hex')}\n`
}
