/*
 * Chooses the reader of a local graphic by the unit's generation and turns a failure into
 * translated text. The second function gives the same result under the field names of
 * `GraphicFileContent`.
 */
import type { Translate } from '@/lib/text'
import type { UnitRecord } from '../../site/unitRecord'
import {
  type GraphicFileContent,
  type ParsedGraphicFile,
  parseCheckedVz2File,
  toFileContent,
} from './containers'
import { parseVizFile } from './viz'

type Unit = Pick<UnitRecord, 'unit_addr'> | null | undefined

interface ReadFile {
  fileContent: { b64: string }
}

/** A `.vz2` for the newer units, else a `.viz`. Fails with a translated text. */
export function parseLocalGraphicFile(
  base64: string,
  isNewer: boolean,
  t: Translate,
  unit?: Unit,
): ParsedGraphicFile {
  // `unit` counts only here: the labels of a `.vz2` go to the current unit, whatever the caller
  // passes.
  if (!isNewer) return parseVizFile(base64, t, unit)
  try {
    return parseCheckedVz2File(base64)
  } catch (cause) {
    throw new Error(t('t3635'), { cause })
  }
}

export function parseLocalGraphicContent(
  read: ReadFile & { isHM60A: boolean; unit: Unit; t: Translate },
): GraphicFileContent {
  return toFileContent(parseLocalGraphicFile(read.fileContent.b64, read.isHM60A, read.t, read.unit))
}
