/*
 * Turns rules and the present state of their points into the updates that the canvas applies to
 * its label cells. An update joins the cell's id and selection, a look, and the content, meaning
 * text and icons. The caller supplies the sources and picks the look function, one for views and
 * one for local graphics. Nothing here touches the canvas.
 */
import type { Translate } from '@/lib/text'
import type { Rule, RuleStyles } from '@/unit/graphics/model/Rules'
import { buildCellLabel } from '@/unit/graphics/nodes/labels'
import { getLocalFontSizes } from '@/unit/graphics/points/localFontSizes'
import { getRuleShapeId } from '@/unit/graphics/points/pointRules'
import type { LivePointState } from '@/unit/graphics/values/pointStates'
import {
  DEFAULT_CANVAS_FONT_COLOR,
  DEFAULT_CANVAS_FONT_SIZE,
} from '../../core/canvas/labelDefaults'
import type { CellTextUpdate } from '../../core/canvas/liveLabels'
import type { GraphicValues } from '../../core/useGraphicValues'
import {
  getAlarmIconSvg,
  getDefrostIconSvg,
  getLoadingIconSvg,
} from '../../core/viewer/statusIcons'

type LabelLook = RuleStyles & { fontSize: string }

interface LabelSources {
  points: ReadonlyMap<string | undefined, LivePointState>
  alarms: GraphicValues['alarms']
  /** Whether a point without an entry may still get one. */
  isAwaited: (sourceId: string) => boolean
  addressOf: (point: LivePointState) => string | undefined
  lookOf: (rule: Rule) => LabelLook
  isEditMode: boolean
  selectedId?: string
  t: Translate
}

export function getViewLook({ styles }: Rule): LabelLook {
  const { fontSize = '' } = styles
  // Sizes are strings: a missing one, '0' or one that is not a number gives the default, while
  // '16' stays '16'.
  return { ...styles, fontSize: Number(fontSize) > 0 ? fontSize : DEFAULT_CANVAS_FONT_SIZE }
}

/** The rule of a local graphic holds a size code, and no colours. */
export function getLocalLook({ styles }: Rule, isHM60A: boolean): LabelLook {
  // Code '0' picks the first size of the list; any other code, and a missing one, picks the
  // second.
  const fontSize = getLocalFontSizes('canvas', isHM60A)[styles.fontSize === '0' ? 0 : 1]
  return { fontSize, color: DEFAULT_CANVAS_FONT_COLOR }
}

/** Every label gets a text, so that none keeps the value that it was stored with. */
export function buildLabelTexts(rules: readonly Rule[], sources: LabelSources): CellTextUpdate[] {
  return rules.flatMap((rule) => {
    const cellId = getRuleShapeId(rule)
    // The empty array makes `flatMap` drop a rule that has no shape to write to.
    if (!cellId) return []
    const isCellSelected = cellId === sources.selectedId
    const content = contentOf(rule, isCellSelected, sources)
    // The content is spread last, so its text and icons would win over a look's field of the same
    // name.
    return { cellId, isCellSelected, ...sources.lookOf(rule), ...content }
  })
}

function contentOf(rule: Rule, isSelected: boolean, sources: LabelSources) {
  const { points, alarms, isAwaited, addressOf, isEditMode, t } = sources
  const { sourceId } = rule.dataSource
  const point = points.get(sourceId)
  // This tells waiting from offline: a point without an entry shows the loading icon while it is
  // awaited, and the text 't128' afterwards. Returning here also keeps the alarm icon off a label
  // that still waits.
  if (!point && sourceId && isAwaited(sourceId)) {
    return { value: '', svgIcons: [getLoadingIconSvg()] }
  }

  const svgIcons = []
  // The alarm is looked up by id and not through the point, so an offline point can still show it.
  // Defrost needs the point's own state.
  if (!isEditMode && alarms.has(sourceId)) svgIcons.push(getAlarmIconSvg(isSelected))
  if (!isEditMode && point?.defrost) svgIcons.push(getDefrostIconSvg(isSelected))
  if (!point) return { value: t('t128'), svgIcons }
  const address = rule.display.address ? addressOf(point) : undefined
  return { value: buildCellLabel(rule, point, address, t), svgIcons }
}
