import type { Day } from 'date-fns'
import { useCallback, useLayoutEffect, useRef, useState } from 'react'
import { useDimensions } from '../../foundation/hooks/useDimensions'
import { Div } from '../../foundation/styling/primitives'
import { bodyText } from '../../foundation/theme/bodyText'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { CalendarInfoBar } from './CalendarInfoBar'
import type { CalendarEventRecord, CalendarLegendItem, ColumnOptions } from './calendarTypes'
import { WeekCalendarColumn } from './WeekCalendarColumn'
import { WeekCalendarGutter } from './WeekCalendarGutter'
import { WeekCalendarHeader } from './WeekCalendarHeader'
import { getWeekDays, MINUTES_PER_DAY, minuteOfDay } from './weekDates'

export interface WeekCalendarProps extends ColumnOptions {
  /** Any day of the week to show. Read once, at the start, as is `firstDayOfWeek`. */
  date?: Date
  /** 0 is Sunday. */
  firstDayOfWeek?: Day
  weekDaysCount?: number
  /** Minutes per slot; must divide 60. */
  timeStep?: number
  timeFormat?: string
  dayFormat?: string
  events?: readonly CalendarEventRecord[]
  isHeaderVisible?: boolean
  /** The time of day to scroll to the top. */
  scrollToTime?: Date
  /** Shrinks with its room; otherwise the grid keeps 920 px and scrolls sideways. */
  isResponsive?: boolean
  calendarBar?: CalendarLegendItem[]
  /** Counts only above 1500 px. */
  width?: number
  /** The width that a day's events need. The columns share any room that is left over. */
  columnWidth?: string
  testId?: string
}

const NO_EVENTS: CalendarEventRecord[] = []

/** One week as a time grid. It fills its parent's height, and the hours scroll if that is short. */
export function WeekCalendar({
  date,
  firstDayOfWeek = 1,
  weekDaysCount = 7,
  timeStep = 10,
  timeFormat = 'HH:mm',
  dayFormat = 'EEEE',
  events = NO_EVENTS,
  isHeaderVisible = true,
  scrollToTime,
  isResponsive,
  calendarBar,
  width = 0,
  columnWidth = '100%',
  testId,
  ...options
}: WeekCalendarProps) {
  const theme = useTheme()
  const [week] = useState(() => getWeekDays(date ?? new Date(), firstDayOfWeek))
  const days = week.slice(0, weekDaysCount)
  const dayTracks = `repeat(${days.length}, minmax(${columnWidth === '100%' ? 0 : columnWidth}, 1fr))`

  const header = useRef<HTMLDivElement>(null)
  const gutter = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const [sides, setSides] = useState({ gutterWidth: 0, scrollbarWidth: 0 })
  const measureSides = useCallback(() => {
    if (!gutter.current || !content.current) return
    setSides({
      // A box on the screen would be smaller while a dialog around it grows.
      gutterWidth: Number.parseFloat(getComputedStyle(gutter.current).width),
      scrollbarWidth: content.current.offsetWidth - content.current.clientWidth,
    })
  }, [])
  // The first report comes only after the first picture.
  useLayoutEffect(measureSides, [measureSides])
  useDimensions({ ref: gutter, onResize: measureSides })
  useDimensions({ ref: content, onResize: measureSides })

  const topMinute = scrollToTime ? minuteOfDay(scrollToTime) : 0
  useLayoutEffect(() => {
    const dayHeight = gutter.current?.offsetHeight ?? 0
    if (topMinute) content.current?.scrollTo({ top: (dayHeight * topMinute) / MINUTES_PER_DAY })
  }, [topMinute])

  return (
    <Div
      {...bodyText(theme)}
      id="calendar-container"
      testId={testId && `calendarContainer-${testId}`}
      display="flex"
      flexDirection="column"
      height="100%"
      overflowX={!isResponsive && 'auto'}
      color={theme.palette.text.primary}
      bg={theme.palette.common.white}
      style={{ width: width > 1500 ? width : '100%' }}
    >
      {calendarBar && <CalendarInfoBar items={calendarBar} testId={testId} />}
      <Div
        testId={testId && `calendarContainer-grid-${testId}`}
        display="flex"
        flexDirection="column"
        flex="1 1 auto"
        minHeight={0}
        minWidth={isResponsive ? 0 : 920}
      >
        {isHeaderVisible && (
          <WeekCalendarHeader {...{ days, dayFormat, dayTracks, testId }} {...sides} ref={header} />
        )}
        <Div
          id={testId && `gridContent-${testId}`}
          elRef={content}
          display="grid"
          flex="1 1 auto"
          overflow="auto"
          // Room for the end marker of an event that lasts until midnight.
          pb={spacingPx(theme).md}
          style={{ gridTemplateColumns: `max-content ${dayTracks}` }}
          onScroll={({ currentTarget }) =>
            header.current?.scrollTo({ left: currentTarget.scrollLeft })
          }
        >
          <WeekCalendarGutter {...{ timeStep, timeFormat, testId }} ref={gutter} />
          {days.map((day) => (
            <WeekCalendarColumn
              key={+day}
              {...options}
              {...{ day, events, timeStep, timeFormat }}
            />
          ))}
        </Div>
      </Div>
    </Div>
  )
}
