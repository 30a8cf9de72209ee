import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs'

/** In points, from the top left corner of the page to the start of the text's base line. */
interface PlacedText {
  text: string
  x: number
  y: number
  width: number
}

export interface PdfPage {
  width: number
  height: number
  /** In the order of their drawing. */
  texts: PlacedText[]
  /** From top to bottom, each with its texts from left to right, joined by one blank. */
  lines: string[]
  /** In pixels. */
  images: { width: number; height: number }[]
  /** The colour of each filled shape and text, as "#rrggbb". */
  fills: string[]
}

/** Texts of one line can differ in size and font, and so a little in their base line. */
const LINE_TOLERANCE = 3
/** Less than the narrowest blank. */
const TOUCHING = 0.5

/** Reads a PDF back with a reader that shares no code with the program's writer. */
export async function readPdf(file: Uint8Array): Promise<PdfPage[]> {
  const document = await getDocument({ data: new Uint8Array(file), verbosity: 0 }).promise
  try {
    const pages: PdfPage[] = []
    for (let number = 1; number <= document.numPages; number++) {
      const page = await document.getPage(number)
      const { width, height } = page.getViewport({ scale: 1 })
      const pieces = (await page.getTextContent()).items.flatMap((item) => {
        if (!('str' in item) || !item.str.trim()) return []
        const [, , , , x, y] = item.transform
        return { text: item.str, x, y: height - y, width: item.width }
      })
      const texts = joinTouching(pieces)
      const { fnArray, argsArray } = await page.getOperatorList()
      const argumentsOf = (wanted: number) => argsArray.filter((_, at) => fnArray[at] === wanted)
      const images = argumentsOf(OPS.paintImageXObject).map(([, width, height]) => ({
        width,
        height,
      }))
      const fills = argumentsOf(OPS.setFillRGBColor).map(([color]) => color)
      pages.push({ width, height, texts, lines: toLines(texts), images, fills })
    }
    return pages
  } finally {
    await document.destroy()
  }
}

/** A word comes in pieces where its letters are taken from several fonts. */
function joinTouching(pieces: PlacedText[]): PlacedText[] {
  const texts: PlacedText[] = []
  for (const piece of pieces) {
    const last = texts.at(-1)
    if (last && Math.hypot(last.x + last.width - piece.x, last.y - piece.y) < TOUCHING) {
      last.text += piece.text
      last.width += piece.width
    } else texts.push({ ...piece })
  }
  return texts
}

function toLines(texts: PlacedText[]): string[] {
  const lines: { y: number; texts: PlacedText[] }[] = []
  for (const text of texts.toSorted((a, b) => a.y - b.y)) {
    const line = lines.at(-1)
    if (line && text.y - line.y < LINE_TOLERANCE) line.texts.push(text)
    else lines.push({ y: text.y, texts: [text] })
  }
  return lines.map(({ texts }) =>
    texts
      .sort((a, b) => a.x - b.x)
      .map(({ text }) => text.trim())
      .join(' '),
  )
}
