/*
 * Draws the slots of one hour as a row of equal parts, with the hour written in the first slot
 * where a label format is given. The row is memoised, so `group` must stay the same array between
 * renders to spare the redraw.
 */
import { memo } from 'react'
import { mediaExtraSmall } from '../../foundation/styling/mediaQueries'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { gutterLabel } from './weekDates'

interface TimeSlotGroupProps {
  group: Date[]
  /** Given in the gutter, where the hour is written out. */
  labelFormat?: string
  testId?: string
}

/** One hour of a column. Its slots are bare elements: a week has over a thousand. */
export const TimeSlotGroup = memo(function TimeSlotGroup({
  group,
  labelFormat,
  testId,
}: TimeSlotGroupProps) {
  // `HoverTimeLabel` finds free slots by the `data-hour` attribute.
  return (
    <HourRow testId={testId && `gridSlotGroup-${testId}`} data-hour>
      {group.map((slot, position) => (
        <div key={position} data-testid={testId && `gridSlot-${testId}`}>
          {labelFormat && position === 0 && (
            <span data-testid={testId && `gridTimeSlot-${testId}`}>
              {gutterLabel(slot, labelFormat)}
            </span>
          )}
        </div>
      ))}
    </HourRow>
  )
})

/**
 * The zero height lets a slot be smaller than its text, so the labelled slot grows no taller than
 * the others.
 */
const HourRow = styled(Div)`
  display: flex;
  flex-direction: column;
  flex: 1 0 0;
  box-sizing: border-box;
  min-height: 25px;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  ${({ theme }) => mediaExtraSmall(theme)`min-height: 20px;`}

  > div {
    flex: 1 1 0;
    height: 0;
    text-align: right;
    white-space: nowrap;
  }
  span {
    padding: 0 ${({ theme }) => theme.spacing.xs}px;
  }
`
