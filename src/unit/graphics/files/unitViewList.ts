import { binaryStringToText, decodeBase64 } from '@/lib/base64'
import type { LoginUser } from '../../session/user'
import { READ_TIME_LIMIT_MS } from '../../wire/timeLimit'
import { LIST_DIRECTORY_FILE, ViewSource } from '../constants'
import { readUnitFileChunked } from './graphicFiles'

/** A view file of the unit as the lists show it, before it is read. */
export interface UnitViewEntry {
  id: string
  name: string
  xml: ''
  source: ViewSource.SM_View
}

/** From this package version on, a viewer can count on the listing. */
export const MIN_UNIT_VIEW_SOFTWARE_VERSION = '4.2.0'

const LISTING_HEADER_LINES = 2

export async function readUnitViewNames(url: string, user: LoginUser): Promise<string[]> {
  // A few lines, and the lists of views wait for them.
  const read = [user, url, LIST_DIRECTORY_FILE] as const
  const { b64 } = await readUnitFileChunked(read, READ_TIME_LIMIT_MS)
  const lines = binaryStringToText(decodeBase64(b64)).split('\n')
  return lines.flatMap((line) => line.trim() || []).slice(LISTING_HEADER_LINES)
}

export function toUnitViewEntries(names: readonly string[]): UnitViewEntry[] {
  return names.map((name, position) => ({
    id: `${name}-${position + 1}`,
    name,
    xml: '',
    source: ViewSource.SM_View,
  }))
}

/** The name in the id of a listed file. It may hold "-" itself: cut there, it would name another file. */
export function withoutListPlace(id: string): string {
  return id.replace(/-\d+$/, '')
}
