// Files and databases travel alike: as pieces of one base64 text.
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlTag } from '@/unit/wire/vocabulary'
import { perUnit, type Unit } from '../state'
import { type Command, Refusal, reply, required, requiredNumber } from './command'
import { childrenNamed, element, type Fields, textElements } from './xml'

/**
 * One upload in progress. Each piece keeps the size and offset that its own command stated, so
 * that `sizesFit` can compare them with what arrived.
 */
export interface Upload {
  id: string
  filename: string
  pieces: { text: string; size: number; offset: number }[]
}

/**
 * Counted in bytes before encoding: 48,000 bytes become 64,000 base64 characters.
 */
const DEFAULT_PIECE_SIZE = 48_000
const BASE64 = /^[A-Za-z0-9+/]*={0,2}$/

/** The piece of a download that a command asks for, inside an element of the given name. */
export function pieceReply(
  unit: Unit,
  command: Command,
  content: Buffer,
  tag: string,
  head?: Fields,
) {
  const { pieceSize = DEFAULT_PIECE_SIZE, quotesOffsets } = unit.record
  // A client may send back the quoted offset that an earlier reply gave it, so quotes are dropped
  // before the number is read.
  const asked = required(command, 'offset', XmlErrorCode.INVALID_OFFSET).replaceAll("'", '')
  const start = Number(asked)
  // Number alone would also take '0x10' or '1e3', hence the digits test. An offset equal to the
  // length is allowed and yields an empty last piece with done = 1.
  if (!/^\d+$/.test(asked) || start > content.length) {
    throw new Refusal(XmlErrorCode.INVALID_OFFSET, 'Invalid offset')
  }
  // Whole groups of three bytes, so that the pieces' texts join without padding between them.
  const end = Math.min(content.length, start + Math.ceil(pieceSize / 3) * 3)
  // Offsets count raw bytes, not base64 characters. With a pieceSize of 100, the first piece runs
  // from 0 to 102 and holds 136 characters.
  const text = content.toString('base64', start, end)
  return reply({ ...head, offset: start }, [
    element(tag, {}, textElements({ [XmlTag.B64]: text })),
    ...textElements({
      offset: quotesOffsets ? `'${end}'` : end,
      done: end === content.length ? 1 : 0,
      num_bytes: text.length,
      enc_bytes: Math.ceil(content.length / 3) * 4,
      tot_bytes: content.length,
    }),
  ])
}

/**
 * The first upload gets id 4701. Running uploads are keyed by filename, so a unit has at most one
 * for each name.
 */
const uploadsOf = perUnit(() => ({ running: new Map<string, Upload>(), lastId: 4700 }))

/** Takes one piece of an upload. `content` comes with the last, if `sizesFit` agrees. */
export function receivePiece(
  unit: Unit,
  command: Command,
  sizesFit: (upload: Upload, wholeLength: number, byteLength: number) => boolean,
): Upload & { content?: Buffer } {
  const filename = required(command, 'filename', XmlErrorCode.MISSING_FILENAME)
  const size = requiredNumber(command, 'size', XmlErrorCode.MISSING_FILE_SIZE)
  const index = requiredNumber(command, 'index', XmlErrorCode.MISSING_FILE_LOAD_INDEX)
  // NaN if the attribute is absent. Nothing here refuses that; it is stored with the piece for
  // `sizesFit` to judge.
  const offset = Number(command.attributes.offset)
  const parts = childrenNamed(command, XmlTag.B64)
  if (parts.length === 0) throw new Refusal(XmlErrorCode.MISSING_ENCODED_FILE, 'Missing b64')

  // Index 1 starts afresh and replaces a running upload of the same name. Later pieces must quote
  // the id that the first one was given.
  const upload = index === 1 ? beginUpload(unit, filename) : runningUpload(unit, command, filename)
  // Pieces are counted from 1 and must come in order: after two stored pieces only index 3 is
  // accepted. A repeated or skipped piece is refused and leaves the upload as it was.
  if (index !== upload.pieces.length + 1) {
    throw new Refusal(XmlErrorCode.INVALID_FILE_LOAD_SEQUENCE, 'Invalid file load sequence')
  }
  upload.pieces.push({ text: parts.map(({ text }) => text).join(''), size, offset })
  if (command.attributes.done !== '1') return upload

  // Removed before the checks, so an upload that fails them cannot be continued and has to begin
  // again at index 1.
  uploadsOf(unit).running.delete(filename)
  const whole = upload.pieces.map(({ text }) => text).join('')
  if (!sizesFit(upload, whole.length, Buffer.byteLength(whole, 'base64'))) {
    throw new Refusal(XmlErrorCode.DOES_NOT_MATCH_SIZE, 'Size does not match')
  }
  // Buffer.from skips characters that are not base64 instead of failing, so the text is tested
  // first.
  if (whole.length % 4 !== 0 || !BASE64.test(whole)) {
    throw new Refusal(XmlErrorCode.ERROR_DECODING_FILE, 'Error decoding file')
  }
  return { ...upload, content: Buffer.from(whole, 'base64') }
}

function beginUpload(unit: Unit, filename: string) {
  const uploads = uploadsOf(unit)
  uploads.lastId += 1
  const upload: Upload = { id: String(uploads.lastId), filename, pieces: [] }
  uploads.running.set(filename, upload)
  return upload
}

function runningUpload(unit: Unit, command: Command, filename: string) {
  const id = required(command, 'file_id', XmlErrorCode.MISSING_FILE_ID)
  const upload = uploadsOf(unit).running.get(filename)
  // An unknown filename ends here too, as a missing upload has no id to match.
  if (upload?.id !== id) throw new Refusal(XmlErrorCode.FILE_ID_NOT_MATCH, 'File id does not match')
  return upload
}
