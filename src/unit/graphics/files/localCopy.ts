// The steps of duplicating a local graphic.
import { base64ByteLength } from '@/lib/base64'
import type { Translate } from '@/lib/text'
import type { UnitFile } from '../../files/download'
import { getUnitFileBase64 } from '../../files/unitFiles'
import { sendChunks, splitEvenly } from '../../files/upload'
import { credentialsOf, type LoginUser } from '../../session/user'
import { XmlAction } from '../../wire/vocabulary'
import { wrapFailure } from '../../wire/xmlError'
import type { StorageResult } from '../storage/connector'
import { GRAPHIC_PIECE_TIME_LIMIT_MS, putUnitFile, splitBase64 } from './graphicFiles'

/**
 * Both uploads below take this tuple. The content is a whole `UnitFile` for one and bare Base64
 * for the other.
 */
type Upload<Content> = readonly [
  user: LoginUser | null,
  url: string,
  filename: string,
  content: Content,
  t: Translate,
]

export function readLocalGraphicFile(
  user: LoginUser,
  url: string,
  filename: string,
  isInUserArea: boolean,
  t: Translate,
): Promise<UnitFile> {
  return asCopyStep(t, () =>
    getUnitFileBase64([user, url, filename, isInUserArea], GRAPHIC_PIECE_TIME_LIMIT_MS),
  )
}

/** For the units before G09, which take the sizes back as they gave them. */
export function uploadLocalGraphic([user, url, filename, file, t]: Upload<UnitFile>) {
  return asCopyStep(t, async () => {
    // The unit's own numbers win, and the defaults fill in only what is undefined. `size` counts
    // Base64 characters and `offset` decoded bytes: for `AAAA` they are 4 and 3.
    const { b64, size = b64.length, offset = base64ByteLength(b64) } = file
    const command = { ...credentialsOf(user), action: XmlAction.LOAD_FILE, filename, size, offset }
    // The place of a piece is spread last, so it overrides a command attribute of the same name.
    const attributesOf = (place: object) => ({ ...command, ...place })
    await sendChunks({
      url,
      chunks: splitEvenly(b64),
      attributesOf,
      timeLimitMs: GRAPHIC_PIECE_TIME_LIMIT_MS,
    })
    return true
  })
}

/** Fails only for a text that is not Base64: the result tells how the sending went. */
export function uploadLocalVz2File(upload: Upload<string>): Promise<StorageResult> {
  const [user, url, filename, base64, t] = upload
  // `base64ByteLength` runs inside the step, so that its failure for a bad text gets the message
  // of a failed copy too. `putUnitFile` itself does not reject: callers must look at `error` in
  // the result.
  return asCopyStep(t, () =>
    putUnitFile(url, user, splitBase64(base64, false), filename, base64ByteLength(base64)),
  )
}

async function asCopyStep<Result>(t: Translate, step: () => Promise<Result>) {
  try {
    // The `await` is needed: a promise returned without it would reject outside this `try`, and
    // the failure would keep its own message.
    return await step()
  } catch (cause) {
    throw wrapFailure(cause, t('t3537'))
  }
}
