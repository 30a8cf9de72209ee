import { ViewKind } from '../constants'

/** In pixels. A `.viz` picture has exactly its size. */
export const BackgroundImageLimits = {
  Vz2MaxWidthPx: 800,
  Vz2MaxHeightPx: 450,
  VizMaxWidthPx: 792,
  VizMaxHeightPx: 548,
} as const

/** Of a background that goes to a unit; a view of the storage takes any size. */
export const MAX_UNIT_GRAPHIC_FILE_BYTES = 1_048_576

type NamedFile = { name?: string } | null | undefined

export function getAcceptedImageTypes(kind: ViewKind | undefined, isNewer: boolean): string {
  if (kind === ViewKind.REMOTE_VIEW_CLOUD) return '.png,.jpg,.jpeg,.gif,.svg'
  if (kind === ViewKind.REMOTE_VIEW_SM) return '.png'
  return isNewer ? '.png,.vz2' : '.bmp,.viz'
}

/** `accepted` is a list with commas. Capitals count: ".PNG" is not ".png". */
export function hasAcceptedExtension(file: NamedFile, accepted: string | undefined): boolean {
  const name = file?.name
  if (!name || !accepted) return false
  return accepted.split(',').some((extension) => name.endsWith(extension.trim()))
}

export const isVz2File = (file: NamedFile) => hasAcceptedExtension(file, '.vz2')
export const isVizFile = (file: NamedFile) => hasAcceptedExtension(file, '.viz')
export const isBmpFile = (file: NamedFile) => hasAcceptedExtension(file, '.bmp')
export const isPngFile = (file: NamedFile) => hasAcceptedExtension(file, '.png')

export function getBackgroundLimits(isNewer: boolean) {
  const limits = BackgroundImageLimits
  return isNewer
    ? { maxWidthAllowed: limits.Vz2MaxWidthPx, maxHeightAllowed: limits.Vz2MaxHeightPx }
    : { maxWidthAllowed: limits.VizMaxWidthPx, maxHeightAllowed: limits.VizMaxHeightPx }
}

export function fitsBackgroundLimits(isNewer: boolean, width: number, height: number): boolean {
  const { maxWidthAllowed, maxHeightAllowed } = getBackgroundLimits(isNewer)
  return width <= maxWidthAllowed && height <= maxHeightAllowed
}
