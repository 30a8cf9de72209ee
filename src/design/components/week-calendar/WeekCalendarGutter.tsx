import type { Ref } from 'react'
import { Div } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { TimeSlotGroup } from './TimeSlotGroup'
import { useTimeSlots } from './useTimeSlots'

interface WeekCalendarGutterProps {
  timeStep: number
  timeFormat: string
  testId?: string
  ref: Ref<HTMLDivElement>
}

// The labels stand for all days, so they must not skip an hour with a day whose clocks go forward.
const PLAIN_DAY = new Date(2001, 0, 1)
/** Room for the "Today" marker of the first column. */
const MIN_WIDTH = 54

export function WeekCalendarGutter({ timeStep, timeFormat, testId, ref }: WeekCalendarGutterProps) {
  const { palette, typography } = useTheme()
  const { groups } = useTimeSlots(PLAIN_DAY, timeStep)
  return (
    <Div
      testId={testId && `gridGutter-${testId}`}
      elRef={ref}
      display="flex"
      flexDirection="column"
      minWidth={MIN_WIDTH}
      color={palette.text.secondary}
      fontSize={typography.fontSizeSmall}
    >
      {groups.map((group, hour) => (
        <TimeSlotGroup
          key={hour}
          group={group}
          labelFormat={timeFormat}
          testId={testId && `gridSlotGroup-${testId}`}
        />
      ))}
    </Div>
  )
}
