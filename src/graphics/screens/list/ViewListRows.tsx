/*
 * Draws the views as one table of rows, with the notices of failed reads above it and an error, a
 * spinner or an empty state below. `ViewListRows` walks the tree in `shown`, which may be a
 * search's result, but judges loading and failures by the whole `list`. `InPlaceOfRows` steps in
 * when no row was drawn or something is still loading, and asks `findFailure` whether there is an
 * error to tell.
 */
import { type ReactElement, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { EmptyState } from '@/design/foundation/feedback/EmptyState'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import type { ListedView } from '@/unit/graphics/viewList'
import { RetryWarning } from '../frame/RetryWarning'
import { ListHeader, ListState } from './listParts'
import { useStoredViewActions } from './useStoredViewActions'
import type { ViewList } from './useViewList'
import { COLUMN_WIDTHS, ViewListRow } from './ViewListRow'

interface ViewListRowsProps {
  list: ViewList
  shown: ListedView[]
  isSearching: boolean
}

/**
 * The order of the keys is the order of the header's columns, and each key must also be one of
 * `COLUMN_WIDTHS`.
 */
const TITLES = { name: 't347', created: 't2207', updated: 't664', source: 't3810' } as const
const ERROR_HEIGHT = 300

export function ViewListRows({ list, shown, isSearching }: ViewListRowsProps) {
  const { t } = useTranslation()
  const isExtraSmall = useIsExtraSmall()
  const { storageFailure } = list
  // One instance for all rows, since it holds the drag in progress: the dragged row begins and
  // ends it, while the moves come from the rows it passes over.
  const actions = useStoredViewActions(list)
  // Collapsed ids are kept, not expanded ones, so a view that has just appeared starts expanded.
  // From ['a'], collapsing 'b' gives ['a', 'b'], and expanding 'a' then leaves ['b'].
  const [collapsedIds, setCollapsedIds] = useState<readonly string[]>([])

  // Side by side, not nested: a dragged row that changes its parent must keep its element.
  function drawRows(views: ListedView[], level: number): ReactElement[] {
    // A view at level 0 with one subview gives two sibling rows, the second at level 1. Below a
    // collapsed view nothing is drawn, but the collapsed ids down there are kept for when it is
    // expanded again.
    return views.flatMap((view) => {
      const isExpanded = !collapsedIds.includes(view.id)
      const setExpanded = (expands: boolean) =>
        setCollapsedIds((ids) => [
          ...ids.filter((id) => id !== view.id),
          ...(expands ? [] : [view.id]),
        ])
      return [
        <ViewListRow
          // A unit view's id changes with its place in the listing.
          key={view.stored ? view.id : `file ${view.name}`}
          {...{ view, level, list, actions, isExpanded, setExpanded, isExtraSmall }}
        />,
        ...(isExpanded ? drawRows(view.subViews, level + 1) : []),
      ]
    })
  }

  // When the units failed to load, the rows are dropped even if views are known. The count of 0
  // then brings up the error below the header.
  const rows = list.unitLoadError ? [] : drawRows(shown, 0)
  const columns = Object.entries(TITLES).map(([column, key]) => ({
    title: t(key),
    width: COLUMN_WIDTHS[column as keyof typeof TITLES],
  }))
  return (
    <>
      {/* A notice passes, and the list would then look whole. */}
      {list.views.length > 0 && (
        <>
          {Boolean(list.listingError) && <StaleWarning>{t('t3818')}</StaleWarning>}
          {storageFailure && (
            <RetryWarning onRetry={storageFailure.retry}>
              {t(storageFailure.messageKey)}
            </RetryWarning>
          )}
        </>
      )}
      <Div role="table" aria-label={t('t3529')}>
        {!isExtraSmall && <ListHeader columns={columns} />}
        {rows}
      </Div>
      {(rows.length === 0 || list.isLoading) && <InPlaceOfRows {...{ list, isSearching }} />}
    </>
  )
}

/**
 * The order of the checks matters: a failure goes before the spinner, and the empty state is left
 * for a list that was read and has nothing to show. While loading, this also stands below rows
 * that are already drawn.
 */
function InPlaceOfRows({ list, isSearching }: Omit<ViewListRowsProps, 'shown'>) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const failure = findFailure(list)

  if (failure) {
    return (
      <ListState height={ERROR_HEIGHT}>
        <ContentError
          title={t('t951')}
          message={t(failure.messageKey)}
          onRetryClick={failure.retry}
        />
      </ListState>
    )
  }
  if (list.isLoading) {
    return (
      <ListState height={96}>
        <Spinner size={SpinnerSize.small} />
      </ListState>
    )
  }
  return (
    <ListState>
      <EmptyState testId="views-emptyState" styles={{ root: { color: palette.text.secondary } }}>
        <EmptyState.Icon glyph={ICON.GRAPHICEDIT} size={64} />
        <EmptyState.SubTitle color="inherit">
          {t(isSearching ? 't3525' : 't3526')}
        </EmptyState.SubTitle>
      </EmptyState>
    </ListState>
  )
}

/** After a failed read, "there are no views" would be a guess. */
function findFailure(list: ViewList): { messageKey: string; retry?: () => void } | undefined {
  const { unitLoadError, storageError, storageFailure, listingError } = list
  // This failure counts even while the list is loading or holds views. The retry loads the whole
  // page again, and is not offered when the storage has failed too.
  if (unitLoadError)
    return { messageKey: 't959', retry: storageError ? undefined : () => location.reload() }
  // With views in the list, the warnings above the table tell of the failure. A search without a
  // hit therefore gets the empty state, not an error.
  if (list.isLoading || list.views.length > 0) return undefined
  // If both reads failed, the listing's error is the one shown, and its retry reads only the
  // unit's files again.
  if (listingError) return { messageKey: 't959', retry: list.rereadUnitFiles }
  return storageFailure
}
