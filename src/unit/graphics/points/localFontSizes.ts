import {
  LOCAL_FONT_LARGE,
  LOCAL_FONT_LARGE_HM60A,
  LOCAL_FONT_SMALL,
  LOCAL_FONT_SMALL_HM60A,
} from '../constants'

type SizesByCode = readonly [ofCode0: string, ofCode1: string]

const ON_NEWER_UNITS: SizesByCode = [LOCAL_FONT_SMALL_HM60A, LOCAL_FONT_LARGE_HM60A]

/** The two editors read the codes of older units the opposite way, and stored files rely on each. */
const ON_OLDER_UNITS = {
  nodeGraph: [LOCAL_FONT_SMALL, LOCAL_FONT_LARGE],
  canvas: [LOCAL_FONT_LARGE, LOCAL_FONT_SMALL],
} as const satisfies Record<string, SizesByCode>

/** What the `iSize` of a local graphic's record stands for. */
export function getLocalFontSizes(
  editor: keyof typeof ON_OLDER_UNITS,
  isHM60A: boolean,
): SizesByCode {
  return isHM60A ? ON_NEWER_UNITS : ON_OLDER_UNITS[editor]
}
