/*
 * Shows the current view as a live drawing, with warnings above it and the view selector below.
 * The view comes from the fetch context; `LiveView` turns it into nodes, copies its rules and
 * looks up the devices of its points, then hands all of it to the canvas. The canvas calls back
 * for the controls and the details panel, passing in its selection and its zoom and font
 * functions.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div } from '@/design/foundation/styling/primitives'
import { NOT_AVAILABLE_TEXT } from '@/unit/graphics/model/graphNode'
import type { View } from '@/unit/graphics/model/View'
import { copyRules, getRuleSourceIds } from '@/unit/graphics/points/pointRules'
import { useFlowNodesFromView } from '../../core/nodes/useFlowNodesFromView'
import { DataPointDetails } from '../../core/viewer/PointDetails'
import { UnreadUnitsWarning } from '../frame/UnreadUnitsWarning'
import { CanvasButton, CanvasControls } from '../node-graph/CanvasControls'
import type { CanvasControlsProps, CanvasPanelProps } from '../node-graph/canvasProps'
import { NodeGraphEditorCanvas } from '../node-graph/NodeGraphEditorCanvas'
import { DetailsPanel, DetailsSection } from './DetailsPanel'
import { useGraphicFetchViewer } from './GraphicFetchViewProvider'
import { ModeToggle } from './ModeToggle'
import { NoView } from './NoView'
import { UnreadStorageWarning } from './UnreadStorageWarning'
import { useDataPointDevice, useViewPointDevices } from './usePointDevices'
import { drawingKeyOf } from './useUnitView'
import { ViewSelectorBar } from './ViewSelectorBar'

const MOST_TABS = 5
const CLOSE_UP_ZOOM = 2

/** The selector stays whatever becomes of the view: it is the way to another. */
export function NodeGraphViewer() {
  // The key on `LiveView` is what brings in a changed view: its rules are copied once per mount,
  // so without a new key a view saved anew would be drawn with the rules of the former one.
  const { view, viewId, total, unreadUnits, retryUnits } = useGraphicFetchViewer()
  return (
    <Div display="flex" flexDirection="column" height="100%">
      <UnreadUnitsWarning units={unreadUnits} onRetry={retryUnits} />
      {view && <UnreadStorageWarning />}
      <Div position="relative" flex={1} minHeight={0}>
        {view ? <LiveView key={drawingKeyOf(view)} view={view} /> : <NoView />}
      </Div>
      <ViewSelectorBar views={total} currentId={viewId} maxTabs={MOST_TABS} />
    </Div>
  )
}

function LiveView({ view }: { view: View }) {
  const { t } = useTranslation()
  const { data, hasError } = useFlowNodesFromView(view, false)
  // The text sizes are stepped in a copy: the storage would write them with any other change.
  const [rules] = useState(() => copyRules(view))
  // Has to stay above the return for `hasError`, since React needs the same hooks in the same
  // order at each render.
  const places = useViewPointDevices(getRuleSourceIds(rules.getRules()))
  if (hasError) return <ContentError title={t('t951')} message={t('t4916')} />
  return (
    <NodeGraphEditorCanvas
      testId="graphic-viewer"
      id={view.id}
      data={data}
      ruleCollection={rules}
      parameters={places}
      cornerControls={<ModeToggle />}
      renderCustomControls={(props) => <NodeGraphViewerControls {...props} />}
      renderRightPanel={(props) => <NodeGraphDetailsPanel {...props} />}
    />
  )
}

/**
 * `changeFont` takes a direction, not a size: false steps the text down, true steps it up. The
 * steps go to the copied rules that `LiveView` holds, so they are gone when it is mounted anew.
 */
function NodeGraphViewerControls({ fit, changeFont }: CanvasControlsProps) {
  const { t } = useTranslation()
  return (
    <CanvasControls fit={fit}>
      <CanvasButton
        label={t('t4910')}
        glyph={ICON.FONT_SIZE_DOWN}
        onClick={() => changeFont(false)}
      />
      <CanvasButton label={t('t4911')} glyph={ICON.FONT_SIZE_UP} onClick={() => changeFont(true)} />
    </CanvasControls>
  )
}

/**
 * With several labels selected, only the first rule and the first node are shown. The two are
 * taken from separate lists: the rule gives the point's id and the zoom target, the node gives the
 * title.
 */
function NodeGraphDetailsPanel(props: CanvasPanelProps) {
  const { selectedRules, selectedNodes, parametersData, staleIds, zoomToNodeByRule } = props
  const [rule] = selectedRules
  const [node] = selectedNodes
  const { t } = useTranslation()
  const id = rule?.dataSource.sourceId ?? ''
  // The `true` is passed on as `skipSessionUpdate`, for a poll that goes on as long as the panel
  // is open.
  const { data: device, error } = useDataPointDevice(id, true)

  const zoomButton = (
    <Button variant="tertiary" small onClick={() => rule && zoomToNodeByRule(rule, CLOSE_UP_ZOOM)}>
      {t('t3783')}
    </Button>
  )
  // The point's id is also the section's key, so selecting another point resets the details. The
  // device counts as unread if either its own poll failed or the canvas lists the point as stale.
  return (
    <DetailsPanel>
      <DetailsSection
        id={id}
        title={node?.data.assetName || NOT_AVAILABLE_TEXT}
        action={zoomButton}
      >
        <DataPointDetails
          device={device}
          isDeviceUnread={Boolean(error) || staleIds.has(id)}
          parameter={parametersData.find((entry) => entry.id === id)}
          selectedNode={node}
        />
      </DetailsSection>
    </DetailsPanel>
  )
}
