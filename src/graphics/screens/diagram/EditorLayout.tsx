/*
 * Arranges a label editor by filling the slots of the shared viewer layout with a toolbar, a point
 * panel and the caller's right panel. Its own state is whether the left panel is open: the panel's
 * close callback clears it, and the toolbar button that then appears sets it again. The diagram,
 * the live labels and the save state come from the caller and are passed through.
 */
import { type ComponentProps, type ReactNode, useState } from 'react'
import type { PointTree } from '../../core/nodes/useParameterTree'
import { ZoomControls } from '../../core/viewer/ZoomControls'
import { CanvasParameterPanel } from './CanvasParameterPanel'
import { GraphicViewerLayout } from './GraphicViewerLayout'
import { EditorToolbar, SaveButton } from './toolbarParts'
import type { Diagram } from './useDiagram'
import type { LiveLabels } from './useLiveLabels'

interface EditorLayoutProps {
  viewName: string
  diagram: Diagram
  live: LiveLabels
  tree: PointTree
  createRule: ComponentProps<typeof CanvasParameterPanel>['createRule']
  /** Further buttons. */
  tools?: ReactNode
  saving: ComponentProps<typeof SaveButton>
  panel: ReactNode
}

/** An editor of labels: the points to drag from on the left, the chosen label on the right. */
export function EditorLayout(props: EditorLayoutProps) {
  const { viewName, diagram, live, tree, createRule, tools, saving, panel } = props
  // A closed panel is unmounted and not just hidden, so state that it holds itself starts afresh
  // when it is opened again.
  const [leftPanelOpen, setLeftPanelOpen] = useState(true)
  return (
    <GraphicViewerLayout
      {...{ diagram, live, panel }}
      toolbar={
        <EditorToolbar
          viewName={viewName}
          openTree={leftPanelOpen ? undefined : () => setLeftPanelOpen(true)}
        >
          {tools}
          <ZoomControls {...diagram} />
          <SaveButton {...saving} />
        </EditorToolbar>
      }
      leftPanel={
        leftPanelOpen && (
          <CanvasParameterPanel
            {...{ graph: diagram.graph, tree, createRule }}
            closePanel={() => setLeftPanelOpen(false)}
          />
        )
      }
    />
  )
}
