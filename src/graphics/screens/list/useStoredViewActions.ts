import { useRef } from 'react'
import { askBeforeClosing } from '@/runtime/routing/useLeaveGuard'
import type { View } from '@/unit/graphics/model/View'
import { beginMoves, changeView, type ViewPart } from '@/unit/graphics/storage/changeViews'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { SAVE_FAILURE, useListCommand } from './useListCommand'
import type { ViewList } from './useViewList'

export type StoredViewActions = ReturnType<typeof useStoredViewActions>

/** Changes to the cloud views. What cannot be written is taken back, and the user is told. */
export function useStoredViewActions({ storage, refresh }: ViewList) {
  const write = useListCommand(
    (work: () => Promise<void>) => askBeforeClosing(work().finally(refresh)),
    { ...SAVE_FAILURE, allowsOverlap: true },
  )
  const drag = useRef<ReturnType<typeof beginMoves>>(undefined)

  function relocate(how: 'nest' | 'move') {
    return (id: string, targetId: string) => {
      drag.current?.relocate(how, id, targetId)
      refresh()
    }
  }

  return {
    /** No drag may begin meanwhile: a write that fails would take its moves back too. */
    isWriting: write.isRunning,
    /** `parts` are those that must still be as the list shows them. */
    async change(
      shown: View,
      parts: readonly ViewPart[],
      apply: (storage: ViewStorage, view: View) => unknown,
    ) {
      if (!storage) return
      await write.run(() => changeView(storage, shown, parts, (view) => apply(storage, view)))
    },
    beginDrag() {
      drag.current = storage ? beginMoves(storage) : undefined
    },
    nest: relocate('nest'),
    move: relocate('move'),
    async endDrag() {
      if (drag.current) await write.run(drag.current.write)
    },
  }
}
