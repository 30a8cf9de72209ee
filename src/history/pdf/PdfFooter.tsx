import { Text, View } from '@react-pdf/renderer'
import { PDF_COLORS } from './pdfColors'

export interface PageNumbers {
  pageNumber: number
  totalPages: number
}

interface PdfFooterItem {
  text: (numbers: PageNumbers) => string
  style: ({ left: number } | { right: number }) & { fontFamily?: string }
}

/** What a page leaves free at its foot, so that no row comes to lie under the footer. */
export const FOOTER_HEIGHT = 32

interface PdfFooterProps {
  items: PdfFooterItem[]
  /** Where they are known beforehand. To fill them in itself, the writer lays each page out anew. */
  numbers?: PageNumbers
}

export function PdfFooter({ items, numbers }: PdfFooterProps) {
  return (
    <View fixed style={{ position: 'absolute', left: 0, right: 0, bottom: 10, height: 14 }}>
      {items.map(({ text, style }, place) => (
        <Text
          key={place}
          style={{ position: 'absolute', fontSize: 8, color: PDF_COLORS.secondaryText, ...style }}
          {...(numbers ? { children: text(numbers) } : { render: text })}
        />
      ))}
    </View>
  )
}
