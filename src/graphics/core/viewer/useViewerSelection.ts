/*
 * Reads the viewer's mode from the query string and changes it by navigating, so the address is
 * its one store and no React state holds it.
 */
import { useLocation, useNavigate } from 'react-router'
import { routes } from '@/runtime/routing/routes'

export const LIST_VIEW_QUERY_KEY = 'listview'
export const GRAPH_EDIT_KEY = 'graphedit'
export const PARAMETER_KEY = 'parameters'

export type ViewerMode = typeof GRAPH_EDIT_KEY | typeof PARAMETER_KEY

/** Drawing or parameter list. It stands in the address, so that it outlasts a reload. */
export function useViewerSelection(viewId?: string) {
  const location = useLocation()
  const navigate = useNavigate()
  const query = new URLSearchParams(location.search)
  const selection: ViewerMode =
    query.get(LIST_VIEW_QUERY_KEY) === 'true' ? PARAMETER_KEY : GRAPH_EDIT_KEY

  function setSelection(mode: string) {
    const pathname = viewId ? routes.pages.graphicViewer.show(viewId) : location.pathname
    // Going back to the drawing drops the whole query and replaces the history entry.
    if (mode === GRAPH_EDIT_KEY) {
      void navigate(pathname, { replace: true })
    } else {
      // Other parameters stay: ?listview=1&a=b becomes ?listview=true&a=b, pushed as a new entry.
      query.set(LIST_VIEW_QUERY_KEY, 'true')
      void navigate({ pathname, search: `?${query}` })
    }
  }

  return { selection, setSelection, GRAPH_EDIT_KEY, PARAMETER_KEY }
}
