import { useShowWriteFailure } from '@/configuration/rows/useSaveListItem'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { isAtWork, isXmlError } from '@/unit/wire/xmlError'

/** A write that was not answered may have reached the unit, and so may one that finds it at work. */
export type WriteOutcome = 'done' | 'refused' | 'unanswered'

/** `write` follows the write of a line and shows its failure. It never fails itself. */
export function useItemWrite(unit: UnitRecord) {
  const showFailure = useShowWriteFailure()
  const { run, isRunning, error } = useUserCommand(
    (sent: Promise<void>, _item: ConfigurationItem) => sent,
    {
      allowsOverlap: true,
      failureNotice: false,
      onFailure: (error, _sent, item) => showFailure(error, item, unit),
    },
  )

  async function write(sent: Promise<void>, item: ConfigurationItem): Promise<WriteOutcome> {
    await run(sent, item)
    return sent.then(
      () => 'done',
      (error) => (isXmlError(error) && !isAtWork(error) ? 'refused' : 'unanswered'),
    )
  }
  return { write, isWriting: isRunning, error }
}
