import type { TFunction } from 'i18next'
import { readFileAsDataUrl } from '@/lib/base64'
import { ViewKind } from '@/unit/graphics/constants'
import {
  fitsBackgroundLimits,
  getAcceptedImageTypes,
  getBackgroundLimits,
  hasAcceptedExtension,
  isVizFile,
  isVz2File,
  MAX_UNIT_GRAPHIC_FILE_BYTES,
} from '@/unit/graphics/formats/backgroundFiles'

export const SVG_IMAGE_TYPE = 'image/svg+xml'

interface ReadBackground {
  base64: string
  width: number
  height: number
}

export interface BackgroundCheck {
  /** Why the file cannot be taken for this kind of view, translated. */
  refusal?: string
  /** Whether the unit's own display can show all of it. Only a local view depends on that. */
  isWithinLimits: boolean
}

export async function checkBackgroundFile(
  file: File,
  kind: ViewKind,
  isNewer: boolean,
  t: TFunction,
): Promise<BackgroundCheck> {
  const refuse = (refusal: string) => ({ refusal, isWithinLimits: false })
  const supportedFileFormats = getAcceptedImageTypes(kind, isNewer)

  const goesToUnit = kind !== ViewKind.REMOTE_VIEW_CLOUD
  if (goesToUnit && file.size > MAX_UNIT_GRAPHIC_FILE_BYTES) return refuse(t('t3881'))
  // Cameras write ".JPG", but a unit tells its files apart by small letters.
  const name = goesToUnit ? file.name : file.name.toLowerCase()
  if (!hasAcceptedExtension({ name }, supportedFileFormats)) {
    return refuse(t('t3579', { supportedFileFormats }))
  }
  if (isVz2File(file) || isVizFile(file)) return { isWithinLimits: true }

  const picture = await measureImage(file).catch(() => undefined)
  if (!picture) return refuse(t('t4721'))
  const isWithinLimits = fitsBackgroundLimits(isNewer, picture.width, picture.height)
  if (isWithinLimits || kind !== ViewKind.LOCAL_VIEW) return { isWithinLimits }
  return refuse(t('t3580', getBackgroundLimits(isNewer)))
}

export async function readFileBytes(file: Blob): Promise<Uint8Array<ArrayBuffer>> {
  return new Uint8Array(await file.arrayBuffer())
}

/** `base64` is a data address. Fails for a file that the browser cannot decode as a picture. */
export async function readImageWithSize(file: Blob): Promise<ReadBackground> {
  const size = await measureImage(file)
  return { base64: await readFileAsDataUrl(file), ...size }
}

/** An element that has held a file of megabytes stops the page when the browser clears it away. */
async function measureImage(file: Blob) {
  const bitmap = await createImageBitmap(file).catch(() => undefined)
  if (!bitmap) return measureInElement(file)
  const { width, height } = bitmap
  bitmap.close()
  return { width, height }
}

/** It also takes an SVG, and a photograph whose last bytes are missing. */
async function measureInElement(file: Blob) {
  const image = new Image()
  image.src = URL.createObjectURL(file)
  try {
    await image.decode()
    const { naturalWidth: width, naturalHeight: height } = image
    return (await readViewBoxSize(file)) ?? { width, height }
  } finally {
    URL.revokeObjectURL(image.src)
  }
}

/** Of an SVG that states neither width nor height: each browser makes up a small size for it. */
async function readViewBoxSize(file: Blob) {
  if (file.type !== SVG_IMAGE_TYPE) return undefined
  const content = new DOMParser().parseFromString(await file.text(), SVG_IMAGE_TYPE)
  const root = content.documentElement
  if (!(root instanceof SVGSVGElement) || !root.hasAttribute('viewBox')) return undefined

  // A side that is not stated counts as 100%.
  const isStated = [root.width, root.height].some(
    ({ baseVal }) => baseVal.unitType !== SVGLength.SVG_LENGTHTYPE_PERCENTAGE,
  )
  const { baseVal: box } = root.viewBox
  const [width, height] = [Math.round(box.width), Math.round(box.height)]
  return isStated || width < 1 || height < 1 ? undefined : { width, height }
}
