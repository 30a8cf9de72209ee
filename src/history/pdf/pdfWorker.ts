import '@/lib/olderBrowsers'
import { pdf } from '@react-pdf/renderer'
import { type ComponentType, createElement } from 'react'
import { DOCUMENTS, type PdfName } from './documents'
import { type FontChoice, registerFonts } from './fonts'

export interface PdfOrder extends FontChoice {
  name: PdfName
  data: object
}

export type PdfOutcome = Blob | { failure: string }

addEventListener('message', async ({ data: order }: MessageEvent<PdfOrder>) => {
  const outcome: PdfOutcome = await write(order).catch((error) => ({ failure: String(error) }))
  postMessage(outcome)
})

async function write({ name, data, ...fontChoice }: PdfOrder) {
  registerFonts(fontChoice)
  return pdf(createElement(DOCUMENTS[name] as ComponentType<object>, data)).toBlob()
}
