import { createInstance, type InitOptions } from 'i18next'
import LanguageDetector from 'i18next-browser-languagedetector'
import { initReactI18next } from 'react-i18next'
import { toLanguageTag } from '@/lib/languageCodes'
import { PERSISTED_KEYS } from '../settings/constants'
import en from './en.json'

const NAMESPACE = 'lang'

export const i18nInstance = createInstance()

export const i18nOptions: InitOptions = {
  debug: false,
  resources: { en: { [NAMESPACE]: en } },
  ns: [NAMESPACE],
  defaultNS: NAMESPACE,
  fallbackLng: 'en',
  // A language switch is skipped until the catalogue is ready, so it must be before the first draw.
  initAsync: false,
  // A unit's own message is looked up like a key, and must come back whole.
  keySeparator: false,
  nsSeparator: false,
  interpolation: { escapeValue: false },
  detection: {
    order: ['localStorage', 'navigator'],
    caches: ['localStorage'],
    lookupLocalStorage: PERSISTED_KEYS.language,
    convertDetectedLanguage: (language) => language.replace(/-.*/, ''),
  },
}

export function initMessages() {
  // Browsers choose Chinese glyphs, upper case and hyphens by it.
  i18nInstance.on('languageChanged', () => {
    document.documentElement.lang = toLanguageTag(i18nInstance.resolvedLanguage)
  })
  i18nInstance.use(LanguageDetector).use(initReactI18next).init(i18nOptions)
}

const loads = new Map<string, Promise<void>>()

export const hasTexts = (code: string) => i18nInstance.hasResourceBundle(code, NAMESPACE)

/** Fetches a language's texts, once. It never fails: English stays, and the next call tries again. */
export function loadTexts(code: string): Promise<void> {
  if (!i18nInstance.isInitialized || hasTexts(code)) return Promise.resolve()
  const load = loads.get(code) ?? addTexts(code).finally(() => loads.delete(code))
  loads.set(code, load)
  return load
}

/** Begins to fetch the texts of the language that a unit calls `languageName`. */
export async function prepareTexts(languageName?: string) {
  try {
    const { getLanguageCode } = await import('@/lib/languages')
    await loadTexts(getLanguageCode(languageName))
  } catch {
    // The main layout needs the same script, and shows what it lacks.
  }
}

async function addTexts(code: string) {
  try {
    const texts = await (await import('./catalogueFiles')).fetchCatalogue(code)
    if (texts) i18nInstance.addResourceBundle(code, NAMESPACE, texts)
  } catch {
    console.warn(`The texts of the language "${code}" could not be loaded; showing English.`)
  }
}
