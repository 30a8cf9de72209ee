import type { Locale } from 'date-fns'
import { enUS } from 'date-fns/locale/en-US'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { toLanguageTag } from '@/lib/languages'

/**
 * The names of months and weekdays in the language of the texts, for date-fns. They are the
 * browser's own, so that no table of names is shipped for each language.
 */
export function useDateLocale(): Locale {
  const tag = toLanguageTag(useTranslation().i18n.resolvedLanguage)
  return useMemo(() => (tag === 'en' ? enUS : withNamesOf(tag)), [tag])
}

function withNamesOf(code: string): Locale {
  const name = (date: Date, part: 'month' | 'weekday', width?: string) =>
    date.toLocaleDateString(code, { [part]: width === 'wide' ? 'long' : 'short' })
  return {
    ...enUS,
    code,
    localize: {
      ...enUS.localize,
      month: (month, options) => name(new Date(2001, month), 'month', options?.width),
      // The year 2006 began on a Sunday, which is day 0.
      day: (day, options) => name(new Date(2006, 0, 1 + day), 'weekday', options?.width),
    },
  }
}
