/*
 * Draws the bar above one month of a react-day-picker calendar, which must surround it because the
 * months, labels and paging come from its context. The arrows step by month, or by year while the
 * month selector is open. An arrow first tells the parent the new month and then moves the
 * calendar, while a click on the caption is left wholly to the parent.
 */
import { isSameMonth } from 'date-fns'
import { type Ref, useImperativeHandle, useRef } from 'react'
import { defaultLocale, useDayPicker } from 'react-day-picker'
import { Button } from '../buttons/Button'
import { ICON } from '../icons/glyphs'
import { Div, Span } from '../styling/primitives'
import { useTheme } from '../theme/ThemeProvider'
import { spacingPx } from '../theme/theme'

export interface NavbarHandle {
  goToMonth: (month: Date) => void
  focus: () => void
}

export interface NavbarProps {
  displayMonth: Date
  onMonthClick?: () => void
  onNavigationMonthChange?: (month: Date) => void
  /**
   * The year that is shown, and that the arrows count from, while the month selector is open.
   */
  navigationYear?: number
  useMonthSelector?: boolean
  isMonthSelectorVisible?: boolean
  testId?: string
  ref?: Ref<NavbarHandle>
}

/** The caption of one displayed month, between the arrows that page the calendar. */
export function Navbar(props: NavbarProps) {
  const { displayMonth, navigationYear = displayMonth.getFullYear(), testId } = props
  const { isMonthSelectorVisible } = props
  const theme = useTheme()
  const kit = useDayPicker()
  const monthButton = useRef<HTMLButtonElement>(null)
  // Focus does nothing when the caption is plain text, since the ref is then empty.
  useImperativeHandle(props.ref, () => ({
    goToMonth: kit.goToMonth,
    focus: () => monthButton.current?.focus(),
  }))
  // The picker's locale may be partial; what it leaves out comes from the default.
  const locale = { ...defaultLocale, ...kit.dayPickerProps.locale }
  const caption = kit.formatters.formatCaption(displayMonth, { locale })

  // With March and April side by side, March shows the previous arrow and April the next one. The
  // others are hidden but keep their width, so the captions stay centred.
  function arrow(name: keyof typeof ARROWS) {
    const { glyph, years, position, label } = ARROWS[name]
    const neighbour = kit[`${name}Month`]
    // With the selector open in 2024, next leads to January 2025; otherwise it leads to the
    // neighbouring month, which is undefined at the end of the allowed range and disables the
    // button.
    const target = isMonthSelectorVisible ? new Date(navigationYear + years, 0) : neighbour
    const outerMonth = kit.months.at(position)?.date ?? displayMonth
    const arrowId = testId && `${name}-${testId}`
    return (
      <Div
        testId={arrowId}
        display="flex"
        visibility={!isSameMonth(outerMonth, displayMonth) && 'hidden'}
      >
        <Button
          testId={arrowId}
          small
          iconProps={{ glyph }}
          p={spacingPx(theme).xs}
          aria-label={kit.labels[label](target)}
          disabled={!neighbour}
          onClick={() => {
            if (!target) return
            props.onNavigationMonthChange?.(target)
            kit.goToMonth(target)
          }}
        />
      </Div>
    )
  }

  return (
    <Div
      testId={testId && `navbar-${testId}`}
      display="flex"
      alignItems="center"
      justifyContent="space-between"
      bg={theme.palette.grey[10]}
      color={theme.palette.text.secondary}
      fontWeight={theme.typography.fontWeightBold}
      whiteSpace="nowrap"
      style={kit.styles?.month_caption}
    >
      {arrow('previous')}
      {props.useMonthSelector ? (
        <Button
          testId={testId && `month-${testId}`}
          elRef={monthButton}
          small
          aria-expanded={isMonthSelectorVisible}
          onClick={props.onMonthClick}
        >
          {isMonthSelectorVisible ? navigationYear : caption}
        </Button>
      ) : (
        <Span testId={testId && `month-${testId}`} aria-live="polite">
          {caption}
        </Span>
      )}
      {arrow('next')}
    </Div>
  )
}

Navbar.displayName = 'Navbar'

/** `position` is that of the displayed month whose caption shows the arrow. */
const ARROWS = {
  previous: { glyph: ICON.FILLED_ARROW_LEFT, years: -1, position: 0, label: 'labelPrevious' },
  next: { glyph: ICON.FILLED_ARROW_RIGHT, years: 1, position: -1, label: 'labelNext' },
} as const
