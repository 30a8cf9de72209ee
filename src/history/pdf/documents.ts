import type { ComponentProps } from 'react'
import { HistoryPdfDocument } from '../export/HistoryPdfDocument'
import { HaccpPdfDocument } from '../reports/haccp/HaccpPdfDocument'
import { PdfListDocument } from './PdfListDocument'

/**
 * What `renderPdf` can make. This runs in the worker: a document's props are plain data, with
 * every text already translated, and the page imports only types from its file.
 */
export const DOCUMENTS = {
  haccp: HaccpPdfDocument,
  history: HistoryPdfDocument,
  list: PdfListDocument,
}

export type PdfName = keyof typeof DOCUMENTS
export type PdfData<Name extends PdfName> = ComponentProps<(typeof DOCUMENTS)[Name]>
