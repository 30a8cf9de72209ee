/*
 * Draws schedules as bars in a week calendar, in one version for store hours and one for all other
 * schedules. Both turn rows into spans counted in minutes of the week, and toEvent places these in
 * a fixed week that Week also displays. The second version puts bars side by side in lanes, and
 * the lane decides both position and colour. Both are memoized, so they are computed again when a
 * prop changes identity.
 */
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import type { CalendarEventRecord } from '@/design/components/week-calendar/calendarTypes'
import {
  WeekCalendar,
  type WeekCalendarProps,
} from '@/design/components/week-calendar/WeekCalendar'
import { manipulateDate } from '@/design/components/week-calendar/weekDates'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { DAY_MINUTES, formatClock } from '@/unit/schedules/clockTexts'
import { getCellText } from '@/unit/schedules/scheduleColumns'
import type { ScheduleColumnSet } from '@/unit/schedules/scheduleKinds'
import type { ScheduleRow } from '@/unit/schedules/scheduleRows'
import {
  type ScheduleBar,
  type Span,
  type StoreHours,
  toScheduleBars,
  toStoreHours,
  toStoreSpans,
} from '@/unit/schedules/weekPlan'
import type { TimeFormat } from '@/unit/site/preferences'

// biome-ignore format: from the palest to the darkest
const SCHEDULE_COLORS = [
  '#DDEAF8', '#CCE0F5', '#A9CCEF', '#98C2EB', '#87B8E8', '#76ADE5', '#65A3E2', '#5499DE',
  '#438FDB', '#3185D8', '#277ACE', '#2470BC', '#1F61A3', '#1D5C9A', '#1A5289', '#174778',
  '#143D67', '#103356', '#0D2945', '#0A1F33', '#071422', '#030A11',
]
/** So many of the colours need an outline to stand out from the page. */
const PALE_COLORS = 13
/**
 * In pixels. A bar takes 6 of margin and 10 of width, which leaves 6 free before the next lane.
 */
const LANE_WIDTH = 22

/** No date is shown. In the present week a change to summer time could move a bar by an hour. */
const WEEK = new Date(2024, 0, 10)

interface CalendarProps {
  rows: ScheduleRow[]
  timeFormat: TimeFormat
}

export const StoreHoursCalendar = memo(function StoreHoursCalendar(props: CalendarProps) {
  const events = toStoreSpans(toStoreHours(props.rows)).map(toEvent)
  return (
    <Week testId="schedulesStoreHours-weekCalendar" events={events} timeFormat={props.timeFormat} />
  )
})

export const ScheduleWeekCalendar = memo(function ScheduleWeekCalendar({
  rows,
  columns,
  storeHours,
  timeFormat,
}: CalendarProps & { columns: ScheduleColumnSet; storeHours: StoreHours }) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const bars = toScheduleBars(rows, columns, storeHours)
  // The 0 covers an empty list, for which Math.max would give -Infinity. Lanes count from 0, so a
  // highest lane of 2 means 3 lanes and a column 3 * 22 = 66 pixels wide.
  const laneCount = Math.max(0, ...bars.map(({ lane }) => lane + 1))

  const events = bars.map((bar): CalendarEventRecord => {
    // Colours start over when the lanes outnumber them: with 22 colours, lane 23 gets shade 1. The
    // position still uses the lane itself, so bars of equal colour do not overlap.
    const shade = bar.lane % SCHEDULE_COLORS.length
    // The styles place the bar by its lane, and toEvent gives it its time. A row without a name is
    // titled with a general word and its index instead.
    return {
      ...toEvent(bar),
      hover: true,
      hideEventMarkers: true,
      tooltipMessage: bar.row.name || `${t('t3315')} - ${bar.row.index ?? ''}`,
      tooltipContent: <BarDetails {...{ bar, timeFormat }} />,
      styles: {
        root: {
          bg: SCHEDULE_COLORS[shade],
          boxShadow: shade < PALE_COLORS && `0 0 1px 1px ${palette.grey[60]}`,
          left: `${bar.lane * LANE_WIDTH}px`,
          ml: '6px',
          width: '10px',
          minHeight: '15px',
          borderRadius: '12px',
        },
        tooltip: { wrapper: { top: '0', left: '42px', p: '16px', borderRadius: '8px' } },
      },
    }
  })
  return (
    <Week
      {...{ events, timeFormat }}
      testId="schedules-weekCalendar"
      columnWidth={`${laneCount * LANE_WIDTH}px`}
    />
  )
})

/**
 * Shared frame of both calendars. It must show the same WEEK that toDate uses, or the events would
 * fall outside the visible days.
 */
function Week(props: WeekCalendarProps) {
  // Abbreviated day names on a small screen, full ones elsewhere.
  const dayFormat = useIsSmallScreen() ? 'EEE' : 'EEEE'
  return (
    <Div id="capture-zone" position="absolute" top={0} right={0} bottom={0} left={0}>
      <WeekCalendar {...props} date={WEEK} dayFormat={dayFormat} isTodayDisabled isResponsive />
    </Div>
  )
}

/**
 * The tooltip shows the on and off times of the schedule, not the start and end of the drawn span.
 * A bar without an off time gets a dash, and the block of cases is left out when its text is
 * empty.
 */
function BarDetails({ bar, timeFormat }: { bar: ScheduleBar; timeFormat: TimeFormat }) {
  const { t } = useTranslation()
  const cases = getCellText(bar.row, 'cases', ', ')
  return (
    <>
      <div>
        {t('t3232')}: {formatClock(bar.on, timeFormat)}
      </div>
      <div>
        {t('t3233')}: {bar.off === undefined ? '-' : formatClock(bar.off, timeFormat)}
      </div>
      {cases && (
        <div>
          <b>{t('t956')}:</b>
          <br />
          {cases}
        </div>
      )}
    </>
  )
}

function toEvent({ start, end }: Span): CalendarEventRecord {
  return { id: String(start), startDate: toDate(start), endDate: toDate(end) }
}

/**
 * Turns a minute of the week into a date within WEEK. With 1440 minutes to a day, minute 1530 is
 * one whole day and 90 minutes, which gives day 2 at 1:30.
 */
function toDate(minuteOfWeek: number) {
  // The minutes count from day 1, so the last day of the week wraps round: 6 + 1 becomes 0.
  const day = (Math.floor(minuteOfWeek / DAY_MINUTES) + 1) % 7
  const minute = minuteOfWeek % DAY_MINUTES
  return manipulateDate(day, Math.floor(minute / 60), minute % 60, WEEK)
}
