/*
 * Draws the HACCP rows as a real table with one column per hour, whose header and names stay in
 * place while the rest scrolls. The virtualizer tells which rows are near the visible part, and
 * just those become table rows. A spacer row stands in for the rows above them, and a wrapper of
 * full height keeps the scrollbar true to the whole list.
 */
import { useVirtualizer } from '@tanstack/react-virtual'
import { memo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { styled } from '@/design/foundation/styling/styled'
import { breakpointWidths } from '@/design/foundation/theme/theme'
import { HACCP_HOURS, type HaccpRow } from '@/unit/reports/haccpRows'
import { DEFROST_FILL } from '../../pdf/pdfColors'

/**
 * The virtualizer, the spacer, the wrapper and the CSS height of the cells all count on this
 * number. If one of them differed, the rows would drift from their place in the scroll range.
 */
const ROW_HEIGHT = 30

/**
 * A store has thousands of cells, so only the rows in view are drawn. The shared tables can do that
 * or keep the names in sight while the hours scroll, but not both.
 */
export function HaccpTable({ rows }: { rows: readonly HaccpRow[] }) {
  const { t } = useTranslation()
  const scroller = useRef<HTMLDivElement>(null)
  const inView = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => ROW_HEIGHT,
    overscan: 10,
  }).getVirtualItems()
  // The items in view are consecutive, so the first index and the count are enough. With items 40
  // to 69, first is 40, the slice runs from 40 up to but not including 70, and the spacer is 40 *
  // 30 = 1200 pixels high. Before the scroller is measured the list may be empty, which gives 0
  // and no rows.
  const first = inView[0]?.index ?? 0
  const shown = rows.slice(first, first + inView.length)

  // The extra row in height and count is the header: 100 rows need 101 * 30 = 3030 pixels. The
  // ARIA counts tell a screen reader the full size, although few rows exist at a time.
  return (
    <Scroller ref={scroller} role="region" aria-label={t('t3110')} tabIndex={0}>
      <div style={{ height: (rows.length + 1) * ROW_HEIGHT }}>
        <Grid data-testid="haccp-table" aria-rowcount={rows.length + 1}>
          <thead>
            <tr aria-rowindex={1}>
              <th scope="col">{t('t3111')}</th>
              {HACCP_HOURS.map((hour) => (
                <th key={hour} scope="col">
                  {hour}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            <tr aria-hidden style={{ height: first * ROW_HEIGHT }} />
            {shown.map((row, place) => (
              <Line key={first + place} row={row} index={first + place} defrostText={t('t403')} />
            ))}
          </tbody>
        </Grid>
      </div>
    </Scroller>
  )
}

interface LineProps {
  row: HaccpRow
  index: number
  defrostText: string
}

/**
 * Keys and props go by the absolute index, not the place in view, so a row that stays in sight
 * while scrolling keeps its element and is not rendered again. The index counts from 0 and
 * aria-rowindex from 1 with the header first, hence index + 2.
 */
const Line = memo(function Line({ row, index, defrostText }: LineProps) {
  return (
    <tr aria-rowindex={index + 2}>
      <th scope="row" title={row.name}>
        {row.name || '-'}
      </th>
      {row.hours.map(({ value, defrost }, hour) => (
        <td
          key={hour}
          title={value}
          className={defrost ? 'defrost' : undefined}
          aria-description={defrost ? defrostText : undefined}
        >
          {value}
        </td>
      ))}
    </tr>
  )
})

/**
 * Scroll anchoring is off because the browser would otherwise answer each change of the spacer's
 * height by moving the scroll position. Isolation keeps the z-index of the header from competing
 * with anything outside.
 */
const Scroller = styled('div')`
  position: absolute;
  inset: 0;
  overflow: auto;
  overflow-anchor: none;
  isolation: isolate;
  ${innerFocusRing}
`

/**
 * Cells include their border in the 30 pixels, as the row arithmetic requires. They need an opaque
 * background, since other cells pass beneath the sticky header and names. The header's z-index
 * lifts it above the sticky names, which come later in the document and would cover it. Defrost
 * cells keep their fill in forced colours mode, where it would otherwise be replaced.
 */
const Grid = styled('table')`
  width: 100%;
  min-width: ${({ theme }) => breakpointWidths(theme).lg}px;
  table-layout: fixed;
  border-spacing: 0;
  color: ${({ theme }) => theme.palette.text.secondary};
  font-variant-numeric: tabular-nums;

  th,
  td {
    box-sizing: border-box;
    height: ${ROW_HEIGHT}px;
    padding: 0 5px 0 0;
    border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
    overflow: hidden;
    background: ${({ theme }) => theme.palette.common.white};
    font-weight: inherit;
    text-align: right;
    text-overflow: ellipsis;
    white-space: nowrap;
  }

  td.defrost {
    background: ${DEFROST_FILL};
    forced-color-adjust: none;
  }

  thead {
    position: sticky;
    top: 0;
    z-index: 1;
    font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  }

  th:first-child {
    position: sticky;
    left: 0;
    width: 13%;
    padding-left: ${({ theme }) => theme.spacing.sm}px;
    border-right: 1px solid ${({ theme }) => theme.palette.divider};
    text-align: left;
  }

  tbody th {
    color: ${({ theme }) => theme.palette.text.primary};
  }
`
