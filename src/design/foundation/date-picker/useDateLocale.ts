import { enUS } from 'date-fns/locale/en-US'
import { useMemo } from 'react'
import type { DayPickerLocale } from 'react-day-picker'
import { useTranslation } from 'react-i18next'
import { toLanguageTag } from '@/lib/languageCodes'

/**
 * The names of months and weekdays in the language of the texts, for date-fns. They are the
 * browser's own, so that no table of names is shipped for each language.
 */
export function useDateLocale(): DayPickerLocale {
  const tag = toLanguageTag(useTranslation().i18n.resolvedLanguage)
  return useMemo(() => (tag === 'en' ? enUS : withNamesOf(tag)), [tag])
}

function withNamesOf(code: string): DayPickerLocale {
  const write = (date: Date, parts: Intl.DateTimeFormatOptions) =>
    date.toLocaleDateString(code, parts)
  const relative = new Intl.RelativeTimeFormat(code, { numeric: 'auto' })
  return {
    ...enUS,
    code,
    // English and Portuguese calendars begin on Sunday, all others of ours on Monday.
    options: { ...enUS.options, weekStartsOn: code.startsWith('pt') ? 0 : 1 },
    localize: {
      ...enUS.localize,
      month: (month, options) =>
        write(new Date(2001, month), { month: options?.width === 'wide' ? 'long' : 'short' }),
      day(day, options) {
        // The year 2006 began on a Sunday, which is day 0.
        const date = new Date(2006, 0, 1 + day)
        if (options?.width === 'wide') return write(date, { weekday: 'long' })
        // Some short names, such as "niedz." and "domingo", are too long for a day's column.
        return write(date, { weekday: 'short' }).replace('.', '').slice(0, 3)
      },
    },
    labels: {
      labelPrevious: relative.format(-1, 'month'),
      labelNext: relative.format(1, 'month'),
      labelDayButton: (date, { today }) =>
        `${today ? `${relative.format(0, 'day')}, ` : ''}${write(date, { dateStyle: 'full' })}`,
    },
  }
}
