import { useEffect } from 'react'
import { getInitialUnit, getSelectedUnit } from '@/unit/site/storedUnits'
import { readUnits } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { getSecurityMode, SecurityMode } from '@/unit/wire/metadata'
import { stripXmlCgi } from '@/unit/wire/urls'
import { useAuth } from './AuthProvider'
import { useXmlUrl } from './useXmlUrl'

const PAUSE_MS = 1000

/** On a screen that seldom asks the unit, a click tells a unit with sessions that the user is there. */
export function useSecurityModeClickCheck() {
  const { user } = useAuth()
  const { url: loginUrl } = useXmlUrl()

  useEffect(() => {
    if (!user) return
    let sentAt = Number.NEGATIVE_INFINITY

    function check() {
      const url = getUnitUrl(loginUrl, getSelectedUnit() ?? getInitialUnit())
      const mode = getSecurityMode(stripXmlCgi(url))
      if (!mode || mode === SecurityMode.COMPATIBLE || performance.now() - sentAt < PAUSE_MS) return
      sentAt = performance.now()
      // The screen's own reads tell of a unit in trouble.
      readUnits(url, user).catch(() => {})
    }
    // On its way down: a widget may keep its click from coming up again.
    document.addEventListener('click', check, true)
    return () => document.removeEventListener('click', check, true)
  }, [user, loginUrl])
}
