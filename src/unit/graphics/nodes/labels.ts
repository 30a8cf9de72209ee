import type { Translate } from '@/lib/text'
import type { DisplayRecord } from '../model/Display'
import { NOT_AVAILABLE_TEXT, type PointMetadata } from '../model/graphNode'

type Shown = { display: DisplayRecord }

interface LivePoint {
  deviceName?: string
  name?: string
  /** The value with its units. */
  _?: string
  value?: string | number
}

/** The text of a node of the node graph. */
export function buildNodeLabel(
  rule: Shown | undefined,
  metadata: Partial<PointMetadata> | undefined,
  t: Translate,
): string {
  if (!rule) return NOT_AVAILABLE_TEXT
  const { display } = rule
  const { assetName, name, value, valueWithUnits, address } = metadata ?? {}
  return joinLines(t, [
    [display.assetName, assetName],
    [display.parameterName, name],
    [true, (display.unit && valueWithUnits) || value],
    [display.address, address],
  ])
}

/** The text of a cell of the diagram canvas. */
export function buildCellLabel(
  { display }: Shown,
  point: LivePoint | undefined,
  address: string | undefined,
  t: Translate,
): string {
  return joinLines(t, [
    [display.assetName, point?.deviceName],
    [display.parameterName, point?.name],
    [true, display.unit ? point?._ : point?.value],
    [display.address && Boolean(address), address],
  ])
}

/** A line that is shown and has no text reads as offline. */
function joinLines(t: Translate, lines: readonly [isShown?: boolean, text?: string | number][]) {
  return lines
    .flatMap(([isShown, text]) => (isShown ? `${text ?? ''}` || t('t128') : []))
    .join('\n')
}
