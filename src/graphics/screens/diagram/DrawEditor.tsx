/*
 * Lets a user draw on a view and save the result. The page wrapper hands over the opened view,
 * whose xml becomes an editable canvas, and that one diagram object then feeds the layout, the
 * toolbar and the side panel. The toolbar acts directly on the canvas, and a save reads the xml
 * back from it together with the draft's rules. Until the canvas exists, the panel is left out and
 * undo, redo and delete do nothing.
 */
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { notification } from '@/design/foundation/notifications/notification'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import { copyRules } from '@/unit/graphics/points/pointRules'
import type { GraphCanvas } from '../../core/canvas/GraphCanvas'
import { ZoomControls } from '../../core/viewer/ZoomControls'
import { CanvasViewPage, type OpenedView } from './CanvasViewPage'
import { DrawPanel } from './DrawPanel'
import { GraphicViewerLayout } from './GraphicViewerLayout'
import { EditorToolbar, SaveButton, ToolButton } from './toolbarParts'
import { type Diagram, useDiagram } from './useDiagram'
import { useDraft } from './useDraft'

/** Draws free shapes on a view. It reads no values, and asks nothing on leaving. */
export function DrawEditor() {
  return <CanvasViewPage>{(opened) => <DrawViewPage {...opened} />}</CanvasViewPage>
}

function DrawViewPage(opened: OpenedView) {
  const diagram = useDiagram(opened.view.xml, true)
  return (
    <GraphicViewerLayout
      diagram={diagram}
      toolbar={<DrawToolbar {...opened} diagram={diagram} />}
      panel={diagram.graph && <DrawPanel graph={diagram.graph} />}
    />
  )
}

function DrawToolbar({
  view,
  keepOpened,
  save,
  isSaving,
  refusal,
  diagram,
}: OpenedView & { diagram: Diagram }) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { graph } = diagram
  // The draft keeps the copy that this function gives on the first render, so a later `view` does
  // not replace rules that are being edited.
  const { rules, hasChanges } = useDraft(graph, () => copyRules(view))
  // `hasChanges` is a boolean, so this runs when the draft starts to differ from the saved state
  // and not at each further edit.
  useEffect(() => {
    if (hasChanges) keepOpened()
  }, [hasChanges, keepOpened])

  async function store(canvas: GraphCanvas) {
    // A rule whose label was deleted is no longer in `rules`, while one that came without a label
    // still is. A falsy result of the save ends here without a notice.
    if (!(await save(canvas.getGraphXml(), rules))) return
    notification.info({ message: t('t721'), description: t('t3059'), duration: 3, theme })
  }

  return (
    <>
      <EditorToolbar viewName={view.name}>
        <ZoomControls {...diagram} />
        <SaveButton
          {...{ isSaving, refusal }}
          onSave={graph ? () => void store(graph) : undefined}
        />
        <ToolButton label={t('t964')} glyph={ICON.UNDO} onClick={() => graph?.undo()} />
        <ToolButton label={t('t3062')} glyph={ICON.REDO} onClick={() => graph?.redo()} />
        <ToolButton label={t('t2215')} glyph={ICON.TRASH} onClick={() => graph?.deleteCells()} />
      </EditorToolbar>
      {rules.length > 0 && <StaleWarning>{t('t4955')}</StaleWarning>}
    </>
  )
}
