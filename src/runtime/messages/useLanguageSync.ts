import { useEffect } from 'react'
import { getLanguageCode } from '@/lib/languages'
import { i18nInstance } from './i18n'

/** Keeps the texts in the language that a unit calls `languageName`; in English without one. */
export function useLanguageSync(languageName?: string) {
  useEffect(() => switchLanguage(getLanguageCode(languageName)), [languageName])
}

export function switchLanguage(code: string) {
  // Switching to the present language would redraw every text and store the choice anew.
  if (i18nInstance.isInitialized && i18nInstance.language !== code) {
    i18nInstance.changeLanguage(code)
  }
}
