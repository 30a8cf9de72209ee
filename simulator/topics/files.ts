import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction } from '@/unit/wire/vocabulary'
import { Claims } from '../claims'
import { perUnit, type Unit } from '../state'
import { type Command, Refusal, reply, required, type Topic } from '../wire/command'
import { pieceReply, receivePiece, type Upload } from '../wire/transfer'
import type { Fields } from '../wire/xml'
import { identityOf } from './units'

/** Each access area with the directory that names it too. */
const DIRECTORIES = {
  user: '/User/',
  ramdisk: '/Ramdisk/',
  ramdisk_html: '/Ramdisk/html/',
  ramdisk_edf: '/Ramdisk/edf/',
  db_ramdisk: '/Ramdisk/db/',
  temp: '/veltrona/sm_ramdisk/html/temp/',
}

export type Area = keyof typeof DIRECTORIES

type Generator = (unit: Unit) => string | Uint8Array

/** May refuse the file; what it gives joins the reply to the last piece. */
type Receiver = (unit: Unit, file: { filename: string; content: Buffer }) => Fields | undefined

const generators = new Claims<Generator>()
const receivers = new Claims<Receiver>()

export const files: Topic = {
  [XmlAction.GET_FILE]: (unit, command) => {
    const name = required(command, 'filename', XmlErrorCode.MISSING_FILENAME)
    for (const area of addressedAreas(command)) {
      const content = readFile(unit, `${area}/${name}`, command.attributes.offset === '0')
      const head = { filename: name, access_area: area }
      if (content) return pieceReply(unit, command, content, 'encodedfile', head)
    }
    throw new Refusal(XmlErrorCode.FAILED_TO_OPEN_FILE, 'Failed to open file')
  },

  [XmlAction.LOAD_FILE]: (unit, command) => {
    const { id, filename, content } = receivePiece(unit, command, sizesFit)
    if (!content) return reply({ file_id: id })
    const receive = [...receivers].find(([ending]) => filename.endsWith(ending))?.[1]
    if (!receive) writeFile(unit, 'user', filename, content)
    return reply({ file_id: id, ...receive?.(unit, { filename, content }) })
  },
}

/** A file that every unit makes anew whenever a download of it begins. */
export function addGeneratedFile(area: Area, name: string, generate: Generator) {
  generators.claim(`${area}/${name}`, generate)
}

/** Uploads whose name ends so go to the topic, and not among the user's files. */
export function addFileReceiver(ending: string, receive: Receiver) {
  receivers.claim(ending, receive)
}

export const filesOf = perUnit((unit) => {
  const { store_name, unit_name, sys_model_name, software } = identityOf(unit)
  const info = `Store,${store_name}\nUnit,${unit_name}\nModel,${sys_model_name}\nSoftware,${software}\n\n`
  const initial = Object.entries({ 'user/unit_info.csv': info, ...unit.record.files })
  return new Map<string, Buffer>(initial.map(([path, content]) => [path, Buffer.from(content)]))
})

export function writeFile(unit: Unit, area: Area, name: string, content: string | Uint8Array) {
  filesOf(unit).set(`${area}/${name}`, Buffer.from(content))
}

/** Stores a file and gives the reply that tells a client where to fetch it. */
export function leaveFile(unit: Unit, filename: string, content: string) {
  writeFile(unit, 'ramdisk', filename, content)
  return reply({ return_code: 0, filename, access_area: 'ramdisk' })
}

/** A file that the unit's web server hands to anyone. */
export function publicFile(unit: Unit, name: string) {
  return filesOf(unit).get(`ramdisk_html/${name}`)
}

/** The later pieces come from the stored file, so that they fit the first. */
function readFile(unit: Unit, path: string, isFirstPiece: boolean) {
  const generate = isFirstPiece && generators.get(path)
  if (generate) filesOf(unit).set(path, Buffer.from(generate(unit)))
  return filesOf(unit).get(path)
}

/** Clients put either form into either attribute; with neither, the unit looks everywhere. */
function addressedAreas({ attributes }: Command) {
  const place = attributes.access_area || attributes.directory
  const areas = Object.entries(DIRECTORIES).filter((names) => !place || names.includes(place))
  if (areas.length === 0) throw new Refusal(XmlErrorCode.INVALID_DIRECTORY, 'Invalid directory')
  return areas.map(([area]) => area)
}

/** `size` is each piece's length, the number of pieces or the whole length, as the sender prefers. */
function sizesFit({ pieces }: Upload, wholeLength: number) {
  return (
    pieces.every(({ size, text }) => size === text.length) ||
    pieces.every(({ size }) => size === pieces.length) ||
    pieces.every(({ size }) => size === wholeLength)
  )
}
