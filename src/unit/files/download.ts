import { decodeBase64 } from '@/lib/base64'
import { type OneOrMany, toArray } from '@/lib/lists'
import { credentialsOf, type LoginUser } from '../session/user'
import type { XmlAttributes, XmlItem } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import type { XmlRecord, XmlValue } from '../wire/parseXml'
import { AS_PARSED, textOf, toRecord } from '../wire/reply'
import { TRANSFER_TIME_LIMIT_MS } from '../wire/timeLimit'
import { CLIENT_MARKS_VERSION_FIRST, XmlAction } from '../wire/vocabulary'

/** One piece of a file. The pieces are Base64 texts that are joined before they are decoded. */
export interface FileChunkReply {
  error?: string
  encodedfile?: { b64?: OneOrMany<XmlValue> }
  done?: string
  /** Usually twice: the offset that was asked for, then the next one, perhaps in apostrophes. */
  offset?: OneOrMany<string>
  /** The length of this piece. */
  num_bytes?: string
  /** The length of all pieces together. */
  enc_bytes?: string
  /** The size of the file. */
  tot_bytes?: string
  filename?: string
  time?: string
}

interface Transfer {
  url: string
  user?: string
  password?: string
  offset?: number
  /** When set, the content is NOT decoded: it stays Base64 text. */
  decodeFile?: boolean
  /** Of each command. */
  timeLimitMs?: number
}

export interface FileDownload extends Transfer {
  filename: string | undefined
  filepath?: string | null
  /** The attribute that carries the path, beside `access_area`, which always does. */
  directoryAttribute?: 'directory' | 'access_area'
  time?: string | number
}

/** A command that leaves a file on the unit and names it in its reply. */
export interface FileRequest extends Transfer {
  action: XmlAction
  lang?: string
  backup?: string | number
  swCmd?: string
  attributes?: XmlAttributes
  items?: readonly XmlItem[]
}

export interface UnitFile {
  b64: string
  /** The length of `b64` and the number of bytes, as the unit gave them. */
  size?: string
  offset?: string
  filename?: string
  time?: string
}

/** Which piece of a file to ask for. */
interface PiecePlace {
  /** Counted from 0. */
  index: number
  offset: number
  /** As the unit wrote it, with its apostrophes. */
  offsetText: string
}

/** One `get_file`, with the attributes that its area needs. */
export async function requestFilePiece(
  url: string,
  attributes: XmlAttributes,
  timeLimitMs = TRANSFER_TIME_LIMIT_MS,
  answerLimitMs?: number,
): Promise<FileChunkReply> {
  const reply = await sendXmlCommand({
    url,
    attributes: { ...attributes, action: XmlAction.GET_FILE },
    cfg: { timeLimitMs, answerLimitMs },
  })
  return toFileChunk(reply)
}

/** Goes on while `done` is "0". Gives nothing when a reply does not say that all went well. */
export async function readFileInPieces(
  readPiece: (place: PiecePlace) => Promise<FileChunkReply>,
  start = 0,
): Promise<UnitFile | null> {
  let place: PiecePlace = { index: 0, offset: start, offsetText: String(start) }
  let b64 = ''
  for (;;) {
    // The unit may send us back to the start.
    if (place.offset === 0) b64 = ''
    const reply = await readPiece(place)
    if (reply.error !== '0') return null

    b64 += base64Of(reply)
    if (lacksContent(reply, b64)) throw new Error('The unit left out a part of the file')
    if (Number.parseInt(reply.done ?? '', 10) !== 0) {
      const { enc_bytes: size, tot_bytes: offset, filename, time } = reply
      return { b64, size, offset, filename, time }
    }
    const offsets = toArray(reply.offset)
    const offsetText = offsets[offsets.length === 2 ? 1 : 0] ?? ''
    const offset = parseNextOffset(offsetText, place.offset)
    place = { index: place.index + 1, offset, offsetText }
  }
}

/** The same command for each piece, but for its offset. A refusal is a failure. */
export async function readWholeFile(
  url: string,
  credentials: XmlAttributes,
  place: XmlAttributes,
  timeLimitMs?: number,
  answerLimitMs?: number,
): Promise<UnitFile> {
  const file = await readFileInPieces(({ offsetText: offset }) =>
    requestFilePiece(url, { ...credentials, offset, ...place }, timeLimitMs, answerLimitMs),
  )
  if (!file) throw new Error('The unit refused the read')
  return file
}

export function readFileChunk(
  url: string,
  user: LoginUser | null,
  offset: string | number,
  filename: string,
  access_area: string,
  furtherAttributes?: XmlAttributes,
) {
  return requestFilePiece(url, {
    ...CLIENT_MARKS_VERSION_FIRST,
    ...credentialsOf(user),
    action: XmlAction.GET_FILE,
    filename,
    offset,
    access_area,
    ...furtherAttributes,
  })
}

/** The file's bytes, one character each. */
export async function downloadFile(download: FileDownload): Promise<string | null> {
  const { url, user, password, filename, filepath, directoryAttribute = 'directory' } = download
  const file = await readFileInPieces(({ index, offset }) => {
    const attributes = {
      user,
      password,
      action: XmlAction.GET_FILE,
      filename,
      [directoryAttribute]: filepath,
      offset,
      time: index === 0 ? download.time : undefined,
      access_area: filepath,
    }
    return requestFilePiece(url, attributes, download.timeLimitMs)
  }, download.offset)
  return file && (download.decodeFile ? file.b64 : decodeBase64(file.b64))
}

/** A piece without its text, or one without `done` that would end the file before its stated length. */
function lacksContent(reply: FileChunkReply, collected: string) {
  const isShort = collected.length < Number(reply.enc_bytes)
  if (base64Of(reply)) return !reply.done && isShort
  // A bare reply in the middle of a file is not its end.
  return Number(reply.num_bytes) > 0 || isShort || (!reply.done && collected !== '')
}

export async function requestAndDownloadFile(
  request: FileRequest,
): Promise<{ fileName: string; fileContent: string }> {
  const { url, user, password, lang, action, backup, swCmd, offset, decodeFile } = request
  const { timeLimitMs = TRANSFER_TIME_LIMIT_MS } = request
  const answer = await sendXmlCommand({
    url,
    attributes: {
      user,
      password,
      lang,
      action,
      ...request.attributes,
      ...(backup !== undefined && { backup }),
      ...(swCmd !== undefined && { sw_upgrade_cmd: swCmd }),
    },
    items: request.items,
    cfg: { timeLimitMs },
  })
  const reply = toRecord<NamedFileReply>(answer, {})
  if (reply.error !== '0') throw new Error('Error')

  const fileContent = await downloadFile({
    url,
    user,
    password,
    filename: reply.filename,
    filepath: reply.access_area || reply.filepath,
    directoryAttribute: reply.access_area ? 'access_area' : 'directory',
    offset,
    decodeFile,
    timeLimitMs,
  })
  if (!fileContent) throw new Error('Uncaught error')
  return { fileName: reply.filename ?? '', fileContent }
}

export function toFileChunk({ offset, ...reply }: XmlRecord): FileChunkReply {
  return {
    ...toRecord<Omit<FileChunkReply, 'offset'>>(reply, { encodedfile: { b64: AS_PARSED } }),
    offset: toArray(offset).map((one) => textOf(one) ?? ''),
  }
}

/** A piece may come in parts. Where the first has the whole stated length, the rest repeat it. */
export function base64Of({ encodedfile, num_bytes }: FileChunkReply): string {
  const parts = toArray(encodedfile?.b64).map(textOf)
  const [first] = parts
  return first?.length === Number(num_bytes) ? first : parts.join('')
}

/** Fails when following the unit would mean asking for the same piece for ever. */
export function parseNextOffset(text: string | undefined, current: number): number {
  const next = Number.parseInt(text?.replaceAll("'", '') ?? '', 10)
  if (Number.isNaN(next) || next === current) {
    throw new Error('The unit did not say where the file continues')
  }
  return next
}

interface NamedFileReply {
  error?: string
  filename?: string
  access_area?: string
  filepath?: string
}
