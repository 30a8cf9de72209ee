import { createInstance } from 'i18next'
import { initReactI18next } from 'react-i18next'
import en from './en.json'

export const i18nInstance = createInstance()

export function initMessages() {
  i18nInstance.use(initReactI18next).init({
    resources: { en: { lang: en } },
    defaultNS: 'lang',
    fallbackLng: 'en',
    lng: 'en',
    initAsync: false,
    interpolation: { escapeValue: false },
  })
}
