import { chunkArray } from '@/lib/lists'
import { HACCP_HOURS, type HaccpRow } from '@/unit/reports/haccpRows'
import { PdfDeviationLegend } from '../../pdf/PdfDeviationLegend'
import { type PdfInfoItem, PdfReportFrame } from '../../pdf/PdfReportFrame'
import { PdfTable, type PdfTableColumn } from '../../pdf/PdfTable'
import { DEFROST_FILL, PDF_COLORS } from '../../pdf/pdfColors'

interface HaccpPdfDocumentProps {
  rows: readonly HaccpRow[]
  leftInfoItems: PdfInfoItem[]
  rightInfoItems: PdfInfoItem[]
  texts: Record<'point' | 'page' | 'of' | 'period', string>
}

/** What fits between the legend and the footer. */
const ROWS_OF_A_PAGE = 20
/** What fits the column of names, in capitals too. */
const LETTERS_OF_A_LINE = 26

export function HaccpPdfDocument({ rows, texts, ...infoHeader }: HaccpPdfDocumentProps) {
  const columns = getHaccpPdfColumns(texts.point)
  return (
    <PdfReportFrame
      brandHeader={{ name: 'HACCP', title: ' Report' }}
      infoHeader={infoHeader}
      footer={[
        { text: () => 'Veltrona Food Retail', style: { left: 20 } },
        { text: () => texts.period, style: { left: 350 } },
        {
          text: ({ pageNumber, totalPages }) =>
            `${texts.page} ${pageNumber} ${texts.of} ${totalPages}`,
          style: { right: 20 },
        },
      ]}
      pages={chunkArray(rows, ROWS_OF_A_PAGE).map((data) => (
        <>
          <PdfDeviationLegend />
          <PdfTable {...{ columns, data }} />
        </>
      ))}
    />
  )
}

function getHaccpPdfColumns(title: string): PdfTableColumn<HaccpRow>[] {
  return [
    { title, width: 130, cell: ({ name }) => ({ text: name || '-', isLong: isLongName(name) }) },
    ...HACCP_HOURS.map((hour) => ({
      title: String(hour),
      cell: ({ hours }: HaccpRow) => ({
        text: hours[hour]?.value,
        fill: hours[hour]?.defrost ? DEFROST_FILL : undefined,
      }),
    })),
    { title: 'Check', width: 30, cell: () => ({ fill: PDF_COLORS.paleFill }) },
  ]
}

/** It gets two small lines: cut off, it would lose the number that tells it from its neighbour. */
function isLongName(name: string) {
  // A Chinese letter is as wide as two others.
  return name.replace(/\p{Ideographic}/gu, '..').length > LETTERS_OF_A_LINE
}
