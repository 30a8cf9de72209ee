// New graphic files on the login unit. A write replaces what has its name, so each reads the listing first.
import { base64ByteLength } from '@/lib/base64'
import { inTurn } from '@/lib/inTurn'
import { uploadFileChunks } from '../../files/upload'
import type { LoginUser } from '../../session/user'
import type { UnitRecord } from '../../site/unitRecord'
import {
  GRAPHICS_ACCESS_AREA,
  MAX_LOCAL_VIEWS,
  UNIT_VIEW_FILE_PATTERN,
  UNIT_VIEW_FILE_PREFIX,
} from '../constants'
import { withFreshListing } from '../vizFiles'
import { GRAPHIC_PIECE_TIME_LIMIT_MS, readUnitFileChunked, splitBase64 } from './graphicFiles'
import { nextLocalViewFileName } from './localFiles'
import { readUnitViewNames } from './unitViewList'

const NO_FREE_PLACE = 't3576'

/** Nothing when the unit holds all the files that it can. */
export function nextUnitViewFileName(names: readonly string[]): string | undefined {
  if (names.length >= MAX_LOCAL_VIEWS) return undefined
  const taken = names.map((name) => Number(UNIT_VIEW_FILE_PATTERN.exec(name)?.[1]))
  let number = 1
  while (taken.includes(number)) number += 1
  return `${UNIT_VIEW_FILE_PREFIX}${number}.flp`
}

/** One at a time, or two would find the same name free. */
export function createUnitViewFile(url: string, user: LoginUser, base64: string): Promise<void> {
  return inTurn(user, async () => {
    const name = nextUnitViewFileName(await readUnitViewNames(url, user))
    if (!name) throw new Error(NO_FREE_PLACE)
    await upload(url, user, `${GRAPHICS_ACCESS_AREA}/${name}`, base64)
  })
}

export async function duplicateUnitViewFile(url: string, user: LoginUser, filename: string) {
  const { b64 } = await readUnitFileChunked([user, url, filename])
  await createUnitViewFile(url, user, b64)
}

/** The unit shows it only after a restart. */
export function createLocalGraphicFile(
  { url, user, loginUnit }: { url: string; user: LoginUser; loginUnit: UnitRecord },
  base64: string,
  onProgress: (percent: number) => void,
) {
  return withFreshListing(url, user, async (list) => {
    const name = nextLocalViewFileName(list, loginUnit)
    if (!name) throw new Error(NO_FREE_PLACE)
    await upload(url, user, name, base64, onProgress)
  })
}

function upload(
  url: string,
  user: LoginUser,
  path: string,
  base64: string,
  onProgress?: (percent: number) => void,
) {
  const chunks = splitBase64(base64, path.endsWith('.viz'))
  const report = (index: number) => onProgress?.(((index - 1) / chunks.length) * 100)
  const size = base64ByteLength(base64)
  return uploadFileChunks(url, user, chunks, path, size, report, GRAPHIC_PIECE_TIME_LIMIT_MS)
}
