/*
 * Edits a view on the diagram canvas: labels are made from dragged points, and labels or plain
 * shapes are restyled. CanvasViewPage supplies the opened view and the function that saves it.
 * ViewEditor works on copied rules held in a draft, which the live labels show on the graph. A
 * save sends the drawing and the rules together, and the draft counts as saved only when that
 * succeeds. While it has changes, leaving the page asks first.
 */
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useModal } from '@/runtime/modals/useModal'
import { useLeaveGuard } from '@/runtime/routing/useLeaveGuard'
import type { Rule, RuleStyles } from '@/unit/graphics/model/Rules'
import {
  copyRules,
  type DroppedPoint,
  findRuleByShapeId,
  type Look,
} from '@/unit/graphics/points/pointRules'
import type { CanvasCell, GraphCanvas } from '../../core/canvas/GraphCanvas'
import {
  DEFAULT_CANVAS_FILL_COLOR,
  DEFAULT_CANVAS_FONT_COLOR,
  DEFAULT_CANVAS_FONT_SIZE,
} from '../../core/canvas/labelDefaults'
import { type PointTree, useParameterTree } from '../../core/nodes/useParameterTree'
import { BackgroundUploadModal } from '../editing/BackgroundUploadModal'
import { ColorPickerInput } from '../editing/ColorPickerInput'
import { FieldRow, FontSizeSelect } from '../editing/propertyFields'
import { CanvasPropertyPanel } from './CanvasPropertyPanel'
import { CanvasViewPage, type OpenedView } from './CanvasViewPage'
import { EditorLayout } from './EditorLayout'
import { getViewLook } from './labelTexts'
import { ToolButton } from './toolbarParts'
import { useDiagram } from './useDiagram'
import { useDraft } from './useDraft'
import { useLiveLabels } from './useLiveLabels'

/**
 * Gives each new label its size and both colours explicitly, from the same defaults that the font
 * fields fall back on.
 */
const NEW_LABEL: Look = {
  display: { unit: true, parameterName: true, address: true },
  styles: {
    fontSize: DEFAULT_CANVAS_FONT_SIZE,
    color: DEFAULT_CANVAS_FONT_COLOR,
    backgroundColor: DEFAULT_CANVAS_FILL_COLOR,
  },
}

type StyleName = keyof RuleStyles

/** For a shape: a label takes its look from its rule. */
const SHAPE_STYLERS: Record<
  StyleName,
  (graph: GraphCanvas, cell: CanvasCell, value: string) => void
> = {
  fontSize: (graph, cell, size) => graph.setCellFontSize(cell, size),
  color: (graph, cell, color) => graph.setFontColor(cell, color),
  backgroundColor: (graph, cell, color) => graph.setBackgroundColor(cell, false, color),
}

/** Edits a view of the storage on the diagram canvas. */
export function CanvasRemoteEditor() {
  // Held above CanvasViewPage, which makes its children anew for each view, so the state of the
  // tree outlasts a change of view.
  const tree = useParameterTree()
  return (
    <CanvasViewPage opensPanel>
      {(opened) => (
        <>
          {tree.pollers}
          <ViewEditor {...opened} tree={tree} />
        </>
      )}
    </CanvasViewPage>
  )
}

function ViewEditor(props: OpenedView & { tree: PointTree }) {
  const { view, save, isSaving, refusal, tree } = props
  const { t } = useTranslation()
  const { showSuccess } = useNotices()
  const diagram = useDiagram(view.xml, true)
  const { graph } = diagram
  // The draft starts from a copy, so the edits do not reach the rules of the opened view.
  const draft = useDraft(graph, () => copyRules(view))
  const live = useLiveLabels(graph, draft.rules, { isEditMode: true })
  const { addRule, hasChanges } = draft
  useLeaveGuard(hasChanges && 'ask')

  // Must keep its identity, or a drag under way would end; it changes only with addRule. Of the
  // dropped point only the id and the name go into the rule.
  const createRule = useCallback(
    ({ id, name }: DroppedPoint, cellId: string) => addRule({ id, name }, NEW_LABEL, cellId),
    [addRule],
  )
  const [openBackgroundDialog] = useModal(BackgroundUploadModal, {
    closesAtOnce: true,
    // The picture changes the graph only after applyGraph, which is why the call is chained.
    // Without a graph nothing happens.
    onPicture: ({ image, width, height, isSvg }) =>
      graph?.setBackgroundImage(image, width, height, isSvg).applyGraph(),
  })

  // The save answers false on failure instead of throwing, so the early return skips both the mark
  // and the success notice. The mark is prepared before the wait, ahead of whatever is edited
  // meanwhile.
  async function store(canvas: GraphCanvas) {
    const markSaved = draft.beginSave()
    if (!(await save(live.getDrawingToStore(canvas), draft.rules))) return
    markSaved()
    showSuccess('t3059')
  }

  // Applies one style to the shown rule and to each selected cell. With nothing selected the list
  // is empty, and the shown rule, the first of the draft, is still changed. With one label and one
  // plain shape selected, the label's rule and the shape itself get the value.
  function restyle(shown: Rule, selected: readonly CanvasCell[], name: StyleName, value: string) {
    live.forgetClick()
    // The changes to the rules, the shapes and the draft's record all run inside one gesture named
    // after the style, so the history sees them together.
    graph?.history.duringGesture(name, () => {
      shown.setStyles(name, value)
      for (const cell of selected) {
        const rule = findRuleByShapeId(draft.rules, cell.id ?? '')
        // Setting the style on a label's cell would not do, since its look comes from the rule;
        // only a cell without a rule is styled directly.
        if (rule) rule.setStyles(name, value)
        else SHAPE_STYLERS[name](graph, cell, value)
      }
      draft.recordLooks()
    })
  }

  return (
    <EditorLayout
      {...{ diagram, live, tree, createRule }}
      viewName={view.name}
      tools={
        <ToolButton
          label={t('t3200')}
          glyph={ICON.GRAPHICEDIT}
          onClick={() => openBackgroundDialog()}
        />
      }
      saving={{
        ...{ isSaving, hasChanges, refusal },
        onSave: graph ? () => void store(graph) : undefined,
      }}
      panel={
        <CanvasPropertyPanel
          {...{ graph, draft, live }}
          renderFont={(rule, selected) => (
            <FontFields
              rule={rule}
              onChange={(name, value) => restyle(rule, selected, name, value)}
            />
          )}
        />
      }
    />
  )
}

function FontFields({
  rule,
  onChange,
}: {
  rule: Rule
  onChange: (name: StyleName, value: string) => void
}) {
  const { t } = useTranslation()
  // A rule may lack a colour; the pickers then start from the canvas defaults.
  const { fontSize, color, backgroundColor } = getViewLook(rule)
  return (
    <FieldRow>
      <FontSizeSelect size={fontSize} onChange={(size) => onChange('fontSize', size)} />
      <ColorPickerInput
        name="font-color"
        label={t('t3649')}
        defaultValue={color || DEFAULT_CANVAS_FONT_COLOR}
        onChange={(chosen) => onChange('color', chosen)}
      />
      <ColorPickerInput
        name="background-color"
        label={t('t3650')}
        defaultValue={backgroundColor || DEFAULT_CANVAS_FILL_COLOR}
        onChange={(chosen) => onChange('backgroundColor', chosen)}
      />
    </FieldRow>
  )
}
