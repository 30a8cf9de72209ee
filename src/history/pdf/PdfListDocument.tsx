import { Document, Page, StyleSheet, Text, View } from '@react-pdf/renderer'
import { chunkArray } from '@/lib/lists'
import { PDF_FONT } from './fonts'
import { FOOTER_HEIGHT, type PageNumbers, PdfFooter } from './PdfFooter'
import { PDF_COLORS, PDF_RULE } from './pdfColors'

interface PdfListDocumentProps {
  /** Stands above the table on every page. */
  title?: string
  /** A column without a width, such as "15%", takes an equal share. */
  columns: { title: string; width?: string }[]
  /** Pages of rows of cells. What does not fit its page runs on to a further one. */
  pages: string[][][]
  footerFont?: 'Roboto'
}

/** A row is never split, so it must fit a page even when each of its lines is broken in two. */
const MOST_LINES_OF_A_ROW = 28

/** A plain table on A4 landscape, under a repeated header row and over the page numbers. */
export function PdfListDocument({ title, columns, pages, footerFont }: PdfListDocumentProps) {
  const drawCells = (texts: string[], color: string) =>
    columns.map(({ width }, column) => (
      <View key={column} style={[styles.cell, width ? { width } : { flex: 1 }]}>
        <Text style={[styles.text, { color }]}>{texts[column]}</Text>
      </View>
    ))
  const titles = columns.map((column) => column.title)
  const numbers = {
    text: ({ pageNumber, totalPages }: PageNumbers) => `Page ${pageNumber} of ${totalPages}`,
    style: { right: 20, ...(footerFont && { fontFamily: footerFont }) },
  }

  return (
    <Document title={title}>
      {pages.map((rows, page) => (
        <Page key={page} size="A4" orientation="landscape" style={styles.page}>
          {title && (
            <Text fixed style={styles.title}>
              {title}
            </Text>
          )}
          <View fixed style={[styles.row, styles.header]}>
            {drawCells(titles, PDF_COLORS.text)}
          </View>
          {rows.flatMap(splitTallRow).map((cells, row) => (
            <View key={row} wrap={false} style={styles.row}>
              {drawCells(cells, PDF_COLORS.secondaryText)}
            </View>
          ))}
          <PdfFooter items={[numbers]} />
        </Page>
      ))}
    </Document>
  )
}

/** The cells that end in the first part are repeated, so that each part tells what it is about. */
function splitTallRow(cells: string[]): string[][] {
  const parts = cells.map((cell) => chunkArray(cell.split('\n'), MOST_LINES_OF_A_ROW))
  const length = Math.max(1, ...parts.map((part) => part.length))
  return Array.from({ length }, (_, index) =>
    parts.map((part) => part[part.length > 1 ? index : 0]?.join('\n') ?? ''),
  )
}

// A row of one line is 15 points high: the title, the header and 33 rows fill a page.
const styles = StyleSheet.create({
  page: { fontFamily: PDF_FONT, padding: 20, paddingTop: 10, paddingBottom: FOOTER_HEIGHT },
  title: { marginVertical: 10, textAlign: 'center', fontSize: 10, color: PDF_COLORS.text },
  row: { flexDirection: 'row', borderLeft: PDF_RULE, borderBottom: PDF_RULE },
  header: { backgroundColor: PDF_COLORS.info },
  cell: { justifyContent: 'center', borderRight: PDF_RULE, padding: '2pt 4pt 4pt' },
  text: { fontSize: 7, lineHeight: '8pt', textAlign: 'center' },
})
