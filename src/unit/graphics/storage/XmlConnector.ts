/*
 * Keeps one file per key on a unit and reads, writes and deletes it with the user's credentials. A
 * read collects base64 pieces and decodes them together at the end. Since a refusal of the first
 * piece may or may not mean that the file is missing, `fetch` then returns a callback along with
 * its result, with which `ViewStorage` repeats the question before it writes. Failures come back
 * as results and are not thrown.
 */
import { base64ToBytesInTurns } from '@/lib/base64'
import { sha256Hex } from '@/lib/digest'
import { base64Of, readFileInPieces, requestFilePiece } from '../../files/download'
import type { LoginUser } from '../../session/user'
import { sendXmlCommand } from '../../wire/command'
import { XmlErrorCode } from '../../wire/errorCodes'
import { READ_TIME_LIMIT_MS } from '../../wire/timeLimit'
import { XmlAction, XmlTag } from '../../wire/vocabulary'
import { isXmlError, type XmlError } from '../../wire/xmlError'
import { putUnitFile } from '../files/graphicFiles'
import {
  type FetchResult,
  logFailure,
  type StorageConnector,
  type StorageResult,
  WHOLE_FILE_TIME_LIMIT_MS,
} from './connector'
import type { ChunkedZip } from './convertors'

const DIRECTORY = '/veltrona/user/'

/** Units have no one code for a missing file. Any refusal may mean it, but not these. */
const CODES_OF_OTHER_TROUBLE = [
  XmlErrorCode.RESPONSE_TOO_LONG,
  XmlErrorCode.MEMORY_OVERFLOW,
  XmlErrorCode.FAILED_AUTHORIZATION,
  XmlErrorCode.SYSTEM_BUSY,
  XmlErrorCode.CONFIG_BUSY,
  XmlErrorCode.IO_SCAN_INPROGRESS,
  XmlErrorCode.OUT_OF_MEMORY,
  XmlErrorCode.FILE_TOO_LARGE,
  XmlErrorCode.ANOTHER_FILE_LOAD_INPROGRESS,
  XmlErrorCode.INVALID_USER_REQUEST,
  XmlErrorCode.COMMUNICATION_ERROR,
].map(Number)

/**
 * In the middle of a read, this code tells that the file has become shorter than the offset
 * already reached.
 */
const BEYOND_THE_END = Number(XmlErrorCode.INVALID_OFFSET)

/** Keeps the views in a file on the login unit. */
export class XmlConnector implements StorageConnector<ChunkedZip> {
  readonly #filename: string
  readonly #user: LoginUser
  readonly #url: string

  constructor(key: string, user: LoginUser, url: string) {
    this.#filename = sha256Hex(key)
    this.#user = user
    this.#url = url
  }

  async connect() {}

  async fetch(answerLimitMs?: number): Promise<FetchResult> {
    let isFirstPiece = true
    let pieces: string[] = []
    try {
      const file = await readFileInPieces(async ({ index, offset }) => {
        isFirstPiece = index === 0
        const reply = await this.#readPiece(offset, answerLimitMs)
        // A read that starts over at offset 0 drops what was collected, or the pieces of two
        // passes would be joined.
        pieces = [...(offset === 0 ? [] : pieces), base64Of(reply)]
        return reply
      })
      // This is no XML error, so it ends below as a plain failure and never as a missing file.
      if (!file) throw new Error('The unit refused the read')
      return { succeeded: true, blobBody: await base64ToBytesInTurns(pieces) }
    } catch (error) {
      // SYSTEM_BUSY on the first piece is a plain failure. INVALID_OFFSET on the third piece is
      // one too, but marked as overtaken, upon which `ViewStorage` reads again, up to three times
      // in all. Only an unlisted code on the first piece gets past this branch.
      if (!isFirstPiece || !isXmlError(error) || CODES_OF_OTHER_TROUBLE.includes(error.code)) {
        const isOvertaken = !isFirstPiece && isXmlError(error) && error.code === BEYOND_THE_END
        return { ...logFailure('XML connector FETCH', error), isOvertaken }
      }
      const confirmMissing = () => this.#expectRefusal(error)
      return { succeeded: false, error, isMissing: true, confirmMissing }
    }
  }

  put({ fileChunksArray: chunks, fileSize }: ChunkedZip): Promise<StorageResult> {
    return putUnitFile(this.#url, this.#user, chunks, this.#filename, fileSize, READ_TIME_LIMIT_MS)
  }

  async delete(): Promise<StorageResult> {
    const { user, password } = this.#user
    const attributes = { filename: this.#filename, directory: DIRECTORY }
    try {
      await sendXmlCommand({
        url: this.#url,
        attributes: { user, password, action: XmlAction.DELETE_FFS_FILES },
        items: [{ tag: XmlTag.FILE, attributes }],
      })
      return { succeeded: true }
    } catch (error) {
      return logFailure('XML connector DELETE', error)
    }
  }

  #readPiece(offset: number, answerLimitMs?: number) {
    const { user, password } = this.#user
    const place = { filename: this.#filename, directory: DIRECTORY, offset, access_area: DIRECTORY }
    const attributes = { user, password, ...place }
    return requestFilePiece(this.#url, attributes, WHOLE_FILE_TIME_LIMIT_MS, answerLimitMs)
  }

  /**
   * Resolves only if the unit refuses the first piece again with the same code. In
   * `ViewStorage.update` a rejection here prevents the write.
   */
  async #expectRefusal({ code }: XmlError) {
    try {
      await this.#readPiece(0)
    } catch (error) {
      // Not ===: a refusal may come without a number.
      if (isXmlError(error) && Object.is(error.code, code)) return
      // Another error leaves open whether the file exists, so it must not pass for a confirmation.
      throw error
    }
    // The piece could be read, so there is a file after all, and a write would replace views that
    // were never loaded.
    throw new Error('t5011')
  }
}
