import { createContext, use, useMemo, useRef, useState } from 'react'
import {
  DayPicker,
  type MonthCaptionProps,
  type PropsBase,
  type PropsRange,
  type PropsSingle,
} from 'react-day-picker'
import { DatePickerRoot } from './DatePickerRoot'
import { formatCaption, formatWeekdayName } from './formatters'
import { MonthSelector } from './MonthSelector'
import { Navbar, type NavbarHandle, type NavbarProps } from './Navbar'
import { useDateLocale } from './useDateLocale'

export type DatePickerProps = Omit<PropsBase, 'mode' | 'required'> &
  (Partial<PropsSingle> | PropsRange) & {
    /** The month's name opens a list of months, and the arrows then step by years. */
    useMonthSelector?: boolean
    testId?: string
  }

/** A month calendar. An owner who gives `selected` at all, even as none, holds the selection. */
export function DatePicker({ useMonthSelector, testId, ...props }: DatePickerProps) {
  const [isMonthSelectorVisible, setMonthSelectorVisible] = useState(false)
  const [navigationYear, setNavigationYear] = useState(() => new Date().getFullYear())
  const [pickedMonth, setPickedMonth] = useState(() => new Date().getMonth())
  const navbar = useRef<NavbarHandle>(null)
  const locale = useDateLocale()

  const components = useMemo(() => ({ MonthCaption, ...props.components }), [props.components])
  const formatters = useMemo(
    () => ({ formatWeekdayName, formatCaption, ...props.formatters }),
    [props.formatters],
  )

  return (
    <DatePickerRoot testId={testId && `date-picker-${testId}`} $isCovered={isMonthSelectorVisible}>
      <NavbarSettings
        value={{
          ...{ navigationYear, useMonthSelector, isMonthSelectorVisible, testId },
          ref: navbar,
          onMonthClick: () => setMonthSelectorVisible(!isMonthSelectorVisible),
          onNavigationMonthChange: (month) => setNavigationYear(month.getFullYear()),
        }}
      >
        <DayPicker
          id={testId && `day-picker-${testId}`}
          hideNavigation
          locale={locale}
          // Without a listener the kit takes `selected` as a first value only.
          onSelect={'selected' in props ? () => {} : undefined}
          {...(props.mode === 'range' ? props : { ...props, mode: 'single' })}
          components={components}
          formatters={formatters}
        />
      </NavbarSettings>
      {isMonthSelectorVisible && (
        <MonthSelector
          testId={testId}
          pickedMonth={pickedMonth}
          onPick={(month) => {
            setPickedMonth(month)
            setMonthSelectorVisible(false)
            navbar.current?.goToMonth(new Date(navigationYear, month))
            navbar.current?.focus()
          }}
        />
      )}
    </DatePickerRoot>
  )
}

// The kit hands a caption nothing of ours, and one made anew at each drawing would lose the focus.
const NavbarSettings = createContext<Omit<NavbarProps, 'displayMonth'>>({})

function MonthCaption({ calendarMonth }: MonthCaptionProps) {
  return <Navbar {...use(NavbarSettings)} displayMonth={calendarMonth.date} />
}
