import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { FlaggedRouteSwitch } from '@/runtime/routing/FlaggedRouteSwitch'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { routes } from '@/runtime/routing/routes'
import { GraphicFetchViewProvider } from './GraphicFetchViewProvider'
import { GraphicViewerHome } from './GraphicViewerHome'

const NodeGraphViewer = lazyComponent<object>(
  async () => (await import('./NodeGraphViewer')).NodeGraphViewer,
)
const CanvasViewer = lazyComponent<object>(
  async () => (await import('../diagram/CanvasViewer')).CanvasViewer,
)

const { home, showPath } = routes.pages.graphicViewer

export function GraphicViewerRoutes() {
  const isNodeGraph = useFeatureFlag('NewGraphicEditor')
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
