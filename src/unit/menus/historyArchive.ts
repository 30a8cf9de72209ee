import { toArray } from '@/lib/lists'
import { saveBase64FilesAsZip } from '@/lib/saveZip'
import { base64Of, type FileChunkReply, parseNextOffset } from '../files/download'
import { getHistoryArchiveFileName } from '../history/archiveFileName'
import type { LoginUser } from '../session/user'
import type { UnitRecord } from '../site/unitRecord'
import { sendXmlCommand } from '../wire/command'
import type { XmlRecord } from '../wire/parseXml'
import { textOf, toRecord } from '../wire/reply'
import { TRANSFER_TIME_LIMIT_MS } from '../wire/timeLimit'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'

interface ArchiveFile {
  /** The file's name. */
  _?: string
  access_area?: string
}

/** Saves the files that a write's reply names as one zip. A failure keeps its cause. */
export async function downloadHistoryArchive([archive_files, user, url, unit, translate]: readonly [
  archiveFiles: XmlRecord[string],
  user: LoginUser | null,
  url: string,
  unit: UnitRecord,
  translate: (key: string) => string,
]): Promise<void> {
  const files = toRecord<{ archive_files?: { file?: ArchiveFile[] } }>(
    { archive_files },
    { archive_files: { file: [{}] } },
  ).archive_files?.file
  if (!files?.length) return

  try {
    const contents = []
    for (const file of files) contents.push({ b64: await fetchHistoryArchiveFile(file, user, url) })
    const names = files.map((file) => file._ ?? '')
    await saveBase64FilesAsZip(names, contents, getHistoryArchiveFileName(unit))
  } catch (cause) {
    throw new Error(translate('t3808'), { cause })
  }
}

/** The file as Base64 text. */
async function fetchHistoryArchiveFile(file: ArchiveFile, user: LoginUser | null, url: string) {
  let base64 = ''
  for (let offset = 0; ; ) {
    const reply = await sendXmlCommand<FileChunkReply>({
      url,
      attributes: {
        user: user?.user,
        password: user?.password,
        offset,
        access_area: file.access_area,
        filename: file._,
        ...CLIENT_MARKS,
        action: XmlAction.GET_FILE,
      },
      cfg: { timeLimitMs: TRANSFER_TIME_LIMIT_MS },
    })
    base64 += base64Of(reply)
    if (textOf(reply.done) === '1') return base64

    const next = parseNextOffset(textOf(toArray(reply.offset)[1]), offset)
    // Pieces read twice would spoil the file, and might never end.
    if (next < offset) throw new Error('The unit went back within the file')
    offset = next
  }
}
