/*
 * Draws one view as a canvas of nodes whose labels follow live values, with optional panels at
 * both sides and a parameter list that can cover the drawing. The rules name the points to read;
 * values and rules together turn the placed nodes into the live ones that are shown, selected and,
 * when editing, saved. Rules are changed in place, so a counter makes such changes visible. The
 * selected nodes, the panel's wish to be open and the list mode together decide whether the right
 * panel shows.
 */
import '@xyflow/react/base.css'
import {
  Background,
  BackgroundVariant,
  type OnNodesChange,
  ReactFlow,
  useReactFlow,
} from '@xyflow/react'
import {
  type KeyboardEvent,
  useCallback,
  useEffect,
  useEffectEvent,
  useMemo,
  useReducer,
  useRef,
  useState,
} from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { CUSTOM_NODE_TYPE, EDITOR_GRID_GAP } from '@/unit/graphics/model/graphNode'
import { stepFontSizes } from '@/unit/graphics/nodes/buildNodes'
import { getRuleShapeId, getRuleSourceIds } from '@/unit/graphics/points/pointRules'
import { LiveValuesStatus } from '../../core/LiveValuesStatus'
import { useGraphicValues } from '../../core/useGraphicValues'
import { useGraphicViewer } from '../../core/viewer/GraphicViewerProvider'
import { PARAMETER_KEY, useViewerSelection } from '../../core/viewer/useViewerSelection'
import { CanvasButton } from './CanvasControls'
import { Area, Corner, Frame, Layer, ListLayer, Row, SidePanel, Title } from './canvasBoxes'
import { type CanvasNode, sizeOf, toCanvasNode, toStoredNode } from './canvasNodes'
import type { NodeGraphCanvasProps } from './canvasProps'
import { GraphicNodeView } from './GraphicNodeView'
import { ParameterTable } from './ParameterTable'
import { useFit } from './useFit'
import { useLiveNodes } from './useLiveNodes'
import { useNodeEditing } from './useNodeEditing'
import { useNodeSave } from './useNodeSave'

/**
 * Kept outside the component because React Flow expects the same nodeTypes object on each render;
 * a new one would make it build the nodes afresh.
 */
const FIXED_OPTIONS = {
  nodeTypes: { [CUSTOM_NODE_TYPE]: GraphicNodeView },
  proOptions: { hideAttribution: true },
  forceColorMode: 'light',
  minZoom: 0.05,
  maxZoom: 5,
  nodeDragThreshold: 10,
  deleteKeyCode: null,
  zoomOnDoubleClick: false,
} as const

const SELECTION_KEYS = ['Enter', ' ']
const CLOSE_UP_ZOOM = 2
const ZOOM_TIME_MS = 500
const OPENING_MS = 1000

/**
 * Must be rendered inside ReactFlowProvider and GraphicViewerProvider, as it uses the hooks of
 * both.
 */
export function CanvasBody(props: NodeGraphCanvasProps) {
  const { data, ruleCollection, isEditMode = false, title, renderLeftPanel } = props
  const { t } = useTranslation()
  const { getNode, getZoom, setCenter } = useReactFlow<CanvasNode>()
  const { panelOpen, setPanelOpen } = useGraphicViewer()
  const isList = useViewerSelection().selection === PARAMETER_KEY
  // Its panels cover the drawing.
  const isPhone = useIsExtraSmall()
  const [isLeftPanelOpen, setIsLeftPanelOpen] = useState(!isPhone)
  const ref = useRef<HTMLDivElement>(null)

  // Rules change in place: whoever changes one calls this.
  const [ruleEdits, redraw] = useReducer((count: number) => count + 1, 0)
  const rules = ruleCollection?.getRules() ?? []
  // A Map keeps the last entry of a key, so the reversal lets the first rule win: with rules A and
  // B on one shape, B is set first and A then replaces it.
  const ruleByShape = new Map(rules.toReversed().map((rule) => [getRuleShapeId(rule), rule]))
  const ruleOf = ({ id }: CanvasNode) => ruleByShape.get(id)
  const ids = getRuleSourceIds(rules)
  const values = useGraphicValues(ids, true)

  // The data is read only on the first render. Another drawing needs a new mount, which
  // NodeGraphEditorCanvas brings about by changing the provider's key.
  const [placed, setNodes] = useState(() => (data ?? []).map(toCanvasNode))
  // Only the placed nodes are state. The live ones are derived from them, so a new value does not
  // have to be written back.
  const nodes = useLiveNodes(placed, ruleOf, values, props.parameters, ruleEdits)
  // A viewer has nothing to save, so the conversion is skipped and getNodes gives an empty list
  // there.
  const stored = isEditMode ? nodes.map(toStoredNode) : []
  const { markChanged, ...saving } = useNodeSave(stored, props)
  const editing = useNodeEditing({ ref, nodes, setNodes, ruleOf, markChanged }, props)
  const onNodesChange = useCallback<OnNodesChange<CanvasNode>>(
    (changes) => setNodes((nodes) => changes.applyTo(nodes)),
    [],
  )

  // One unanswered point is enough to wait. Without points, or when editing, there is no wait at
  // all.
  const isOpening = useIsOpening(!isEditMode && ids.some((id) => !values.answeredIds.has(id)))
  const shown = isOpening ? nodes.filter(({ data }) => data.isBackgroundImage) : nodes

  // The picture can be selected as well, but only nodes with a rule count, since the right panel
  // is about rules.
  const selectedNodes = nodes.filter(
    (node) => node.selected && !node.data.isBackgroundImage && ruleOf(node),
  )
  const hasSelection = selectedNodes.length > 0
  // panelOpen is merely the wish; without a selection, or under the list, the panel stays away.
  const showsPanel = panelOpen && hasSelection && !isList
  const fit = useFit(ref, {
    followsSize: !isEditMode,
    besidePanel: showsPanel ? selectedNodes[0] : undefined,
  })

  // An empty canvas would keep the wish to be fitted, and jump with the first drop.
  const fitDrawing = useEffectEvent(() => !isList && shown.length > 0 && fit())
  // biome-ignore lint/correctness/useExhaustiveDependencies: the labels may reach beyond the picture
  useEffect(() => void fitDrawing(), [isList, isOpening])

  // It opens with a click or a key, not with the selection: a drag selects too, and it would lie in
  // the way.
  useEffect(() => {
    // Withdraws a wish that cannot be met. Otherwise the panel would spring open by itself at the
    // next selection, even one made by a drag.
    if (panelOpen && !showsPanel) setPanelOpen(false)
  }, [panelOpen, showsPanel, setPanelOpen])

  function selectFirstRule() {
    setPanelOpen(true)
    // An existing selection is kept, and the panel opens for that.
    if (hasSelection) return
    // Rules without a shape, or whose shape is not on the canvas, are passed over. If none is
    // left, id is undefined, no node is selected and the effect above closes the panel again.
    const id = rules.map(getRuleShapeId).find((id) => id && getNode(id))
    setNodes((nodes) => nodes.map((node) => ({ ...node, selected: node.id === id })))
  }

  // Steady, as are all that the canvas hands to every node: a new one would draw them all again.
  const zoomToNode = useCallback(
    (node: CanvasNode | undefined, zoom = getZoom()) => {
      if (!node || node.data.isBackgroundImage) return
      const { width, height } = sizeOf(node)
      const { x, y } = node.position
      // The target is the node's centre, not its corner: a node of 60 by 20 at (100, 40) is
      // centred on (130, 50).
      void setCenter(x + width / 2, y + height / 2, { zoom, duration: ZOOM_TIME_MS })
    },
    [getZoom, setCenter],
  )
  const steadyOptions = useMemo(() => {
    const hint = t('t4917')
    return {
      onNodeClick: () => setPanelOpen(true),
      // Opens the panel from the keyboard, for a node that has the focus.
      onKeyDown: ({ key }: KeyboardEvent) => SELECTION_KEYS.includes(key) && setPanelOpen(true),
      onNodeDoubleClick: (_: unknown, node: CanvasNode) => zoomToNode(node, CLOSE_UP_ZOOM),
      ariaLabelConfig: {
        'node.a11yDescription.default': hint,
        'node.a11yDescription.keyboardDisabled': hint,
      },
    }
  }, [t, setPanelOpen, zoomToNode])

  const controls = props.renderCustomControls?.({
    ...saving,
    fit,
    panelOpen: showsPanel,
    selectFirstRule,
    changeFont(isLarger) {
      // The sizes are changed inside the rules, which React cannot notice, hence the redraw that
      // follows.
      stepFontSizes(rules, isLarger)
      redraw()
    },
    getNodes: () => stored,
    // Stored nodes coming from outside are converted first, as the state holds canvas nodes only.
    setNodes: (nodes) => setNodes(nodes.map(toCanvasNode)),
    onBackgroundImageChange() {
      markChanged()
      fit()
    },
  })

  return (
    <Frame data-testid={props.testId}>
      <LiveValuesStatus values={values} />
      <Row>
        {renderLeftPanel && isLeftPanelOpen && (
          <SidePanel $width={250}>
            {renderLeftPanel({ closePanel: () => setIsLeftPanelOpen(false) })}
          </SidePanel>
        )}
        <Area ref={ref}>
          <Corner>
            {props.cornerControls}
            {renderLeftPanel && !isLeftPanelOpen && (
              <CanvasButton
                label={t('t895')}
                glyph={ICON.NO_EQUIPMENT}
                onClick={() => setIsLeftPanelOpen(true)}
              />
            )}
            {title && <Title title={title}>{title}</Title>}
          </Corner>
          <Layer inert={isList}>
            {controls}
            <ReactFlow<CanvasNode>
              {...FIXED_OPTIONS}
              {...steadyOptions}
              {...editing}
              nodes={shown}
              onNodesChange={onNodesChange}
            >
              <Background variant={BackgroundVariant.Lines} gap={EDITOR_GRID_GAP} />
            </ReactFlow>
          </Layer>
          {isList && (
            <ListLayer>
              <ParameterTable {...{ ids, values }} places={props.parameters} />
            </ListLayer>
          )}
        </Area>
        {showsPanel && props.renderRightPanel && (
          <SidePanel $width={300}>
            {props.renderRightPanel({
              selectedRules: selectedNodes.flatMap((node) => ruleOf(node) ?? []),
              selectedNodes,
              parametersData: values.parametersData,
              staleIds: values.staleIds,
              updateNodeStyles: redraw,
              updateNodeContent: redraw,
              zoomToNodeByRule(rule, zoom) {
                // A missing node is harmless because zoomToNode returns at once; a missing zoom
                // keeps the present one.
                zoomToNode(getNode(getRuleShapeId(rule) ?? ''), zoom)
                // On a phone the panel would hide the very node that was just centred.
                if (isPhone) setPanelOpen(false)
              },
            })}
          </SidePanel>
        )}
      </Row>
    </Frame>
  )
}

/**
 * A viewer's labels wait a moment for their values. Drawn at once, hundreds of spinners would hold
 * back the very requests that they wait for, and each label would be laid out twice.
 */
function useIsOpening(isAwaiting: boolean) {
  // It can only go from true to false. Points added later therefore do not hide the labels again.
  const [isOpening, setIsOpening] = useState(isAwaiting)
  // Set while rendering, so React starts over before it draws the children, and the labels appear
  // without an extra frame.
  if (isOpening && !isAwaiting) setIsOpening(false)
  useEffect(() => {
    // The upper limit of the wait: if the last answer comes after 400 ms the labels show then, and
    // if it never comes they show after 1000 ms.
    const timer = setTimeout(setIsOpening, OPENING_MS, false)
    return () => clearTimeout(timer)
  }, [])
  return isOpening
}
