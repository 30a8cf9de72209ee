// Changes to the stored views that hold only if they are written. Others write the same file: each
// change is put into what is stored by then.
import { inTurn } from '@/lib/inTurn'
import { type Rule, Rules } from '../model/Rules'
import type { View } from '../model/View'
import { type StorageResult, toFailure } from './connector'
import type { ViewStorage } from './ViewStorage'

export interface ViewEdits {
  xml: string
  rules: readonly Rule[]
}

/** What an editor keeps of the view that it has opened. */
export interface OpenedView {
  id: string
  name: string
  /** As `contentOf` gave it then. The storage's own copy is renewed by every reading. */
  content: string | undefined
}

export type SaveResult = StorageResult & {
  /** What somebody else has made of the view meanwhile. To save all the same, name it as the content. */
  rival?: Pick<OpenedView, 'content'>
}

export type ViewPart = 'name' | 'xml' | 'rules'

/** Makes the change and writes it, or takes it back and fails. One at a time. */
export function changeViews(storage: ViewStorage, change: () => unknown): Promise<void> {
  return inTurn(storage, () => write(storage, change))
}

/**
 * For a change to one view, as the user sees it. It fails if somebody else has changed these parts of
 * it, or deleted it.
 */
export function changeView(
  storage: ViewStorage,
  shown: View,
  parts: readonly ViewPart[],
  change: (view: View) => unknown,
): Promise<void> {
  return inTurn(storage, () => {
    // Not the storage's own copy, which another change may have read anew since.
    const seen = stateOf(shown, parts)
    return write(storage, () => {
      const view = storage.getViewById(shown.id)
      if (!view || stateOf(view, parts) !== seen) throw new Error('t5297')
      change(view)
    })
  })
}

/** Of a drawing with its labels; nothing where there is no view. */
export function contentOf(view: View | null | undefined): string | undefined {
  return stateOf(view, ['xml', 'rules'])
}

/** Never fails: the result tells. A deleted view comes back at the end of the top level. */
export async function storeView(
  storage: ViewStorage,
  { id, name, content }: OpenedView,
  edits: ViewEdits,
): Promise<SaveResult> {
  let rival: SaveResult['rival']
  try {
    await changeViews(storage, () => {
      const stored = storage.getViewById(id)
      const found = contentOf(stored)
      if (found !== content) {
        rival = { content: found }
        throw new Error('t3819')
      }
      const rules = new Rules().importRules(edits.rules)
      const view = stored ?? storage.importView({ id, name })
      Object.assign(view, { xml: edits.xml, rules, updatedAt: Date.now() })
    })
    return { succeeded: true }
  } catch (error) {
    return { ...toFailure(error), rival }
  }
}

/** For the moves of a drag, which show at once. `write` stores them all, or none. */
export function beginMoves(storage: ViewStorage) {
  const moves: [how: 'move' | 'nest', id: string, targetId: string][] = []
  const isGone = (id: string) => !storage.getViewById(id)
  let views = storage.getViews()

  /** An earlier change may have read the views anew, or taken them back, in the middle of the drag. */
  function repeat() {
    if (views === storage.getViews()) return
    views = storage.getViews()
    for (const [how, id, targetId] of moves) storage[how](id, targetId)
  }

  return {
    relocate(...move: (typeof moves)[number]) {
      const [how, id, targetId] = move
      repeat()
      storage[how](id, targetId)
      moves.push(move)
    },
    write: () =>
      changeViews(storage, () => {
        if (moves.some(([, ...ids]) => ids.some(isGone))) throw new Error('t5297')
        repeat()
      }),
  }
}

/** In turn with the changes: the views that it reads would replace one that is made meanwhile. */
export function rereadViews(storage: ViewStorage): Promise<void> {
  return inTurn(storage, () => storage.connect())
}

/**
 * For a screen that shows the views as they are known. It leaves them alone where nothing was stored, and
 * reads nothing for a screen that was left before its turn: changes wait for that.
 */
export function renewViews(storage: ViewStorage, isWanted = () => true): Promise<void> {
  return inTurn(storage, async () => {
    if (isWanted()) await storage.renew()
  })
}

async function write(storage: ViewStorage, change: () => unknown) {
  try {
    await storage.renew()
    change()
    const { error } = await storage.update()
    if (error) throw error
  } catch (error) {
    await storage.revert()
    throw error
  }
}

function stateOf(view: View | null | undefined, parts: readonly ViewPart[]) {
  return view ? JSON.stringify(parts.map((part) => view[part])) : undefined
}
