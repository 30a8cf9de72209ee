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
    { title, width: 130, cell: ({ name }) => ({ text: name || '-' }) },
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
