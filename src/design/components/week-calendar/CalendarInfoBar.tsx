/*
 * Draws the calendar's legend, a coloured square and a name per item, in a row that wraps when it
 * runs out of room.
 */
import { Div, Span } from '../../foundation/styling/primitives'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import type { CalendarLegendItem } from './calendarTypes'

export function CalendarInfoBar({
  items,
  testId,
}: {
  items: CalendarLegendItem[]
  testId?: string
}) {
  const { xs, md } = spacingPx(useTheme())
  return (
    <Div id={testId && `calendarInfoBar-${testId}`} flex="none" p={`${xs} ${md}`}>
      <Div
        testId={testId && `calendarInfoBarContents-${testId}`}
        display="flex"
        flexWrap="wrap"
        justifyContent="space-between"
        maxWidth={1280}
      >
        {items.map(({ name, color }, position) => {
          // Without a `testId` the parts get no test id either. With `lanes`, the first item's
          // square becomes `calendarInfoBarContentStyle-lanes-0`.
          const partId = (part: string) =>
            testId && `calendarInfoBarContent${part}-${testId}-${position}`
          // Keyed by position, so two items may share a name or a colour.
          return (
            <Div key={position} testId={partId('')} display="flex" alignItems="center" mr={md}>
              <Div
                testId={partId('Style')}
                flex="none"
                size={20}
                mr={xs}
                style={{ background: color }}
              />
              <Span testId={partId('Name')}>{name}</Span>
            </Div>
          )
        })}
      </Div>
    </Div>
  )
}
