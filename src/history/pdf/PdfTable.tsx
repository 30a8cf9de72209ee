import { StyleSheet, Text, View } from '@react-pdf/renderer'
import { PDF_COLORS, PDF_RULE } from './pdfColors'

export interface PdfTableColumn<Row> {
  title: string
  /** In points. The columns without one share the rest equally. */
  width?: number
  cell: (record: Row) => { text?: string; fill?: string; isLong?: boolean }
}

interface PdfTableProps<Row> {
  columns: readonly PdfTableColumn<Row>[]
  data: readonly Row[]
}

/** A grid of rows of one height. Each is a bare text, since the writer's time goes by its elements. */
export function PdfTable<Row>({ columns, data }: PdfTableProps<Row>) {
  const widths = columns.map(({ width }) => (width ? { width } : { flex: 1 }))
  return (
    <View style={styles.table}>
      <View style={styles.row}>
        {columns.map(({ title }, column) => (
          <Text key={column} style={[styles.cell, styles.title, { ...widths[column] }]}>
            {title}
          </Text>
        ))}
      </View>
      {data.map((record, row) => (
        <View key={row} style={styles.row}>
          {columns.map(({ cell }, column) => {
            const { text, fill, isLong } = cell(record)
            return (
              <Text
                key={column}
                style={[
                  styles.cell,
                  { ...widths[column], backgroundColor: fill, ...(isLong && styles.long) },
                ]}
              >
                {text}
              </Text>
            )
          })}
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  table: { marginHorizontal: 20, border: '1pt solid #B6BCC1' },
  row: { flexDirection: 'row', height: 18, borderBottom: PDF_RULE },
  cell: {
    padding: '3.5pt 2pt 0',
    borderRight: PDF_RULE,
    fontSize: 7,
    color: PDF_COLORS.text,
    maxLines: 1,
    textOverflow: 'ellipsis',
  },
  long: { padding: '0.5pt 2pt 0', fontSize: 6, lineHeight: '7pt', maxLines: 2 },
  title: { textAlign: 'center', color: PDF_COLORS.secondaryText },
})
