import { createInstance, type InitOptions } from 'i18next'
import LanguageDetector from 'i18next-browser-languagedetector'
import { initReactI18next } from 'react-i18next'
import { PERSISTED_KEYS } from '../settings/constants'
import en from './en.json'

const NAMESPACE = 'lang'

/** A catalogue is a file named by its language code. All but English are loaded when chosen. */
const furtherCatalogues = import.meta.glob<Record<string, string>>(['./*.json', '!./en.json'], {
  import: 'default',
})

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
  react: { bindI18nStore: 'added' },
  detection: {
    order: ['localStorage', 'navigator'],
    caches: ['localStorage'],
    lookupLocalStorage: PERSISTED_KEYS.language,
    convertDetectedLanguage: (language) => language.replace(/-.*/, ''),
  },
}

export function initMessages() {
  i18nInstance.on('languageChanged', loadCatalogue)
  i18nInstance.use(LanguageDetector).use(initReactI18next).init(i18nOptions)
}

async function loadCatalogue(language: string) {
  const load = furtherCatalogues[`./${language}.json`]
  if (!load || i18nInstance.hasResourceBundle(language, NAMESPACE)) return
  try {
    i18nInstance.addResourceBundle(language, NAMESPACE, await load())
  } catch {
    console.warn(`The texts of the language "${language}" could not be loaded; showing English.`)
  }
}
