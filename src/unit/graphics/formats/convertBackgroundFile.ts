import { bytesToBase64 } from '@/lib/base64'
import type { Translate } from '@/lib/text'
import { isBmpFile, isPngFile, isVizFile, isVz2File } from './backgroundFiles'
import { convertBmpToViz } from './bmp'
import { buildFlpFile, buildVz2File } from './containers'

/** The Base64 text of the unit's file for a chosen background; nothing for a kind that no unit takes. */
export function convertBackgroundFile(
  file: { name: string },
  bytes: Uint8Array,
  t: Translate,
  forLocalGraphic = false,
): string | undefined {
  if (isPngFile(file)) return forLocalGraphic ? buildVz2File(bytes) : buildFlpFile(bytes)
  if (isBmpFile(file)) return convertBmpToViz(bytes, t)
  return isVz2File(file) || isVizFile(file) ? bytesToBase64(bytes) : undefined
}
