import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSteady } from '@/runtime/hooks/useSteady'
import { findDeviceByPointId, parseDataPointId } from '@/unit/devices/dataPointIds'
import { NodeType } from '@/unit/devices/enumerations'
import type { Rule } from '@/unit/graphics/model/Rules'
import {
  findRuleByShapeId,
  getRuleShapeId,
  getRuleSourceIds,
} from '@/unit/graphics/points/pointRules'
import type { LivePointState } from '@/unit/graphics/values/pointStates'
import { labelCellOf } from '../../core/canvas/cellStyles'
import type { CanvasCell, GraphCanvas } from '../../core/canvas/GraphCanvas'
import { GraphStates } from '../../core/canvas/GraphStates'
import { useIsMouseDown } from '../../core/canvas/useIsMouseDown'
import { useGraphicValues } from '../../core/useGraphicValues'
import { useGraphicViewer } from '../../core/viewer/GraphicViewerProvider'
import { useIoPoints } from '../node-graph/useIoPoints'
import { buildLabelTexts, getLocalLook, getViewLook } from './labelTexts'

export type LiveLabels = ReturnType<typeof useLiveLabels>

interface LiveLabelOptions {
  isEditMode: boolean
  /** For a local graphic, whose labels keep their size: whether the unit is G09 or G10. */
  local?: { isHM60A: boolean }
}

/** Keeps the labels at the values of their points, and opens the right panel for a clicked one. */
export function useLiveLabels(
  graph: GraphCanvas | null,
  rules: readonly Rule[],
  { isEditMode, local }: LiveLabelOptions,
) {
  const { t } = useTranslation()
  const { setPanelOpen } = useGraphicViewer()
  const isMouseDown = useIsMouseDown(graph)
  const ids = useSteady(useMemo(() => [...new Set(getRuleSourceIds(rules))], [rules]))
  const values = useGraphicValues(ids, Boolean(graph) && !isMouseDown)
  const addresses = useIoAddresses(ids)
  const [clickedCell, setClickedCell] = useState<CanvasCell>()
  // Before any text, since it takes each cell's present look as the one to go back to.
  const states = useMemo(() => graph && isEditMode && new GraphStates(graph), [graph, isEditMode])

  const { parametersData, alarms, answeredIds, staleIds } = values
  const isAnswered = answeredIds.size > 0
  const isAllAnswered = ids.every((id) => answeredIds.has(id))
  const labels = useMemo(() => {
    const points = new Map(parametersData.map((point) => [point.id, point]))
    const addressOf = ({ id = '', nodetype, node }: LivePointState) =>
      nodetype === NodeType.NODETYPE_GN ? node : addresses.get(id)
    const showTexts = (canvas: GraphCanvas, selectedId?: string, isStored = false) => {
      const texts = buildLabelTexts(rules, {
        ...{ points, alarms, addressOf, isEditMode, selectedId, t },
        // The draw editor shows the stored texts, and one without any could not be told from a shape.
        isAwaited: (id) => !isStored && !answeredIds.has(id),
        lookOf: local ? (rule) => getLocalLook(rule, local.isHM60A) : getViewLook,
      })
      canvas.setTextsInGraph(texts, { keepsSizes: Boolean(local) })
    }
    return { points, addressOf, showTexts }
  }, [rules, parametersData, alarms, answeredIds, addresses, isEditMode, local, t])

  function show(canvas: GraphCanvas) {
    if (states && isAnswered) states.setStates(rules, parametersData)
    labels.showTexts(canvas, clickedCell?.id ?? undefined)
  }
  // Before the first paint, which would show the values that the drawing was stored with.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `labels` stands for all that it reads
  useLayoutEffect(() => void (graph && show(graph)), [graph, labels, clickedCell])

  useEffect(() => {
    const isStale = (id: string) => staleIds.has(id) && labels.points.has(id)
    const stale = rules.filter(({ dataSource }) => isStale(dataSource.sourceId))
    graph?.getGraph().markStaleLabels(new Set(stale.map(getRuleShapeId)))
  }, [graph, rules, staleIds, labels])

  useEffect(() => {
    if (isEditMode) return
    const inAlarm = rules.filter(({ dataSource }) => alarms.has(dataSource.sourceId))
    const clicked = findRuleByShapeId(rules, clickedCell?.id ?? '') ?? []
    graph?.getGraph().raiseLabels(inAlarm.concat(clicked).flatMap((it) => getRuleShapeId(it) ?? []))
  }, [graph, rules, alarms, clickedCell, isEditMode])

  useEffect(() => {
    if (isAllAnswered) graph?.fitting.settle()
  }, [graph, isAllAnswered])

  const choose = useEffectEvent((label: CanvasCell) => {
    setClickedCell(label)
    // A label that still waits for its point has no text, but details all the same.
    if (label.value || findRuleByShapeId(rules, label.id ?? '')) setPanelOpen(true)
  })
  useEffect(() => {
    graph?.setGraphMap(({ cell }) => choose(labelCellOf(cell)), false)
    return () => void graph?.unsetGraphMap()
  }, [graph])

  /** The drawing to store: without what a rule's action or a click does to it at this moment. */
  function getDrawingToStore(canvas: GraphCanvas) {
    if (states) states.reset()
    labels.showTexts(canvas, undefined, true)
    const xml = canvas.getGraphXml()
    show(canvas)
    return xml
  }

  return {
    ids,
    values,
    points: labels.points,
    addressOf: labels.addressOf,
    clickedCell,
    /** A clicked label is white, which would hide a colour that the user chooses for it. */
    forgetClick: () => setClickedCell(undefined),
    getDrawingToStore,
  }
}

/** Each search goes through all points of a unit: too slow to repeat at every poll and edit. */
function useIoAddresses(ids: readonly string[]) {
  const ioPoints = useIoPoints(ids)
  return useMemo(() => {
    const ioIds = ids.filter((id) => parseDataPointId(id)?.nodetype !== NodeType.NODETYPE_GN)
    return new Map(ioIds.map((id) => [id, findDeviceByPointId(id, ioPoints)?.addr]))
  }, [ids, ioPoints])
}
