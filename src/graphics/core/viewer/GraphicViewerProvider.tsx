import { createContext, type PropsWithChildren, use, useMemo, useState } from 'react'

interface GraphicViewer {
  /** Whether the details panel is open. */
  panelOpen: boolean
  /** The keys of its expanded sections, which outlast its closing. */
  panelOpenItems: string[]
  setPanelOpen: (isOpen: boolean) => void
  setPanelOpenItems: (keys: string[]) => void
}

const GraphicViewerContext = createContext<GraphicViewer | undefined>(undefined)

export function GraphicViewerProvider({
  hasRules = false,
  children,
}: PropsWithChildren<{ hasRules?: boolean }>) {
  const [panelOpen, setPanelOpen] = useState(hasRules)
  const [panelOpenItems, setPanelOpenItems] = useState<string[]>([])
  const viewer = useMemo(
    () => ({ panelOpen, panelOpenItems, setPanelOpen, setPanelOpenItems }),
    [panelOpen, panelOpenItems],
  )
  return <GraphicViewerContext value={viewer}>{children}</GraphicViewerContext>
}

export function useGraphicViewer() {
  const viewer = use(GraphicViewerContext)
  if (!viewer) throw new Error('useGraphicViewer must be used within a GraphicViewerProvider')
  return viewer
}
