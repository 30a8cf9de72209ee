/*
 * Shows the properties of one label beside the canvas: its point, the parts of its text, and its
 * font. The selection on the canvas decides which rule of the draft is shown, while the live
 * labels supply the names and the address of its point. Both diagram editors use it, and each
 * brings its own font fields through renderFont.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Div } from '@/design/foundation/styling/primitives'
import { parseDataPointId } from '@/unit/devices/dataPointIds'
import { NodeType } from '@/unit/devices/enumerations'
import type { Rule } from '@/unit/graphics/model/Rules'
import { findRuleByShapeId } from '@/unit/graphics/points/pointRules'
import type { CanvasCell, GraphCanvas } from '../../core/canvas/GraphCanvas'
import { DetailRow } from '../../core/viewer/DetailRow'
import { useGraphicViewer } from '../../core/viewer/GraphicViewerProvider'
import { getNodeTypeLabelKey } from '../../core/viewer/nodeTypeLabels'
import { DisplayFlags, PanelSection } from '../editing/propertyFields'
import { SidePanel } from '../editing/SidePanel'
import type { Draft } from './useDraft'
import type { LiveLabels } from './useLiveLabels'

const LOCAL_FLAGS = [
  ['assetName', 't3090'],
  ['parameterName', 't2254'],
  ['unit', 't3784'],
] as const
/**
 * The address can be switched only in a view; a local graphic gets the three flags above.
 */
const VIEW_FLAGS = [...LOCAL_FLAGS, ['address', 't57']] as const

interface CanvasPropertyPanelProps {
  graph: GraphCanvas | null
  draft: Draft
  live: LiveLabels
  /** The labels of a local graphic show no address. */
  isLocal?: boolean
  /**
   * Gets the whole selection, which may hold cells without a rule, and an empty list while nothing
   * has been selected.
   */
  renderFont: (rule: Rule, selected: readonly CanvasCell[]) => ReactNode
}

/** The point and the look of the first selected label; until there is a selection, of the first one. */
export function CanvasPropertyPanel(props: CanvasPropertyPanelProps) {
  const { graph, draft, live, isLocal, renderFont } = props
  const { t } = useTranslation()
  const { setPanelOpen } = useGraphicViewer()
  // Cells may have been selected before the panel was opened, so the first state is read from the
  // canvas. An empty selection becomes undefined, which lets the first rule be shown.
  const [selected, setSelected] = useState(() => {
    const cells = graph?.getGraph().getSelectionCells()
    return cells?.length ? cells : undefined
  })
  // What createSelectHandler returns is handed to React as the cleanup of the effect, so another
  // graph brings a fresh subscription.
  useEffect(() => graph?.createSelectHandler(setSelected), [graph])
  // Only undefined falls back to the first rule; an empty array would count as a selection. The id
  // of the rule is the key of the fields below, so another rule mounts them anew instead of
  // keeping their state.
  const rule = selected ? findRuleByShapeId(draft.rules, selected[0]?.id ?? '') : draft.rules[0]

  return (
    <SidePanel title={t('t2222')} testId="property-panel" onClose={() => setPanelOpen(false)}>
      {rule && (
        <Div key={rule.id} flex={1} overflow="auto">
          <PanelSection title={t('t3196')}>
            <PointRows {...{ rule, live, isLocal }} />
          </PanelSection>
          <PanelSection title={t('t3089')}>
            <DisplayFlags
              rules={[rule]}
              flags={isLocal ? LOCAL_FLAGS : VIEW_FLAGS}
              onChange={draft.recordLooks}
            />
          </PanelSection>
          <PanelSection title={t('t3135')}>{renderFont(rule, selected ?? [])}</PanelSection>
        </Div>
      )}
    </SidePanel>
  )
}

function PointRows({ rule, live, isLocal }: { rule: Rule; live: LiveLabels; isLocal?: boolean }) {
  const { t } = useTranslation()
  const { sourceId } = rule.dataSource
  const point = live.points.get(sourceId)
  const { host, nodetype } = parseDataPointId(sourceId) ?? {}
  const type = nodetype === NodeType.NODETYPE_GN ? point?.name : t(getNodeTypeLabelKey(nodetype))
  // Uses || so that an empty text gets the same substitute as an absent one.
  const row = (key: string, value?: string) => (
    <DetailRow label={t(key)} value={value || t('t520')} />
  )
  return (
    <>
      {row('t76', point?.deviceName)}
      {row('t34', type)}
      {row('t136', host)}
      {!isLocal && row('t57', point && live.addressOf(point))}
    </>
  )
}
