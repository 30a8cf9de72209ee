import { useTranslation } from 'react-i18next'
import { useNotices } from '@/runtime/hooks/useNotices'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { type ConfigurationItem, isSameRow } from '@/unit/menus/listItem'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import type { EditorProps } from '../rows/rowTypes'

/**
 * For a write that sends along what its user has left alone: another may have changed that since the
 * list was read. Gives what `take` finds in the row as the unit holds it now. Without an answer, or
 * without that in it, the user is told, and it fails.
 */
export function useRereadRow({ getList, readAgain }: EditorProps) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  const { run: follow } = useUserCommand(
    (read: Promise<unknown>, _item: ConfigurationItem) => read,
    {
      failureNotice: false,
      onFailure(_error, _read, { name }) {
        const names = { row: name?.replace('*', '').trim(), unit: getUnitLabelText(getList().unit) }
        showError(t('t4280', { ...names, reason: t('t3403') }), { title: 't85', seconds: 10 })
      },
    },
  )

  return async <Held>(item: ConfigurationItem, take: (row: ConfigurationItem) => Held) => {
    const read = readAgain().then((rows) => {
      const row = rows.find((each) => isSameRow(each, item))
      const held = row && take(row)
      if (!held) throw new Error('The answer lacks the row')
      return held
    })
    if (!(await follow(read, item))) throw new Error('The row was not read, so nothing is written')
    return read
  }
}
