import type { WidgetLayout } from '@/design/components/dashboard/dashboardState'
import { persistentStore } from '@/lib/stores'

const STORE_KEY = 'homeDashboardLayout'

interface LayoutEntry {
  id: string
  layout: WidgetLayout
}

/** Where the user left a widget. A damaged entry counts as none. */
export function readStoredLayout(id: string): WidgetLayout | undefined {
  const entries = persistentStore.getJson<(Partial<LayoutEntry> | null)[]>(STORE_KEY)
  if (!Array.isArray(entries)) return undefined
  const layout = entries.find((entry) => String(entry?.id) === id)?.layout
  const isSound = [layout?.x, layout?.y, layout?.w, layout?.h].every(Number.isFinite)
  return isSound ? layout : undefined
}

export function storeLayouts(widgets: readonly LayoutEntry[] | undefined) {
  // The grid reports an empty list before it has been given the widgets.
  if (!widgets?.length) return
  persistentStore.setJson(
    STORE_KEY,
    widgets.map(({ id, layout }) => ({ id, layout })),
  )
}
