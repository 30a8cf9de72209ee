/*
 * Holds the files of each unit in a map from "area/name" to bytes, and serves the commands that
 * fetch, load, list and delete them. A download turns the client's area or directory into
 * candidate areas, then each area and name into a path, and sends a piece of the first file found.
 * Other topics store files with writeFile or leaveFile, or register a generator whose result is
 * stored when a download begins. Write times live apart from the map, keyed by the Buffer itself,
 * so whoever stores a file with a time must pass it through stamped.
 */
import { format } from 'date-fns/format'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction } from '@/unit/wire/vocabulary'
import { Claims } from '../claims'
import { perUnit, type Unit, unitClock } from '../state'
import {
  edfContent,
  INSTALLED_DATE,
  installedEdfFiles,
  isEdfName,
  writtenAt,
} from '../updates/edfFiles'
import { type Command, Refusal, reply, required, type Topic } from '../wire/command'
import { pieceReply, receivePiece, type Upload } from '../wire/transfer'
import { childrenNamed, element } from '../wire/xml'
import { identityOf, isOlderUnit } from './units'

/** Each access area with the directory that names it too. */
const DIRECTORIES = {
  user: '/User/',
  ramdisk: '/Ramdisk/',
  ramdisk_html: '/Ramdisk/html/',
  ramdisk_edf: '/Ramdisk/edf/',
  db_ramdisk: '/Ramdisk/db/',
  temp: '/veltrona/sm_ramdisk/html/temp/',
  graphics: '/Graphics/',
  user_html: '/User/html/',
}

/**
 * Both paths mean the user area, though DIRECTORIES knows only the first of them.
 */
const USER_DIRECTORIES = [DIRECTORIES.user, '/veltrona/user/']
const FIRST_WITH_BARE_HTML_NAMES = 'G09.002.004'

export type Area = keyof typeof DIRECTORIES

type Generator = (unit: Unit) => string | Uint8Array

const PACKAGE_NAMES = ['smDownload.7z', 'smDatabase.7z', 'smDatabase.q47']

/** By content, so that a file that a test replaces does not keep the time of the one before. */
const writeTimes = new WeakMap<Buffer, Date>()
/**
 * Shared by all units and keyed by the same "area/name" path as their files. A second claim on one
 * path throws.
 */
const generators = new Claims<Generator>()

export const files: Topic = {
  [XmlAction.GET_FILE]: (unit, command) => {
    const name = required(command, 'filename', XmlErrorCode.MISSING_FILENAME)
    // Without a place the areas are tried in the order of DIRECTORIES, so a name held by both user
    // and ramdisk comes from user.
    for (const area of addressedAreas(command)) {
      const content = readFile(unit, pathOf(unit, area, name), command.attributes.offset === '0')
      // Only a missing file moves the search on; an empty Buffer is truthy and is served.
      if (!content) continue
      const time = format(writeTimeOf(content), 'MM/dd/yy HH:mm')
      const head = { filename: name, access_area: area, time }
      return pieceReply(unit, command, content, 'encodedfile', head)
    }
    throw new Refusal(XmlErrorCode.FAILED_TO_OPEN_FILE, 'Failed to open file')
  },

  [XmlAction.LOAD_FILE]: (unit, command) => {
    const { id, filename, content } = receivePiece(unit, command, sizesFit)
    // Until the upload is complete there is no content, and the client gets the id that its next
    // piece must carry.
    if (!content) return reply({ file_id: id })
    // "graphics/sitefp2.flp" goes to the graphics area as "sitefp2.flp"; other names go to the
    // user area unchanged.
    const graphic = /^graphics\/(.+)/.exec(filename)?.[1]
    writeFile(unit, graphic ? 'graphics' : 'user', graphic ?? filename, content)
    return reply({ file_id: id })
  },

  [XmlAction.READ_DIRECTORY]: (unit, command) => {
    const directory = required(command, 'directory')
    // Stricter than get_file: just the two user paths and the bare word "html" are taken, so
    // "/User/html/" is refused here.
    if (![...USER_DIRECTORIES, 'html'].includes(directory)) throw invalidDirectory()
    const entries = filesIn(unit, directory === 'html' ? 'user_html' : 'user').map(
      ({ name, time, size }) =>
        element('file', {
          filename: name,
          filetime: format(time, 'MM/dd/yy HH:mm'),
          filesize: size,
        }),
    )
    return reply({}, entries)
  },

  [XmlAction.DELETE_FFS_FILES]: deleteFiles,
  [XmlAction.DELETE_FILES]: deleteFiles,
}

/** A file that every unit makes anew whenever a download of it begins. */
export function addGeneratedFile(area: Area, name: string, generate: Generator) {
  generators.claim(`${area}/${name}`, generate)
}

export const filesOf = perUnit((unit) => {
  const { store_name, unit_name, sys_model_name, software } = identityOf(unit)
  const info = `Store,${store_name}\nUnit,${unit_name}\nModel,${sys_model_name}\nSoftware,${software}\n\n`
  // The record's files are spread last, so a record can bring its own unit_info.csv.
  const initial = Object.entries({ 'user/unit_info.csv': info, ...unit.record.files })
  const all = new Map<string, Buffer>(
    initial.map(([path, content]) => [path, Buffer.from(content)]),
  )
  for (const file of isOlderUnit(unit) ? (unit.record.edfFiles ?? installedEdfFiles()) : []) {
    // Stamped with the date of the EDF file, because edfFilesOf reads that date back from the
    // write time on older units.
    all.set(`user/${file.name}`, stamped(edfContent(file), writtenAt(file.date)))
  }
  return all
})

export function userFiles(unit: Unit) {
  return filesIn(unit, 'user')
}

export function filesIn(unit: Unit, area: Area) {
  return [...filesOf(unit)]
    .filter(([path]) => path.startsWith(`${area}/`))
    .map(([path, content]) => ({
      name: path.slice(area.length + 1),
      time: writeTimeOf(content),
      size: content.length,
    }))
}

export function writeFile(unit: Unit, area: Area, name: string, content: string | Uint8Array) {
  // Buffer.from copies the content, so later changes by the caller do not reach the file, and the
  // new Buffer gets a write time of its own.
  filesOf(unit).set(`${area}/${name}`, stamped(Buffer.from(content), new Date(unitClock(unit))))
}

/** Stores a file and gives the reply that tells a client where to fetch it. */
export function leaveFile(unit: Unit, filename: string, content: string | Uint8Array) {
  writeFile(unit, 'ramdisk', filename, content)
  return reply({ return_code: 0, filename, access_area: 'ramdisk' })
}

/** A file that the unit's web server hands to anyone. */
export function publicFile(unit: Unit, name: string) {
  return filesOf(unit).get(`ramdisk_html/${name}`)
}

function writeTimeOf(content: Buffer) {
  // Files from the record and generated files carry no stamp, so they show the installation date.
  return writeTimes.get(content) ?? writtenAt(INSTALLED_DATE)
}

function stamped(content: Buffer, time: Date) {
  writeTimes.set(content, time)
  return content
}

function deleteFiles(unit: Unit, command: Command) {
  const named = childrenNamed(command, 'file')
  if (named.length === 0) throw new Refusal(XmlErrorCode.MISSING_FILENAME, 'Missing file')
  // Files go one at a time: if the second name is missing, the command is refused but the first
  // file stays deleted.
  for (const { attributes } of named) {
    const { filename, directory = '', access_area } = attributes
    // The ramdisk_edf area stands for the user's files here, much as pathOf sends project and view
    // files there.
    const isUserFile = USER_DIRECTORIES.includes(directory) || access_area === 'ramdisk_edf'
    if (!isUserFile && access_area !== 'graphics') throw invalidDirectory()
    if (!filesOf(unit).delete(`${isUserFile ? 'user' : 'graphics'}/${filename}`)) {
      throw new Refusal(XmlErrorCode.FAILED_TO_DELETE_FILE, 'Failed to delete file')
    }
  }
  return reply()
}

function invalidDirectory() {
  return new Refusal(XmlErrorCode.INVALID_DIRECTORY, 'Invalid directory')
}

/** Empty where the area cannot hold such a name. */
function pathOf(unit: Unit, area: string, name: string) {
  if (area === 'ramdisk_edf' && /\.(dpj|viz|vz2)$/.test(name)) return `user/${name}`
  if (area !== 'user_html') return `${area}/${name}`
  // Compared as text, which works while the parts have a fixed width: "G09.002.003" sorts before
  // "G09.002.004". Units below the limit need the "html/" prefix, which is cut off because the
  // stored name lacks it.
  if (identityOf(unit).software >= FIRST_WITH_BARE_HTML_NAMES) return `${area}/${name}`
  return name.startsWith('html/') ? `${area}/${name.slice('html/'.length)}` : ''
}

/** The later pieces come from the stored file, so that they fit the first. */
function readFile(unit: Unit, path: string, isFirstPiece: boolean) {
  const generate = isFirstPiece && generators.get(path)
  // Replaces the result of the previous download, so a download that starts at offset 0 sees fresh
  // content.
  if (generate) filesOf(unit).set(path, Buffer.from(generate(unit)))
  return filesOf(unit).get(path)
}

/** Clients put either form into either attribute; with neither, the unit looks everywhere. */
function addressedAreas({ attributes }: Command) {
  const place = attributes.access_area || attributes.directory
  if (place && USER_DIRECTORIES.includes(place)) return ['user']
  // Each entry is a pair of area and directory, so "db_ramdisk" and "/Ramdisk/db/" select the same
  // one.
  const areas = Object.entries(DIRECTORIES).filter((names) => !place || names.includes(place))
  if (areas.length === 0) throw invalidDirectory()
  return areas.map(([area]) => area)
}

/**
 * `size` is the number of pieces for a package and the whole length for an EDF file, and both have
 * their bytes in `offset`. Other files may give either, or each piece's length.
 */
function sizesFit({ filename, pieces }: Upload, wholeLength: number, byteLength: number) {
  const allGive = (wanted: number) =>
    pieces.every(({ size, offset }) => size === wanted && offset === byteLength)
  if (PACKAGE_NAMES.includes(filename)) return allGive(pieces.length)
  if (isEdfName(filename)) return allGive(wholeLength)
  // One reading must hold for all pieces; mixing them fails. For pieces of 69 and 67 characters
  // the sizes may be 69 and 67, 2 and 2, or 136 and 136.
  return (
    pieces.every(({ size, text }) => size === text.length) ||
    pieces.every(({ size }) => size === pieces.length) ||
    pieces.every(({ size }) => size === wholeLength)
  )
}
