import { withTimeout } from '@/lib/withTimeout'
import { PDF_FONT_URLS } from '@/runtime/settings/pdfFonts'
import type { PdfData, PdfName } from './documents'
import { needsCjkFont } from './needsCjkFont'
import type { PdfOrder, PdfOutcome } from './pdfWorker'

/** Room for the Chinese font to come over a shop's slow line. */
const TIME_LIMIT_MS = 5 * 60_000

/**
 * Makes a document of `documents.ts`. Each gets a worker of its own: the writer holds its thread
 * for seconds, and it keeps for good the first font that was registered under a name.
 */
export async function renderPdf<Name extends PdfName>(
  name: Name,
  data: PdfData<Name>,
  language: string | undefined,
): Promise<Blob> {
  const order: PdfOrder = {
    name,
    data,
    fontUrls: PDF_FONT_URLS,
    usesCjkFont: needsCjkFont(language, data),
  }
  const worker = new Worker(new URL('./pdfWorker.ts', import.meta.url), { type: 'module' })
  const made = new Promise<Blob>((resolve, reject) => {
    worker.onmessage = ({ data: outcome }: MessageEvent<PdfOutcome>) =>
      outcome instanceof Blob ? resolve(outcome) : reject(new Error(outcome.failure))
    worker.onerror = (event) => {
      event.preventDefault()
      reject(new Error(event.message ?? 'The PDF writer could not be loaded'))
    }
    worker.postMessage(order)
  })
  try {
    return await withTimeout(made, TIME_LIMIT_MS, 'The PDF writer did not finish')
  } finally {
    worker.terminate()
  }
}
