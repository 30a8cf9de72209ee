import { useLayoutEffect, useState } from 'react'
import { hasTexts, i18nInstance, loadTexts } from './i18n'

/** Alarms must not wait for a slow host: after this the screens come in English first. */
const PATIENCE_MS = 3000

/** Shows the texts of a catalogue. Gives false while they are awaited. */
export function useLanguage(code: string) {
  const [waitedFor, setWaitedFor] = useState<string>()

  // Before the paint, so that no frame shows the former language.
  useLayoutEffect(() => {
    switchLanguage(code)
    if (isAtHand(code)) return
    let isWanted = true
    const timer = setTimeout(() => setWaitedFor(code), PATIENCE_MS)
    void loadTexts(code).then(() => {
      if (!isWanted) return
      switchLanguage(code)
      setWaitedFor(code)
    })
    return () => {
      isWanted = false
      clearTimeout(timer)
    }
  }, [code])

  return isAtHand(code) || waitedFor === code
}

const isAtHand = (code: string) => !i18nInstance.isInitialized || hasTexts(code)

function switchLanguage(code: string) {
  const { isInitialized, language, resolvedLanguage } = i18nInstance
  // Switching to the present language would redraw every text and store the choice anew.
  const isShown = language === code && (resolvedLanguage === code || !hasTexts(code))
  if (isInitialized && !isShown) void i18nInstance.changeLanguage(code)
}
