/*
 * Draws the row of day names above the grid. It stands outside the box that scrolls, so the names
 * stay in view while the hours move, and it must therefore copy the grid's geometry: the same day
 * tracks, with the measured gutter before them and the scrollbar's width left free after them.
 */
import { format } from 'date-fns'
import type { Ref } from 'react'
import { useDateLocale } from '../../foundation/date-picker/useDateLocale'
import { singleLineStyles } from '../../foundation/inputs/fieldLook'
import { Div } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'

interface WeekCalendarHeaderProps {
  days: Date[]
  dayFormat: string
  /** The grid tracks of the day columns, which the names line up with. */
  dayTracks: string
  /**
   * In pixels; the empty first cell takes this width, so the first name starts where the first
   * column does.
   */
  gutterWidth: number
  /**
   * Kept free as a right margin; otherwise the flexible tracks would share more room than the
   * columns have.
   */
  scrollbarWidth: number
  testId?: string
  /**
   * The calendar scrolls this element sideways along with the grid, which hidden overflow still
   * permits from code.
   */
  ref: Ref<HTMLDivElement>
}

export function WeekCalendarHeader(props: WeekCalendarHeaderProps) {
  const { days, dayFormat, dayTracks, gutterWidth, scrollbarWidth, testId } = props
  const theme = useTheme()
  const locale = useDateLocale()
  const { xxs, xs } = spacingPx(theme)
  const line = `1px solid ${theme.palette.divider}`
  return (
    <Div
      testId={testId && `gridHeader-${testId}`}
      elRef={props.ref}
      flex="none"
      overflow="hidden"
      borderBottom={line}
      style={{ marginRight: scrollbarWidth }}
    >
      <Div
        testId={testId && `gridHeaderContent-${testId}`}
        display="grid"
        style={{ gridTemplateColumns: `${gutterWidth}px ${dayTracks}` }}
      >
        <div />
        {days.map((day) => (
          <Div
            key={+day}
            testId={testId && `gridHeaderContentItem-${testId}`}
            p={`${xs} ${xxs}`}
            borderLeft={line}
          >
            <Div
              {...singleLineStyles}
              testId={testId && `gridHeaderContentItemText-${testId}`}
              fontWeight={theme.typography.fontWeightBold}
              textAlign="center"
              textTransform="capitalize"
            >
              {format(day, dayFormat, { locale })}
            </Div>
          </Div>
        ))}
      </Div>
    </Div>
  )
}
