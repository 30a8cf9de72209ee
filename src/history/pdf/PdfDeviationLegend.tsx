import { StyleSheet, Text, View } from '@react-pdf/renderer'
import { PDF_COLORS } from './pdfColors'

/** The names are the same in every language. */
const OPERATIONAL_COLORS = [
  { name: 'Defrost', content: '', look: { backgroundColor: '#F9F73E', borderColor: '#F1C40F' } },
  { name: 'No data', content: '-', look: { borderColor: '#E5E8EB' } },
]

export function PdfDeviationLegend() {
  return (
    <View style={[styles.row, { justifyContent: 'flex-end', padding: '10pt 20pt' }]}>
      {OPERATIONAL_COLORS.map(({ name, content, look }) => (
        <View key={name} style={styles.row}>
          <Text style={styles.name}>{name}</Text>
          <View style={[styles.swatch, look]}>
            <Text style={styles.content}>{content}</Text>
          </View>
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  name: { fontSize: 8, color: PDF_COLORS.secondaryText, textTransform: 'uppercase' },
  swatch: { width: 25, height: 15, borderWidth: 1, alignItems: 'center', justifyContent: 'center' },
  content: { fontSize: 7, color: '#303844' },
})
