// The floor plans of the unit's older interface: ".flp" files, grouped by ".dpj" projects.
import { withRetries } from '../../devices/dataPoints'
import { readFileInPieces, requestFilePiece, type UnitFile } from '../../files/download'
import { readUnitDirectory } from '../../files/unitFiles'
import { credentialsOf, type LoginUser } from '../../session/user'
import { sendXmlCommand } from '../../wire/command'
import { toRecord } from '../../wire/reply'
import { XmlAction } from '../../wire/vocabulary'
import { GRAPHIC_PIECE_TIME_LIMIT_MS } from '../files/graphicFiles'
import { readVizFiles } from '../vizFiles'

interface ProjectList {
  dpj_files?: { dpj_file?: string }[]
}

/** The names of the unit's projects. */
export async function readDpjFiles(url: string, user: LoginUser | null): Promise<string[]> {
  const reply = await sendXmlCommand({
    url,
    attributes: { ...credentialsOf(user), action: XmlAction.READ_DPJ_FILE },
  })
  const { dpj_files = [] } = toRecord<ProjectList>(reply, { dpj_files: [{}] })
  return dpj_files.flatMap(({ dpj_file }) => dpj_file || [])
}

/** One piece of a plan. Only the latest software takes the `raw` name, without its folder. */
export function readGraphicHtmlFile(
  url: string,
  user: LoginUser | null,
  name: string,
  offset: string | number,
  raw: boolean,
) {
  const place = { filename: raw ? name : `html/${name}`, offset, access_area: 'user_html' }
  const attributes = { ...credentialsOf(user), ...place }
  return withRetries(() => requestFilePiece(url, attributes, GRAPHIC_PIECE_TIME_LIMIT_MS))
}

export function readEdfAreaFile(
  user: LoginUser | null,
  url: string,
  filename: string,
): Promise<UnitFile | null> {
  return readFileInPieces(({ offsetText: offset }) =>
    requestFilePiece(url, { ...credentialsOf(user), filename, offset, access_area: 'ramdisk_edf' }),
  )
}

/** A unit has two lists of its plans, and either may lack some. */
export async function findFlpFiles(url: string, user: LoginUser | null) {
  const entries = await readUnitDirectory([url, user, 'html'])
  if (entries.length === 0) return []
  const listed = entries.flatMap(({ filename, _ }) => filename || _ || [])

  const { flp_files, total_flp_files = '' } = await readVizFiles(url, user)
  if (Number.parseInt(total_flp_files, 10) <= 0) return []
  const names = new Set([...listed.filter((name) => /\.flp$/i.test(name)), ...flp_files.file])
  return [...names].map((filename) => ({ filename }))
}
