import { useState } from 'react'
import type { WriteStatus } from '@/configuration/rows/useWriteStatus'
import { pause } from '@/lib/pause'
import { type CopyTable, writeCopyItem } from '@/unit/copy-settings/copyTable'
import type { CopyWizardStep } from '@/unit/menus/enumerations'
import type { Choice } from '@/unit/menus/itemValues'
import { type ConfigurationItem, isSameRow } from '@/unit/menus/listItem'
import { useItemWrite } from '../useItemWrite'
import type { PagedList } from './usePagedList'

/** A cell that edits one line of a page. */
export interface Field {
  status: WriteStatus
  /** What the user chose, from the click until the mark goes; not after a failure. */
  chosen?: Choice
  choose: (choice: Choice) => void
}

const MARK_MS = 500

/**
 * Writes each change of a cell at once, and marks the cell with the outcome. With `trustsChoice`,
 * a line that the unit has taken shows the user's choice, whatever the next read says.
 */
export function useFieldWrites(
  table: CopyTable,
  step: CopyWizardStep,
  list: PagedList,
  { trustsChoice = false } = {},
) {
  const [marks, setMarks] = useState<Record<string, Omit<Field, 'choose'> | undefined>>({})
  const { write } = useItemWrite(table.unit)

  async function save(key: string, page: string, item: ConfigurationItem, chosen: Choice) {
    const mark = (to?: Omit<Field, 'choose'>) => setMarks((held) => ({ ...held, [key]: to }))
    mark({ status: 'writing', chosen })
    await list.enqueue(async () => {
      const { value: iVal, label: value } = chosen
      const change = { ival: iVal, fval: '' }
      const outcome = await write(writeCopyItem(table, step, item, change, page), item)
      if (outcome !== 'refused') await list.rereadPage(page)
      if (outcome === 'done' && trustsChoice) {
        const changed = { ...item, iVal, value, width: `0|{${value}}` }
        list.changePage(page, (held) => ({
          ...held,
          items: held.items.map((line) => (isSameRow(line, item) ? changed : line)),
        }))
      }
      mark(outcome === 'done' ? { status: 'succeeded' } : { status: 'failed' })
    })
    await pause(MARK_MS)
    mark()
  }

  return {
    isWriting: Object.values(marks).some((mark) => mark?.status === 'writing'),
    fieldOf(page: string, item: ConfigurationItem): Field {
      const key = [page, item.li, item.pnum, item.bnum].join('/')
      const choose = (choice: Choice) => void save(key, page, item, choice)
      return { status: 'idle', ...marks[key], choose }
    },
  }
}
