/*
 * Draws a plant diagram as SVG and sets live value cards in grid rows above and below it. Each
 * label entry yields two things from one `at` point: a dashed leader inside the SVG and a card
 * outside it, which meet because both derive their x from `at[0]`. Text comes from
 * `schematicLabel`, while `slotOf` turns neighbouring leaders into a share of the width. SVG units
 * scale with the box, so slots are handed on as percentages of `DIAGRAM_WIDTH`.
 */
import { useTranslation } from 'react-i18next'
import { styled } from '@/design/foundation/styling/styled'
import { DIAGRAM_WIDTH, type Diagram } from '../pictures/drawing'
import { MEDIA } from '../pictures/media'
import { Sensor } from '../pictures/piping'
import { useInks } from '../pictures/useInks'
import { SchematicContainer } from './SchematicContainer'
import { type CardSlot, SchematicValueLabel } from './SchematicValueLabel'
import { type LabelEntry, type SchematicRecord, schematicLabel } from './schematicLabel'

export interface SchematicProps {
  record: SchematicRecord
}

/**
 * A diagram with live values. The cards stand in a row above and a row below it, each in a slot
 * of its own, and grow away from it: no text, however long, covers a card or a part of the plant.
 */
export function Schematic(
  props: SchematicProps & { diagram: Diagram; labels: readonly LabelEntry[] },
) {
  const { record, diagram, labels } = props
  const { t } = useTranslation()
  const { line, paper, colorOf } = useInks()

  // The side also picks the row's vertical alignment, so cards of unequal height keep the edge
  // next to the diagram in line.
  function drawCards(side: LabelEntry['card']) {
    // Slots are worked out within one row, as cards above and below never compete for room. The x
    // of `at` is the React key here, so it must be unique within a side.
    const row = labels.filter(({ card }) => card === side)
    return (
      <CardRow $side={side}>
        {row.map((entry) => (
          <SchematicValueLabel
            key={entry.at[0]}
            {...schematicLabel(record, entry, t)}
            slot={slotOf(entry, row)}
          />
        ))}
      </CardRow>
    )
  }

  return (
    <SchematicContainer>
      {drawCards('above')}
      <svg
        viewBox={`0 0 ${DIAGRAM_WIDTH} ${diagram.height}`}
        display="block"
        role="img"
        aria-label={t('t4368')}
      >
        <g fill={paper} stroke={line} strokeWidth={2} strokeLinecap="round" strokeLinejoin="round">
          {diagram.drawing}
          {labels.map(({ card, at, sensor, tap }) => (
            <g key={at.join()}>
              <path
                d={`M${at.join(' ')}V${card === 'above' ? 0 : diagram.height}`}
                strokeWidth={1}
                strokeDasharray="3 3"
              />
              {sensor && <Sensor kind={sensor} at={at} tap={tap} />}
            </g>
          ))}
        </g>
      </svg>
      {drawCards('below')}
      <Legend>
        {diagram.media.map((medium) => (
          <li key={medium}>
            <Swatch style={{ background: colorOf(medium) }} />
            {t(MEDIA[medium].textId)}
          </li>
        ))}
      </Legend>
    </SchematicContainer>
  )
}

/**
 * In diagram units, split evenly between the two cards that share a border.
 */
const CARD_GAP = 6

/** A slot reaches half-way to the leaders of its neighbours. */
function slotOf({ at: [x] }: LabelEntry, row: readonly LabelEntry[]): CardSlot {
  // The entry is in its own row, so one border equals x itself; the strict comparisons below drop
  // it. With leaders at 156, 300, 410 and 524, the entry at 300 gets borders 228, 300, 355 and
  // 412, hence a slot from 231 to 352.
  const borders = row.map(({ at }) => (at[0] + x) / 2)
  const from = Math.max(0, ...borders.filter((it) => it < x).map((it) => it + CARD_GAP / 2))
  // The nearest border on the right wins; the last card of a row has none and may run to the
  // diagram's edge.
  const to = Math.min(
    DIAGRAM_WIDTH,
    ...borders.filter((it) => it > x).map((it) => it - CARD_GAP / 2),
  )
  const percent = 100 / DIAGRAM_WIDTH
  return { leader: x * percent, from: from * percent, to: to * percent }
}

const CardRow = styled('dl')<{ $side: LabelEntry['card'] }>`
  display: grid;
  grid-template-columns: 100%;
  align-items: ${({ $side }) => ($side === 'above' ? 'end' : 'start')};
  margin: 0;
`

const Legend = styled('ul')`
  display: flex;
  flex-wrap: wrap;
  justify-content: center;
  gap: ${({ theme }) => `${theme.spacing.xxs}px ${theme.spacing.md}px`};
  margin: ${({ theme }) => theme.spacing.md}px 0 0;
  padding: 0;
  color: ${({ theme }) => theme.palette.text.secondary};
  font-size: clamp(10px, 2.4cqw, 12px);
  list-style: none;
`

const Swatch = styled('span')`
  display: inline-block;
  width: 16px;
  height: 4px;
  margin-right: 6px;
  vertical-align: middle;
`
