import { Document, Image, Page, StyleSheet, Text, View } from '@react-pdf/renderer'
import type { ComponentProps, ReactNode } from 'react'
import { PDF_FONT } from './fonts'
import { PDF_BANNER } from './images'
import { PdfFooter } from './PdfFooter'
import { PDF_COLORS } from './pdfColors'

/** Without a value it is a blank bar, to be written on by hand. */
export interface PdfInfoItem {
  label: string
  value?: string
}

interface PdfReportFrameProps {
  brandHeader: ComponentProps<typeof PdfBrandHeader>
  infoHeader: ComponentProps<typeof PdfInfoHeader>
  /** The content of each page, which has to fit it: the writer is slow to break a long table. */
  pages: ReactNode[]
  footer: ComponentProps<typeof PdfFooter>['items']
}

/** A report on A4 landscape: banner, band of facts, content, footer. */
export function PdfReportFrame({ brandHeader, infoHeader, pages, footer }: PdfReportFrameProps) {
  return (
    <Document title={brandHeader.name + brandHeader.title}>
      {pages.map((content, page) => (
        <Page key={page} wrap={false} size="A4" orientation="landscape" style={styles.page}>
          <PdfBrandHeader {...brandHeader} />
          <PdfInfoHeader {...infoHeader} />
          {content}
          <PdfFooter items={footer} numbers={{ pageNumber: page + 1, totalPages: pages.length }} />
        </Page>
      ))}
    </Document>
  )
}

function PdfBrandHeader({ name, title }: { name: string; title: string }) {
  return (
    <View style={styles.brand}>
      <Image src={PDF_BANNER} style={styles.banner} />
      <Text style={{ marginLeft: 20, marginRight: 5 }}>{name}</Text>
      <Text>{title}</Text>
    </View>
  )
}

function PdfInfoHeader(props: Record<'leftInfoItems' | 'rightInfoItems', PdfInfoItem[]>) {
  const drawFields = (items: PdfInfoItem[]) =>
    items.map((item) => <PdfTextField key={item.label} {...item} />)
  return (
    <View style={styles.info}>
      <View style={{ width: '50%' }}>{drawFields(props.leftInfoItems)}</View>
      <View style={{ width: '20%' }}>{drawFields(props.rightInfoItems)}</View>
    </View>
  )
}

function PdfTextField({ label, value }: PdfInfoItem) {
  return (
    <View style={styles.field}>
      <Text style={styles.label}>{label}</Text>
      {value ? <Text style={styles.value}>{value}</Text> : <View style={styles.blank} />}
    </View>
  )
}

const styles = StyleSheet.create({
  // A page that does not wrap is else as high as its content.
  page: { fontFamily: PDF_FONT, minHeight: '210mm' },
  brand: { height: 55, flexDirection: 'row', alignItems: 'center', color: '#FFFFFF' },
  banner: { position: 'absolute', top: 0, left: 0, width: '100%', height: 55 },
  info: {
    height: 65,
    flexDirection: 'row',
    justifyContent: 'space-between',
    alignItems: 'flex-end',
    padding: '5pt 20pt 3pt',
    backgroundColor: '#F1F3F5',
  },
  field: { height: 12.5, marginBottom: 5, flexDirection: 'row', alignItems: 'flex-end' },
  label: {
    minWidth: '14mm',
    paddingRight: 4,
    paddingBottom: 0.6,
    fontSize: 6,
    color: PDF_COLORS.secondaryText,
  },
  value: { flex: 1, fontSize: 8, color: '#303844', maxLines: 1, textOverflow: 'ellipsis' },
  blank: { flex: 1, height: 12.5, borderRadius: 2, backgroundColor: '#FFFFFF' },
})
