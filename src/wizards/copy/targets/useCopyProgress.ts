import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isDeepEqual } from '@/lib/equality'
import { pause } from '@/lib/pause'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import {
  CHECK_PAUSE_MS,
  type CopyTable,
  readCopyPages,
  requireOwnSource,
  WizardTakenError,
  writeCopyItem,
} from '@/unit/copy-settings/copyTable'
import {
  advanceCopyProgress,
  buildCopyProgressRows,
  type CopyProgressRow,
  type DeviceName,
  giveUpCopy,
  isSameTarget,
} from '@/unit/copy-settings/targets'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { useWizardSignal } from '../../window/useWizardSignal'
import { useRefrigCopy } from '../RefrigCopyProvider'
import { useItemWrite, type WriteOutcome } from '../useItemWrite'
import { useOnOpen, useShowReadFailure } from '../useStepRead'

const STEP = CopyWizardStep.COPY

/** For all targets together: the last one waits, unchanged, for as long as the others take. */
const STANDSTILL_LIMIT_MS = 300_000

/** Starts the copy when the step opens, never a second time, and follows it to its end. */
export function useCopyProgress(table: CopyTable) {
  const { t } = useTranslation()
  const getSignal = useWizardSignal()
  const showFailure = useShowReadFailure()
  const { targets: shownTargets } = useRefrigCopy()
  const { write, error: startError } = useItemWrite(table.unit)
  const [rows, setRows] = useState<readonly CopyProgressRow[]>()
  const [startOutcome, setStartOutcome] = useState<WriteOutcome>()
  const isWanted = () => !getSignal().aborted

  async function readList() {
    const pages = await readCopyPages(table, STEP, isWanted)
    return { items: pages.flatMap(({ items }) => items), copyWord: pages[0]?.copyWord }
  }

  /**
   * The unit copies to the controllers that it has ticked, whoever ticked them. Without any there is
   * nothing to start, but somebody else may be why.
   */
  async function writeStart(startItem: ConfigurationItem, targets: readonly CopyProgressRow[]) {
    const isShown = (target: DeviceName) =>
      shownTargets.some((shown) => isSameTarget(shown, target))
    if (!targets.every(isShown)) throw new WizardTakenError()
    if (targets.length === 0) return requireOwnSource(table)
    const press = { value: startItem.fVal, ival: startItem.iVal, fval: '' }
    await writeCopyItem(table, STEP, startItem, press)
  }

  const check = useUserCommand(
    async (known: readonly CopyProgressRow[]) => {
      let latest = known
      let changedAt = Date.now()
      const isUnderWay = () => isWanted() && latest.some(({ isCopying }) => isCopying)
      while (isUnderWay()) {
        const { items, copyWord = '' } = await readList()
        const now = Date.now()
        const read = advanceCopyProgress(latest, items, [t('t486'), copyWord], now)
        const hasChanged = !isDeepEqual(read, latest)
        if (hasChanged) changedAt = now
        const standsStill = now - changedAt >= STANDSTILL_LIMIT_MS
        latest = standsStill ? read.map(giveUpCopy) : read
        if (hasChanged || standsStill) setRows(latest)
        if (isUnderWay()) await pause(CHECK_PAUSE_MS)
      }
    },
    {
      failureNotice: false,
      onFailure: () => showFailure({ text: 't3419', testId: 'copyFlow-checkCopy-notification' }),
    },
  )

  const start = useUserCommand(
    async () => {
      const { items } = await readList()
      const targets = buildCopyProgressRows(items)
      // Without a source the list is empty.
      const [, startItem = { name: t('t486') }] = items
      setRows(targets)
      if (!isWanted()) return
      const outcome = await write(writeStart(startItem, targets), startItem)
      setStartOutcome(outcome)
      if (outcome === 'done') await check.run(targets)
    },
    {
      failureNotice: false,
      onFailure: () => showFailure({ text: 't3418', testId: 'copyFlow-fetchDevice-notification' }),
    },
  )
  useOnOpen(start.run)

  const isCopyFinished = Boolean(rows?.every(({ isCopying }) => !isCopying))
  const isFollowing = start.isRunning || check.isRunning
  return {
    poll: {
      data: rows,
      error: start.error,
      isRefreshing: false,
      refresh: async () => void (await start.run()),
    },
    isCopyFinished,
    isFollowing,
    /** From the start of the copy, for as long as the unit tells how it goes. */
    isUnderWay: isFollowing && startOutcome !== 'unanswered',
    startOutcome,
    isTaken: startError instanceof WizardTakenError,
    hasLostTrack: Boolean(check.error),
    /** Only reads. */
    checkAgain: () => check.run(rows ?? []),
  }
}
