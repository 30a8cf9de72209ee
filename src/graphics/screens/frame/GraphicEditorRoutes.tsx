/*
 * Maps the graphics paths to their pages, each loaded on demand. One feature flag decides whether
 * the remote and the local editor are the node graph or the canvas ones, so the two always switch
 * together. The edit and draw paths also carry the flag 'SCADAEdit', while the list and the local
 * editor carry none. Mounting the routes also keeps the session alive.
 */
import { useEffect, useEffectEvent } from 'react'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { FlaggedRouteSwitch } from '@/runtime/routing/FlaggedRouteSwitch'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { routes } from '@/runtime/routing/routes'
import { useKeepSessionAlive } from '@/runtime/session/keepAlive'

// Each in a chunk of its own: the list loads no canvas, and no editor loads the other's.
const GraphicListPage = lazyComponent<object>(
  async () => (await import('./GraphicListPage')).GraphicListPage,
)
const NodeGraphRemoteEditor = lazyComponent<object>(
  async () => (await import('../editor/NodeGraphRemoteEditor')).NodeGraphRemoteEditor,
)
const NodeGraphLocalEditor = lazyComponent<object>(
  async () => (await import('../editor/NodeGraphLocalEditor')).NodeGraphLocalEditor,
)
const CanvasRemoteEditor = lazyComponent<object>(
  async () => (await import('../diagram/CanvasRemoteEditor')).CanvasRemoteEditor,
)
const CanvasLocalEditor = lazyComponent<object>(
  async () => (await import('../diagram/CanvasLocalEditor')).CanvasLocalEditor,
)
const DrawEditor = lazyComponent<object>(
  async () => (await import('../diagram/DrawEditor')).DrawEditor,
)

export function GraphicEditorRoutes() {
  const isNodeGraph = useFeatureFlag('NewGraphicEditor')
  // As an effect event it can be left out of the dependencies: the effect runs on mount, and a new
  // callback from a later render does not run it again.
  const keepSessionAlive = useEffectEvent(useKeepSessionAlive())
  useEffect(() => keepSessionAlive(), [])

  const { graphicEditor, graphicLocalEditor } = routes.pages
  return (
    <FlaggedRouteSwitch
      redirectToIndex={false}
      routes={[
        {
          path: graphicEditor.showEditPath,
          flag: 'SCADAEdit',
          component: isNodeGraph ? NodeGraphRemoteEditor : CanvasRemoteEditor,
        },
        { path: graphicEditor.showDrawPath, flag: 'SCADAEdit', component: DrawEditor },
        { path: graphicEditor.listPath, component: GraphicListPage },
        {
          path: graphicLocalEditor.showLocalGraphicEditPath,
          component: isNodeGraph ? NodeGraphLocalEditor : CanvasLocalEditor,
        },
      ]}
    />
  )
}
