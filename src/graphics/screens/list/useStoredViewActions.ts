import { useRef } from 'react'
import { beginMoves, changeViews } from '@/unit/graphics/storage/changeViews'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import { SAVE_FAILURE, useListCommand } from './useListCommand'
import type { ViewList } from './useViewList'

export type StoredViewActions = ReturnType<typeof useStoredViewActions>

/** Changes to the cloud views. What cannot be written is taken back, and the user is told. */
export function useStoredViewActions({ storage, refresh }: ViewList) {
  const write = useListCommand((work: () => Promise<void>) => work().finally(refresh), {
    ...SAVE_FAILURE,
    allowsOverlap: true,
  })
  const writeMoves = useRef<() => Promise<void>>(undefined)

  function relocate(how: 'nest' | 'move') {
    return (id: string, targetId: string) => {
      storage?.[how](id, targetId)
      refresh()
    }
  }

  return {
    /** No drag may begin meanwhile: a write that fails would take its moves back too. */
    isWriting: write.isRunning,
    async change(apply: (storage: ViewStorage) => unknown) {
      if (storage) await write.run(() => changeViews(storage, () => apply(storage)))
    },
    beginDrag() {
      writeMoves.current = storage ? beginMoves(storage) : undefined
    },
    nest: relocate('nest'),
    move: relocate('move'),
    async endDrag() {
      if (writeMoves.current) await write.run(writeMoves.current)
    },
  }
}
