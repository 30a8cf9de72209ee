import { inTurn } from '@/lib/inTurn'
import { toArray } from '@/lib/lists'
import { credentialsOf, type LoginUser } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import type { XmlRecord } from '../wire/parseXml'
import { textOf } from '../wire/reply'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'

/** The names of a unit's graphic files, in the unit's order. */
export interface LocalGraphicsList {
  /** The local graphics, and their number as a text. */
  files: { file: string[] }
  total_files?: string
  /** The unit's own number of each local graphic, by its name. */
  vizindex: Partial<Record<string, string>>
  /** The views of the unit's older interface. */
  flp_files: { file: string[] }
  total_flp_files?: string
}

export async function readVizFiles(
  url: string,
  user: LoginUser | null,
): Promise<LocalGraphicsList> {
  const reply = await sendXmlCommand({
    url,
    attributes: { ...credentialsOf(user), action: XmlAction.READ_VIZ_FILE, ...CLIENT_MARKS },
  })
  const [file, total_files] = [namesIn(reply.files), textOf(reply.total_files)]
  // Taken for "none", such a reply would have the next new graphic replace the first.
  if (file.length === 0 && Number(total_files) > 0) throw new Error('t4831')
  return {
    files: { file },
    total_files,
    vizindex: Object.fromEntries(
      filesIn(reply.files).flatMap((file) =>
        typeof file === 'string' ? [] : [[textOf(file), textOf(file.vizindex)]],
      ),
    ),
    flp_files: { file: namesIn(reply.flp_files) },
    total_flp_files: textOf(reply.total_flp_files),
  }
}

/**
 * For a write that needs a free name, since it replaces what has that name. One at a time: an import
 * that has run out of time may still be writing.
 */
export function withFreshListing<Result>(
  url: string,
  user: LoginUser | null,
  write: (list: LocalGraphicsList) => Promise<Result>,
): Promise<Result> {
  return inTurn(user ?? {}, async () => {
    const list = await readVizFiles(url, user)
    // A file that is counted but not named could have any of the names.
    if (Number(list.total_files) > list.files.file.length) throw new Error('t3818')
    return write(list)
  })
}

function filesIn(lists: XmlRecord[string]) {
  return toArray(lists).flatMap((list) => (typeof list === 'string' ? [] : toArray(list.file)))
}

function namesIn(lists: XmlRecord[string]): string[] {
  return filesIn(lists).flatMap((file) => textOf(file) || [])
}
