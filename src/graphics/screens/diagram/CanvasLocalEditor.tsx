/*
 * Opens a local graphic file, lets the user place and style labels on its drawing, and writes the
 * result back to the file. The outer component waits for the file and the units; LocalEditor then
 * joins the diagram, the draft of the rules and the live labels. The mappings of the file become
 * rules for editing, and on saving the rules become data points of the file again. The draft tells
 * whether there is something to save, which also decides whether leaving the page asks first.
 */
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { UnitsGuard } from '@/runtime/page/UnitsGuard'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import { useUnit } from '@/runtime/site/UnitProvider'
import { buildLocalGraphicFile } from '@/unit/graphics/files/localGraphic'
import {
  buildRules,
  type DroppedPoint,
  localDataPointsToRules,
} from '@/unit/graphics/points/pointRules'
import { rulesToLocalDataPoints } from '@/unit/graphics/points/rulePoints'
import type { GraphCanvas } from '../../core/canvas/GraphCanvas'
import { GraphicLocalViewProvider, useLocalView } from '../../core/files/GraphicLocalViewProvider'
import { type PointTree, useParameterTree } from '../../core/nodes/useParameterTree'
import { GraphicViewerProvider } from '../../core/viewer/GraphicViewerProvider'
import { LocalFontSizes } from '../editing/propertyFields'
import { useGraphicFileSave } from '../save/useGraphicFileSave'
import { CanvasPropertyPanel } from './CanvasPropertyPanel'
import { EditorLayout } from './EditorLayout'
import { useDiagram } from './useDiagram'
import { useDraft } from './useDraft'
import { useLiveLabels } from './useLiveLabels'

/**
 * The two generations read the codes the other way round: '0' is the small size on the newer and
 * the large one on the older.
 */
const SIZE_CODES = { newer: { small: '0', large: '1' }, older: { small: '1', large: '0' } }
const NEW_DISPLAY = { assetName: true, parameterName: true, unit: true }

/** Edits a graphic of the unit's own display on the diagram canvas. */
export function CanvasLocalEditor() {
  const { loadError } = useUnit()
  // The tree is held above the provider of the file, so its state does not depend on whether the
  // file has been loaded yet.
  const tree = useParameterTree({ isLoginUnitOnly: true })
  return (
    <GraphicLocalViewProvider
      renderMissing={({ isLoading }) => (
        <UnitsGuard
          isLoading={isLoading && !loadError}
          isFailed
          onRetry={() => location.reload()}
        />
      )}
    >
      <UnitsGuard>
        <GraphicViewerProvider hasRules>
          {tree.pollers}
          <LocalEditor tree={tree} />
        </GraphicViewerProvider>
      </UnitsGuard>
    </GraphicLocalViewProvider>
  )
}

function LocalEditor({ tree }: { tree: PointTree }) {
  const graphic = useLocalView()
  const { t } = useTranslation()
  const saveFile = useGraphicFileSave()
  const diagram = useDiagram(graphic.xml, true)
  const { graph } = diagram
  const draft = useDraft(graph, () =>
    buildRules(localDataPointsToRules(graphic.mappings, graphic.points)),
  )
  const live = useLiveLabels(graph, draft.rules, { isEditMode: true, local: graphic })
  const { addRule, hasChanges } = draft
  useLeaveGuard(hasChanges && 'ask')

  // Both the size of a new label and the choices in the panel come from this pair, so they agree
  // on what a code means.
  const { small, large } = SIZE_CODES[graphic.isHM60A ? 'newer' : 'older']
  // Kept by useCallback because a new function would end a drag under way. It stays the same as
  // long as addRule and the small size do. The id of the point also serves as the name of its rule
  // here.
  const createRule = useCallback(
    (point: DroppedPoint, cellId: string) =>
      addRule(
        { ...point, name: point.id },
        { display: NEW_DISPLAY, styles: { fontSize: small } },
        cellId,
      ),
    [addRule, small],
  )

  async function store(canvas: GraphCanvas) {
    const { file, unmatched } = graphic
    // Called before the file is awaited; the function it returns runs only if saveFile reports
    // success, so a failed save is never marked as saved.
    const markSaved = draft.beginSave()
    // The unmatched entries of the opened file are handed on with the rules.
    const records = rulesToLocalDataPoints(draft.rules, canvas, unmatched)
    if (await saveFile(file, () => buildLocalGraphicFile(graphic.opened, records, t))) markSaved()
  }

  return (
    <EditorLayout
      {...{ diagram, live, tree, createRule }}
      viewName={graphic.file.name}
      saving={{ hasChanges, onSave: graph ? () => void store(graph) : undefined }}
      panel={
        <CanvasPropertyPanel
          isLocal
          {...{ graph, draft, live }}
          renderFont={(rule) => (
            <LocalFontSizes
              sizes={[
                [small, 't3625'],
                [large, 't3626'],
              ]}
              size={rule.styles.fontSize}
              onChange={(code) => {
                // The rule is changed first, and the draft then records its look.
                rule.setStyles('fontSize', code)
                draft.recordLooks()
              }}
            />
          )}
        />
      }
    />
  )
}
