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
  return {
    files: { file: namesIn(reply.files) },
    total_files: textOf(reply.total_files),
    flp_files: { file: namesIn(reply.flp_files) },
    total_flp_files: textOf(reply.total_flp_files),
  }
}

function namesIn(lists: XmlRecord[string]): string[] {
  return toArray(lists)
    .flatMap((list) => (typeof list === 'string' ? [] : toArray(list.file)))
    .flatMap((file) => textOf(file) || [])
}
