import { getLanguageCode } from '@/lib/languages'
import { useLanguage } from './useLanguage'

/**
 * Keeps the texts in the language that a unit calls `languageName`; in English without one.
 * Gives false while that language's texts are awaited.
 */
export function useLanguageSync(languageName?: string) {
  return useLanguage(getLanguageCode(languageName))
}
