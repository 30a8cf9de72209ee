/*
 * Renders one card of a schematic, placed by CSS alone without measuring its text. The left margin
 * puts the card's start on the leader, and the translation then pulls it back by half its own
 * width, held within the slot.
 */
import { styled } from '@/design/foundation/styling/styled'
import { EMPTY_VALUE } from '@/lib/text'

/** In per cent of the schematic's width: where a card's leader starts, and the room it may take. */
export interface CardSlot {
  leader: number
  from: number
  to: number
}

interface SchematicValueLabelProps {
  label: string
  /**
   * Undefined or empty shows `EMPTY_VALUE`, still followed by the symbol if there is one.
   */
  value?: string
  symbol?: string
  slot: CardSlot
}

export function SchematicValueLabel({ label, value, symbol, slot }: SchematicValueLabelProps) {
  const { leader, from, to } = slot
  // With leader 10, from 0 and to 30, a card 24 wide would shift by -12; the lower bound holds it
  // at -10, so its left edge lands on 0.
  const style = {
    marginLeft: `${leader}cqw`,
    maxWidth: `${to - from}cqw`,
    // Centred on its leader as far as its slot allows.
    translate: `clamp(${from - leader}cqw, -50%, ${to - leader}cqw - 100%)`,
  }
  return (
    <Card testId={label} style={style}>
      <Label>{label}</Label>
      <Value>{[value || EMPTY_VALUE, symbol].filter(Boolean).join(' ')}</Value>
    </Card>
  )
}

/**
 * All cards of a row share one grid cell, so the row is as tall as its tallest card and their
 * order has no effect on their place.
 */
const Card = styled('div')`
  grid-area: 1 / 1;
  box-sizing: border-box;
  width: max-content;
  min-width: 12cqw;
  padding: 0.9cqw 1.2cqw;
  border-radius: 4px;
  background: ${({ theme }) => theme.palette.common.white};
  box-shadow: ${({ theme }) => theme.shadows[1]};
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  line-height: 1.25;
  text-align: center;
  overflow-wrap: anywhere;
  hyphens: auto;
`

const Label = styled('dt')`
  color: ${({ theme }) => theme.palette.text.secondary};
  font-size: clamp(10px, 2.4cqw, 12px);
`

const Value = styled('dd')`
  margin: 0;
  color: ${({ theme }) => theme.palette.text.primary};
  font-size: clamp(10px, 3.6cqw, 16px);
  font-variant-numeric: tabular-nums;
`
