/*
 * Polls one page of a configuration menu and turns the answer into rows for the virtual list or
 * the audit trail table. The choice in the props becomes a target, the target is polled, and
 * during a search all its pages are read as well and filtered by the search text. A save goes the
 * other way: it writes to the unit, patches the polled page and the pages of the search, then runs
 * what follows from the save. Rows, failure and waiting are worked out from whichever of the two
 * reads is in charge.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { useDebounce } from '@/design/foundation/hooks/useDebounce'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { isTabEditable } from '@/unit/menus/editTypes'
import { isCurrentUserPasswordItem } from '@/unit/menus/itemAccess'
import { LIST_PLACEHOLDERS } from '@/unit/menus/listPlaceholders'
import { isEquipmentPath } from '@/unit/menus/listRules'
import { placeRows, searchRows } from '@/unit/menus/listSearch'
import { identifyList, type ListChoice, type TargetList } from '@/unit/menus/listTarget'
import { ConfigurationMenuId } from '@/unit/menus/menuIds'
import { isAccepted } from '@/unit/session/login'
import { getUnitLabelText } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { ConfigurationListItem } from '../rows/ConfigurationListItem'
import type { ItemRenderer, SaveListItem } from '../rows/rowTypes'
import { useConfigurationAuth } from '../rows/useConfigurationAuth'
import { useSaveListItem } from '../rows/useSaveListItem'
import { useConfigurationMenu } from '../state/ConfigurationMenuProvider'
import { AuditTrailTable } from './AuditTrailTable'
import { ConfigurationItemList } from './ConfigurationItemList'
import { type OnPasswordUpdated, useAfterSave } from './useAfterSave'
import { useAllPages, useListPoll, useListTarget } from './useListRows'
import { useNodeDownload } from './useNodeDownload'

interface ConfigurationListProps extends ListChoice {
  /** The choice is not complete yet, for example while its devices load: nothing is read. */
  isContextPending?: boolean
  itemRenderer?: ItemRenderer
  onPasswordUpdatedForCurrentUser?: OnPasswordUpdated
  /** Told of every answered poll. */
  updateTime?: (menuId: string, time: number) => void
  /** Told when the number of pages has changed. */
  updatePageData?: () => unknown
}

/** A list that comes quickly should not flash a spinner over the one before it. */
const SPINNER_DELAY_MS = 400

/** One page of a menu, polled and editable. It fills its parent, which must have a height. */
export function ConfigurationList(props: ConfigurationListProps) {
  const { unit, menuId, tab } = props
  const { t } = useTranslation()
  const theme = useTheme()
  const { pathname } = useLocation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const { getItemIsAuthorized } = useConfigurationAuth(tab, user)
  const { searchMode, searchValue } = useConfigurationMenu()

  const target = useListTarget(props)
  // The callback uses download, isStale and list, which are declared further down, so it must not
  // be called before this render has got past them. A new page count is reported only against a
  // current list: while the rows are still another target's, their multipage says nothing about
  // this one.
  const page = useListPoll(props.isContextPending ? undefined : target, (answer) => {
    download.notePoll(answer)
    props.updateTime?.(answer.menuId, Date.now())
    const hasOtherPages = !isStale && list?.multipage !== answer.multipage
    if (hasOtherPages && !isEquipmentPath(pathname)) props.updatePageData?.()
  })
  const { list, isStale } = page
  // Waits for a current list, since the pages to search are read for list, which may still be the
  // former target's.
  const isSearching = searchMode && !isStale
  const search = useAllPages(isSearching ? list : undefined)
  const download = useNodeDownload(props, Boolean(page.poll.error))

  // Rows hand back the very lists that they are given below.
  const write = useSaveListItem((written, patch) => {
    // This patch is not awaited; what the write gets back are the items of the polled page.
    search.patchRows(written as TargetList, patch)
    return page.patchRows(written as TargetList, patch)
  })
  const afterSave = useAfterSave(props, props.onPasswordUpdatedForCurrentUser)
  // The order matters: a write that rejects skips the download and the follow-ups, while a
  // follow-up that throws makes the whole save reject although the write has already gone through.
  const saveListItem: SaveListItem = async (item, change, written) => {
    const isOwnPassword = isCurrentUserPasswordItem(item, written.items, undefined, user)
    // Falsy unless the user's own password is being changed. Then write also gets a function that
    // tries the new password at the written unit; a change without ival counts as an empty
    // password.
    const login = user && isOwnPassword && { user: user.user, password: change.ival ?? '' }
    const reply = await write(
      item,
      change,
      written,
      login ? () => isAccepted(getUnitUrl(url, written.unit), login) : undefined,
    )
    download.noteWrite(item, written as TargetList)
    await afterSave(item, change, written as TargetList, reply)
    return reply
  }

  const { poll } = isSearching ? search : page
  // During a search this is also true when the answer is marked incomplete, though the poll itself
  // gave no error.
  const hasFailed = isSearching ? search.hasFailed : Boolean(poll.error)
  // Takes the first that applies: the matches of a search, the polled list, the menu's
  // placeholders. It is undefined while the search pages are being read, and after a failure
  // without a list, when placeholders are no longer offered.
  const rows = useMemo(() => {
    if (isSearching) return search.pages && searchRows(search.pages, searchValue)
    if (list) return placeRows(list)
    const items = !hasFailed && LIST_PLACEHOLDERS.get(menuId)
    return items ? placeRows({ unit, menuId, items }) : undefined
  }, [isSearching, search.pages, searchValue, list, hasFailed, unit, menuId])

  // Placeholders count as rows but leave isStale true, so the list is busy although something is
  // drawn. The spinner then comes after 400 ms; with no rows it shows at once.
  const isWaiting = !hasFailed && (isStale || !rows)
  const isSlow = useDebounce(isWaiting, SPINNER_DELAY_MS)

  function drawRows(shown: NonNullable<typeof rows>) {
    // An empty result of a failed search is not called empty, as the unread pages may hold
    // matches.
    if (isSearching && shown.length === 0 && !hasFailed) {
      return (
        <TitledEmptyState
          title={t('t3341')}
          size="small"
          styles={{ root: { p: spacingPx(theme).md } }}
        />
      )
    }
    if (list?.menuId === ConfigurationMenuId.AUDIT_TRAIL) {
      return <AuditTrailTable list={list.items} />
    }
    return (
      <ConfigurationItemList
        // Another list starts at its top, and takes over no edit.
        key={`${list && identifyList(list)} ${isSearching && searchValue}`}
        Row={ConfigurationListItem}
        rows={shown}
        {...{ isStale, getItemIsAuthorized }}
        isEditable={isTabEditable(tab)}
        isUpdating={page.isUpdating}
        itemRenderer={props.itemRenderer}
        onSave={saveListItem}
        onRead={(list) => page.readAgain(list as TargetList)}
        onReset={() => void poll.mutate()}
      />
    )
  }

  return (
    <Div position="relative" height="100%" aria-busy={isWaiting}>
      {(rows || hasFailed) && (
        <PollDisplay
          poll={{
            data: rows,
            error: hasFailed,
            isRefreshing: hasFailed && poll.isRefreshing,
            refresh: poll.refresh,
          }}
          unreadUnits={hasFailed && rows ? [getUnitLabelText(unit)] : []}
        >
          {drawRows}
        </PollDisplay>
      )}
      {isWaiting && (isSlow || !rows?.length) && (
        <SpinnerOverlay transparent testId="item-content-spinner" />
      )}
      {download.dialogs}
    </Div>
  )
}
