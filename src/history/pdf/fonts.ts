import { Font } from '@react-pdf/renderer'
import type { PDF_FONT_URLS } from '@/runtime/settings/pdfFonts'

export interface FontChoice {
  fontUrls: typeof PDF_FONT_URLS
  usesCjkFont: boolean
}

/** For every page's `fontFamily`. The Chinese file lacks letters such as Ł and ř, so one follows. */
export const PDF_FONT = ['Noto', 'Noto fallback']

/** A name never gets a hyphen. Chinese has no blanks, and a long word would run over the next cell. */
const UNBROKEN_PIECE = /\p{Ideographic}|\P{Ideographic}{1,20}/gu

/** One face serves every weight: the writer takes the nearest, and would embed a file for each. */
export function registerFonts({ fontUrls, usesCjkFont }: FontChoice) {
  Font.register({ family: 'Noto', src: usesCjkFont ? fontUrls.notoCjk : fontUrls.noto })
  // A built-in font costs no request.
  Font.register({ family: 'Noto fallback', src: usesCjkFont ? fontUrls.noto : 'Helvetica' })
  Font.register({ family: 'Roboto', src: fontUrls.roboto })
  Font.registerHyphenationCallback((word) =>
    (word.match(UNBROKEN_PIECE) ?? [word]).map((string) => ({ string, hyphen: null })),
  )
}
