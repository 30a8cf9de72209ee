/*
 * Checks the shared i18next instance: how it treats a text that is no key, and how a switch by
 * language name reaches rendered texts, storage and the page's `lang`.
 */
import { useTranslation } from 'react-i18next'
import { expect, test } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import de from './de.json'
import en from './en.json'
import { i18nInstance } from './i18n'
import { useLanguageSync } from './useLanguageSync'

test('a text that is no key comes back whole, and values are not escaped', () => {
  expect(i18nInstance.t('lang:t113. Unit 2: busy')).toBe('lang:t113. Unit 2: busy')
  expect(i18nInstance.t('t3797', { timeLeft: '<5' })).toContain('<5')
})

test('the language follows the name and is remembered; English fills its gaps', async () => {
  // Present beforehand, these texts need no fetch. They hold only t113, so t346 has to come from
  // English.
  i18nInstance.addResourceBundle('sp', 'lang', { t113: 'Cargando' })
  const { result, rerender } = await renderHook(
    (name?: string) => {
      useLanguageSync(name)
      const { t } = useTranslation()
      return [t('t113'), t('t346')]
    },
    { initialProps: 'Spanish (Americas)' },
  )
  await expect.poll(() => result.current).toEqual(['Cargando', en.t346])
  expect(localStorage.getItem('interfaceLanguage')).toBe('sp')
  expect(document.documentElement.lang).toBe('es-419')

  // No German bundle is added by hand, so the poll waits for its catalogue.
  await rerender('German')
  await expect.poll(() => result.current).toEqual([de.t113, de.t346])

  await rerender('')
  await expect.poll(() => result.current).toEqual([en.t113, en.t346])
})
