import { readFileAsDataUrl } from '@/lib/base64'
import { timedFetch } from '../../wire/timedFetch'
import { readDrawing, writeDrawing } from './drawing'
import { appendStyle, toShortDataUrl } from './styles'

/** Beside the page, and named without a path, so it is found from a sub-folder and from a file. */
const STUB_PICTURE = 'scada-view-image-extractor-stub-img.png'
const STUB_SIZE = 'imageWidth=210;imageHeight=30;'
const IMAGE_ENTRY = /(?<=^|;)image=(https?:\/\/[^;]*);?/g

/** The drawing with every picture from the web held inline; a missing one becomes a mark. */
export async function inlineImages(xml: string): Promise<string> {
  const drawing = readDrawing(xml)
  for (const { attributes } of drawing.cells) {
    if (attributes.style) attributes.style = await inlineImage(attributes.style)
  }
  return writeDrawing(drawing)
}

async function inlineImage(style: string): Promise<string> {
  const [entry] = style.matchAll(IMAGE_ENTRY)
  if (!entry?.[1]) return style

  const picture = await fetchImageDataUrl(entry[1])
  const dataUrl = picture ?? (await fetchImageDataUrl(new URL(STUB_PICTURE, location.href).href))
  if (!dataUrl) return style
  const inlined = style.replace(IMAGE_ENTRY, () => `image=${toShortDataUrl(dataUrl)};`)
  return picture ? inlined : appendStyle(inlined, STUB_SIZE)
}

/** Whatever the address answers, an error page too. Never fails. */
export async function fetchImageDataUrl(url: string): Promise<string | null> {
  let step = 'FETCH'
  try {
    return await timedFetch(url, async (response) => {
      step = 'READ FILE'
      return readFileAsDataUrl(await response.blob())
    })
  } catch (error) {
    console.warn(`XML Image extractor ${step} error: ${(error as Error).message}`)
    return null
  }
}
