/*
 * Chooses the viewer by feature flag and sets up its two routes, one for a named view and one for
 * the home screen. Both lie within one provider, so the gathered views and the files already read
 * outlast a move between them.
 */
import { useEffect } from 'react'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { FlaggedRouteSwitch } from '@/runtime/routing/FlaggedRouteSwitch'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { routes } from '@/runtime/routing/routes'
import { GraphicFetchViewProvider } from './GraphicFetchViewProvider'
import { GraphicViewerHome } from './GraphicViewerHome'

/**
 * Shared by the early load and the lazy component: a module that `import()` has loaded once is not
 * fetched again, so the screen finds its code ready.
 */
const loadNodeGraph = async () => (await import('./NodeGraphViewer')).NodeGraphViewer
const loadDiagram = async () => (await import('../diagram/CanvasViewer')).CanvasViewer
const NodeGraphViewer = lazyComponent<object>(loadNodeGraph)
const CanvasViewer = lazyComponent<object>(loadDiagram)

const { home, showPath } = routes.pages.graphicViewer

export function GraphicViewerRoutes() {
  const isNodeGraph = useFeatureFlag('NewGraphicEditor')
  // While the views are still being read. A failure is told when the screen needs its code.
  useEffect(() => void (isNodeGraph ? loadNodeGraph : loadDiagram)().catch(() => {}), [isNodeGraph])
  return (
    <GraphicFetchViewProvider>
      <FlaggedRouteSwitch
        redirectToIndex={false}
        routes={[
          { path: showPath, component: isNodeGraph ? NodeGraphViewer : CanvasViewer },
          { path: home, component: GraphicViewerHome },
        ]}
      />
    </GraphicFetchViewProvider>
  )
}
