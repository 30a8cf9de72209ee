/*
 * Shows the schedules of the item chosen in the tree, as a calendar or a table beneath a command
 * bar. The item's kind settles the columns and whether a calendar exists, and with the view from
 * the location this decides what is read and drawn. Data comes from useScheduleData, and a failure
 * or the loading state replaces the content but not the bar. Changes of view go back to the
 * location, which owns that choice.
 */
import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { EmptyPage } from '@/design/components/page-state/EmptyPage'
import { ICON } from '@/design/foundation/icons/glyphs'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { Div, Span } from '@/design/foundation/styling/primitives'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { getRefrigerationKind } from '@/unit/schedules/refrigerationNodes'
import { getScheduleKind } from '@/unit/schedules/scheduleKinds'
import type { ScheduleRow } from '@/unit/schedules/scheduleRows'
import { ScheduleViewType } from '@/unit/schedules/vocabulary'
import { ScheduleWeekCalendar, StoreHoursCalendar } from './ScheduleCalendars'
import { SchedulesCommandBar } from './SchedulesCommandBar'
import { ScheduleTable } from './ScheduleTable'
import { useScheduleData } from './useScheduleData'
import type { ScheduleLocation } from './useScheduleLocation'
import type { ScheduleTree } from './useScheduleTree'

interface SchedulesContentProps {
  tree: ScheduleTree
  place: ScheduleLocation
}

/** The right pane. Its bar stays through every failure: on a phone it is the way back. */
export function SchedulesContent({ tree, place }: SchedulesContentProps) {
  const { t } = useTranslation()
  const { itemId } = place
  const itemName = place.item?.name
  // An item of no known kind falls back to the device columns with a calendar. The same defaults
  // fill in whatever a known kind leaves out.
  const { columns = 'device', hasCalendar = true } = getScheduleKind(itemId) ?? {}
  // An item without a calendar forces the table but leaves the view in the location as it is. A
  // calendar chosen earlier thus returns with the next item that has one.
  const view = hasCalendar ? place.view : ScheduleViewType.TABLE_VIEW
  const isCalendar = view === ScheduleViewType.CALENDAR_VIEW
  const data = useScheduleData(itemId, tree, isCalendar)
  const { rows, storeHours, timeFormat, failure, isRefreshing, refresh } = data
  const refrigerationKind = getRefrigerationKind(itemId)
  // Either name may be missing, and Caption skips the gaps. A label "A" and an item "B" read "A:
  // B", while an item alone appears without a colon.
  const names = [refrigerationKind && t(refrigerationKind.label), itemName]
  const caption = <Caption names={names} unitLabel={tree.unitLabel} />

  // The empty case comes first, so none of the three views has to deal with it. Store hours get a
  // calendar of their own, as their bars are not laid out against storeHours like those of the
  // others.
  function draw(rows: ScheduleRow[]) {
    if (rows.length === 0) return <NoSchedulesState />
    if (!isCalendar) return <ScheduleTable {...{ rows, columns }} />
    if (columns === 'store') return <StoreHoursCalendar {...{ rows, timeFormat }} />
    return <ScheduleWeekCalendar {...{ rows, columns, storeHours, timeFormat }} />
  }

  // Rows are withheld from the bar during a refresh, which disables export until the new ones
  // arrive. The key on the content makes React build it anew for another item, so state inside,
  // such as a table's sort order, does not carry over. Failures are handled before PollDisplay,
  // which is why its error is always undefined. The relative position anchors the table and
  // calendars, which fill their parent absolutely.
  return (
    <Div display="flex" flexDirection="column" height="100%">
      <SchedulesCommandBar
        {...{ view, hasCalendar, columns, caption }}
        rows={isRefreshing ? undefined : rows}
        scheduleName={refrigerationKind?.name ?? itemName ?? itemId}
        onViewChange={(view) => place.show({ view })}
        onBack={place.showTree}
      />
      <Div key={itemId} testId="schedules-content" position="relative" flex="1 1 0" minHeight={0}>
        {failure ? (
          <ContentError title={t('t951')} message={t(failure)} onRetryClick={refresh} />
        ) : (
          <PollDisplay poll={{ data: rows, error: undefined, isRefreshing, refresh }}>
            {draw}
          </PollDisplay>
        )}
      </Div>
    </Div>
  )
}

/** Whose schedules these are, which a phone's hidden tree cannot tell. */
function Caption({ names, unitLabel }: { names: (string | undefined)[]; unitLabel: string }) {
  // Laid out as a single line, with the names in bold before the label of the unit.
  const theme = useTheme()
  const { palette, typography } = theme
  const { xs, sm } = spacingPx(theme)
  return (
    <Div
      {...bodyText(theme)}
      {...singleLineStyles}
      testId="schedules-caption"
      alignSelf="center"
      p={`${xs} ${sm}`}
      color={palette.text.secondary}
    >
      <Span mr={xs} fontWeight={typography.fontWeightBold} color={palette.text.primary}>
        {names.filter(Boolean).join(': ')}
      </Span>{' '}
      {unitLabel}
    </Div>
  )
}

/**
 * Stands for a successful reading without any rows, as opposed to a failure, which offers a retry.
 */
function NoSchedulesState() {
  const { t } = useTranslation()
  return <EmptyPage title={t('t457')} description={t('t3122')} glyph={ICON.CALENDAR} />
}
