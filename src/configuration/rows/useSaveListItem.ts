import { useTranslation } from 'react-i18next'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import {
  getAuditAttributes,
  type ItemChange,
  type ReadList,
  updateListPageItem,
} from '@/unit/menus/itemChanges'
import { type ConfigurationItem, isSameRow } from '@/unit/menus/listItem'
import { type WriteReply, writeConfigurationListItem } from '@/unit/menus/listWrite'
import { getUnitLabelText, type UnitRecord } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { isXmlError } from '@/unit/wire/xmlError'

type Rows = readonly ConfigurationItem[]
type RowsPatch = (items: Rows) => ConfigurationItem[]

/** The rows as then read, where the caller of the write is to know them. */
type Reread = Promise<Rows | undefined>

interface WrittenRow {
  item: ConfigurationItem
  list: ReadList
  patch: RowsPatch
  reread?: Reread
}

/** The browser sends a write again when its connection breaks, which flips a switch back. */
export class SwitchedBackError extends Error {}

/**
 * The one road by which a row is written. `updateCache` is to lay the patch over the cached rows of
 * that list, and to read them again.
 */
export function useSaveListItem(
  updateCache: (list: ReadList, patch: RowsPatch) => Reread | undefined,
  { isAudited = true } = {},
) {
  const showFailure = useShowWriteFailure()
  const { user } = useAuth()
  const { url: loginUrl } = useXmlUrl()

  const { run: follow } = useUserCommand((write: Promise<WriteReply>, _row: WrittenRow) => write, {
    allowsOverlap: true,
    failureNotice: false,
    onSuccess(_reply, _write, row) {
      row.reread = updateCache(row.list, row.patch)
    },
    onFailure(error, _write, { item, list }) {
      showFailure(error, item, list.unit)
      if (!isXmlError(error)) void updateCache(list, (items) => [...items])
    },
  })

  /** After a refusal `isDone` is asked, where a repeated command is refused for what the first did. */
  return async (
    item: ConfigurationItem,
    change: ItemChange,
    list: ReadList,
    isDone?: () => Promise<boolean>,
  ) => {
    const { unit, items, auditLabel, subgroup: _, ...context } = list
    const position = items.findIndex((row) => isSameRow(row, item))
    const write = writeConfigurationListItem({
      ...context,
      url: getUnitUrl(loginUrl, unit),
      user,
      extraAttributes: isAudited ? getAuditAttributes(items, position, auditLabel) : undefined,
      item,
      value: change.value,
      ival: change.ival,
      fval: change.fval,
    }).catch(async (error): Promise<WriteReply> => {
      if (isXmlError(error) && (await isDone?.().catch(() => false))) return {}
      throw error
    })
    const patch: RowsPatch = (rows) => updateListPageItem(rows, item, change)
    const row: WrittenRow = { item, list, patch }
    const isSaved = await follow(write, row)
    const reply = await write
    // What follows a save must not happen to whoever has logged in since.
    if (!isSaved) throw new Error('The login ended during the write')
    if (change.valueProperty === 'toggleVal') {
      const state = (await row.reread)?.find((each) => isSameRow(each, item))?.toggleVal
      if (state && (state === '0') !== (change.tmpValue === '0')) {
        const error = new SwitchedBackError()
        showFailure(error, item, unit)
        throw error
      }
    }
    return reply
  }
}

export function useShowWriteFailure() {
  const { t } = useTranslation()
  const { showError } = useNotices()

  return (error: unknown, item: ConfigurationItem, unit: UnitRecord) => {
    // The user may have moved on to another list or unit by now.
    const names = { row: item.name?.replace('*', '').trim(), unit: getUnitLabelText(unit) }
    if (isXmlError(error)) {
      const testId = 'configurationListItem-xmError-notification'
      const reason = describeFailure(error, t)
      return showError(t('t4280', { ...names, reason }), { title: 't85', testId })
    }
    // Only the unit knows whether it got the change. Sending it again could flip a switch back.
    const reason = t(error instanceof SwitchedBackError ? 't5320' : 't4220')
    showError(t('t4280', { ...names, reason }), { title: 't85', seconds: 10 })
  }
}
