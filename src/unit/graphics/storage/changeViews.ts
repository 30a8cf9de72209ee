// Changes to the stored views that hold only if they are written.
import { inTurn } from '@/lib/inTurn'
import { collectTreeNodes } from '@/lib/trees'
import { type Rule, Rules } from '../model/Rules'
import type { View } from '../model/View'
import { type StorageResult, toFailure } from './connector'
import type { ViewStorage } from './ViewStorage'

export interface ViewEdits {
  xml: string
  rules: readonly Rule[]
}

/**
 * Makes the change and writes it, or takes it back and fails. One at a time: taking one back must not
 * undo another.
 */
export function changeViews(storage: ViewStorage, change: () => unknown): Promise<void> {
  return inTurn(storage, () => {
    const restore = rememberTree(storage)
    try {
      change()
    } catch (error) {
      restore()
      throw error
    }
    return writeOrRestore(storage, restore)
  })
}

/** Every write takes all views along, so edits stay in a view only when its own succeeds. */
export function storeView(
  storage: ViewStorage,
  view: View,
  edits: ViewEdits,
): Promise<StorageResult> {
  return inTurn(storage, async () => {
    // A write without the view would pass for its save.
    if (storage.getViewById(view.id) !== view) return toFailure(new Error('t3819'))
    const { xml, rules, updatedAt } = view
    const editedRules = new Rules().importRules(edits.rules)
    Object.assign(view, { xml: edits.xml, rules: editedRules, updatedAt: Date.now() })
    const result = await storage.update()
    if (!result.succeeded) Object.assign(view, { xml, rules, updatedAt })
    return result
  })
}

/** For the moves of a drag, which show at once. Gives the call that writes them all, or none. */
export function beginMoves(storage: ViewStorage): () => Promise<void> {
  const restore = rememberTree(storage)
  return () => inTurn(storage, () => writeOrRestore(storage, restore))
}

/** In turn with the changes: the views that it reads would replace one that is made meanwhile. */
export function rereadViews(storage: ViewStorage): Promise<void> {
  return inTurn(storage, () => storage.connect())
}

export async function writeOrRestore(storage: ViewStorage, restore: () => void) {
  const { error } = await storage.update()
  if (!error) return
  restore()
  throw error
}

/** Without the drawings, which an editor may save while the write is under way. */
function rememberTree(storage: ViewStorage) {
  const topLevel = [...storage.views]
  const views: View[] = []
  collectTreeNodes(topLevel, 'subViews', views)
  const fields = views.map(({ name, updatedAt, subViews }) => ({
    name,
    updatedAt,
    subViews: [...subViews],
  }))
  return () => {
    for (const [position, view] of views.entries()) Object.assign(view, fields[position])
    storage.views = topLevel
    storage.applySortIndices()
  }
}
