/*
 * Lays out a chart report on A4 paper: placeOnPages spreads the snapshots over pages, and each
 * page repeats the header and footer around its share. Texts and pictures stand at absolute
 * millimetres from the page's corner. Just the two bands of the header flow, 17 mm and then 23 mm,
 * and so end at 40 mm, where pdfPages lets the pictures begin. Changing a band's height means
 * changing that number too.
 */
import { Document, Image, Page, StyleSheet, Text, View } from '@react-pdf/renderer'
import { PDF_FONT } from '../pdf/fonts'
import { HISTORY_PDF_LOGO } from '../pdf/images'
import { placeOnPages, type Snapshot } from './pdfPages'

interface HistoryPdfProps {
  title: string
  facts: { label: string; value: string }[]
  snapshots: Snapshot[]
  footerText: string
  generatedAt: string
}

export function HistoryPdfDocument(props: HistoryPdfProps) {
  return (
    <Document title={props.title}>
      {placeOnPages(props.snapshots).map((placed, page) => (
        <Page key={page} size="A4" style={styles.page}>
          <HistoryPdfHeader {...props} />
          {placed.map(({ image, left, top, width, height }) => (
            <Image
              key={top}
              src={image}
              style={[at(left, top), { width: `${width}mm`, height: `${height}mm` }]}
            />
          ))}
          <HistoryPdfFooter {...props} pageNumber={page + 1} />
        </Page>
      ))}
    </Document>
  )
}

/**
 * The facts stand 6 mm apart, with base lines at 23, 29 and 35 mm. A fourth would come at 41 mm,
 * below the grey band and on the first picture.
 */
function HistoryPdfHeader({ title, facts }: HistoryPdfProps) {
  return (
    <>
      <View style={styles.titleBand} />
      <Text style={[textAt(10, 10, TITLE_SIZE), styles.title]}>{title}</Text>
      <Image src={HISTORY_PDF_LOGO} style={[at(165, 5), { width: '30mm' }]} />
      <View style={styles.factsBand} />
      {facts.flatMap(({ label, value }, line) => [
        <Text key={label} style={[textAt(10, 23 + 6 * line), styles.pale]}>{`${label}:`}</Text>,
        <Text key={line} style={textAt(25, 23 + 6 * line)}>
          {value}
        </Text>,
      ])}
    </>
  )
}

function HistoryPdfFooter(props: HistoryPdfProps & { pageNumber: number }) {
  const texts = [
    ['left', props.footerText],
    ['center', `Generated ${props.generatedAt}`],
    ['right', `Page ${props.pageNumber}`],
  ] as const
  // Three boxes lie on one another, 10 mm from either edge (10 + 190 of 210 mm), and just the
  // alignment keeps their texts apart.
  return texts.map(([textAlign, text]) => (
    <Text key={textAlign} style={[textAt(10, 287), styles.pale, { width: '190mm', textAlign }]}>
      {text}
    </Text>
  ))
}

const TEXT_SIZE = 6
const TITLE_SIZE = 16
/** From the top of a line to its base line, in millimetres for each point of the font's size. */
const ASCENT = (1.069 * 25.4) / 72

function at(left: number, top: number) {
  return { position: 'absolute', left: `${left}mm`, top: `${top}mm` } as const
}

/**
 * For the title, 0.377 mm times 16 points is 6.03, so a base line at 10 mm gives a top of 3.97 mm.
 */
function textAt(left: number, baseLine: number, fontSize = TEXT_SIZE) {
  return { ...at(left, baseLine - ASCENT * fontSize), fontSize }
}

const styles = StyleSheet.create({
  page: { fontFamily: PDF_FONT },
  titleBand: { height: '17mm', backgroundColor: 'rgb(205, 0, 0)' },
  factsBand: { height: '23mm', backgroundColor: 'rgb(230, 230, 230)' },
  title: { color: '#ffffff' },
  pale: { color: 'rgb(128, 128, 128)' },
})
