import { useLayoutEffect, useState } from 'react'
import { useNotices } from '@/runtime/hooks/useNotices'
import {
  assignCaseToTree,
  canMoveCase,
  isOpenToCases,
  moveDescription,
  removeCaseFromTree,
} from '@/unit/layout/caseMoves'
import type { DiscoveryTableRow } from '@/unit/layout/layoutRow'
import {
  buildCompressorControlTree,
  caseIdsUnder,
  keepOpenable,
  pathToCase,
} from '@/unit/layout/layoutTree'
import { useRefriglayout } from '../RefrigLayoutProvider'

/** A tick is never stored: it is read from the tree, so a move that is refused leaves none. */
export function useCaseAssignment() {
  const layout = useRefriglayout()
  const { discoveryTableData: rows, compressorControlData: tree, update } = layout
  const { showError } = useNotices()
  const [selectedId, select] = useState<number>()
  const [wantedOpen, setWantedOpen] = useState<readonly number[]>([])
  const [caseToMove, setCaseToMove] = useState<DiscoveryTableRow>()

  // The steps before this one may have changed any row.
  useLayoutEffect(() => {
    update((now) => buildCompressorControlTree(now.discoveryTableData, now.compressorControlData))
  }, [update])

  const openIds = keepOpenable(wantedOpen, tree)
  const tickedIds = new Set(caseIdsUnder(tree, selectedId))
  const takesCases = isOpenToCases(selectedId, tree, layout.allowMultiCaseCreation)

  function refuse() {
    showError('t225', { title: 't832', seconds: 3, testId: 'suctionGroup-rescan-notification' })
  }

  function assign(row: DiscoveryTableRow, targetId: number) {
    if (!canMoveCase(rows, targetId, tree, row.deviceId)) refuse()
    else update(assignCaseToTree(tree, row, targetId, rows))
  }

  function free(row: DiscoveryTableRow) {
    if (row.cfg === '1' && !canMoveCase(rows, selectedId, tree, row.deviceId)) refuse()
    else update(removeCaseFromTree(tree, row, rows))
  }

  function toggleCase(row: DiscoveryTableRow) {
    if (selectedId === undefined) return
    // With the tree closed the target is out of sight, so a click only shows where the case is.
    if (openIds.length === 0) setWantedOpen(pathToCase(row, tree))
    else if (tickedIds.has(row.deviceId)) free(row)
    else if (row.assigned) setCaseToMove(row)
    else assign(row, selectedId)
  }

  return {
    ...{ selectedId, select, openIds, tickedIds, toggleCase },
    isLocked: ({ deviceId }: DiscoveryTableRow) => !takesCases || deviceId === selectedId,
    setOpen(id: number, opens: boolean) {
      setWantedOpen(opens ? [...openIds, id] : openIds.filter((other) => other !== id))
    },
    /** The move that waits for the user's yes. */
    move: caseToMove &&
      selectedId !== undefined && {
        ...moveDescription(caseToMove.deviceId, selectedId, tree),
        confirm: () => assign(caseToMove, selectedId),
        close: () => setCaseToMove(undefined),
      },
  }
}

export type CaseAssignment = ReturnType<typeof useCaseAssignment>
