/*
 * Lays a translucent sheet with twelve month buttons over the calendar and reports a click as a
 * month index. It holds no state: the parent passes in the picked month and reacts to onPick. The
 * names come from date-fns with the locale of useDateLocale, so they follow the language of the
 * texts.
 */
import { format } from 'date-fns'
import { Div } from '../styling/primitives'
import { styled } from '../styling/styled'
import { alpha } from '../theme/colors'
import { useTheme } from '../theme/ThemeProvider'
import { useDateLocale } from './useDateLocale'

interface MonthSelectorProps {
  /** 0 is January. */
  pickedMonth: number
  onPick: (month: number) => void
  testId?: string
}

const NAVBAR_HEIGHT = '40px'
/**
 * The year is arbitrary. The position in the array is the number onPick receives: position 2 is 1
 * March 2001.
 */
const MONTHS = Array.from({ length: 12 }, (_, month) => new Date(2001, month))

/** Twelve buttons over the calendar's days; its navigation bar stays usable. */
export function MonthSelector({ pickedMonth, onPick, testId }: MonthSelectorProps) {
  const { white } = useTheme().palette.common
  const locale = useDateLocale()
  return (
    <Div
      testId={testId && `month-picker-root-${testId}`}
      position="absolute"
      top={NAVBAR_HEIGHT}
      left={0}
      width="100%"
      height={`calc(100% - ${NAVBAR_HEIGHT})`}
      bg={alpha(white, 0.9)}
      zIndex={1}
    >
      <Div
        testId={testId && `month-picker-${testId}`}
        display="flex"
        flexWrap="wrap"
        height="100%"
        bg={white}
      >
        {MONTHS.map((date, month) => (
          <MonthButton
            key={date.getTime()}
            as="button"
            type="button"
            testId={testId && `month-picker-button-${testId}`}
            aria-current={month === pickedMonth}
            onClick={() => onPick(month)}
          >
            {format(date, 'LLL', { locale })}
          </MonthButton>
        ))}
      </Div>
    </Div>
  )
}

/**
 * Four buttons of 25% fill a row, so twelve make three rows. A button draws its top and right
 * lines only, and numbers 4, 8 and 12 drop the right one at the edge.
 */
const MonthButton = styled(Div)`
  width: 25%;
  padding: 0;
  border: solid ${({ theme }) => theme.palette.divider};
  border-width: 1px 1px 0 0;
  background: none;
  color: inherit;
  font: inherit;
  cursor: pointer;

  &:nth-child(4n) {
    border-right: none;
  }
  &:hover,
  &:focus-visible {
    background: #e0e0e0;
  }
  &:focus {
    outline: none;
    border-color: #007bff;
  }
`
