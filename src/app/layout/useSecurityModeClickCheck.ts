import { useEffect } from 'react'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { getSelectedUnit } from '@/unit/site/storedUnits'
import { readUnits } from '@/unit/site/unitRecord'
import { getUnitUrl } from '@/unit/site/unitUrls'
import { getSecurityMode, SecurityMode } from '@/unit/wire/metadata'
import { getSessionToken } from '@/unit/wire/tokens'
import { stripXmlCgi } from '@/unit/wire/urls'

const PAUSE_MS = 10_000

// Not the click, in which no drag ends, nor the scrolling, which pages also do by themselves.
const SIGNS_OF_LIFE = ['pointerdown', 'keydown', 'wheel'] as const

/**
 * Tells units with sessions that the user is there: most screens send them nothing but polls. The
 * session of the selected unit can end the login, and so can the login unit's, which hears nothing of
 * work in a dialog while the alarm sound is muted. Others are logged in to again.
 */
export function useSecurityModeClickCheck() {
  const { user } = useAuth()
  const { url: loginUrl } = useXmlUrl()

  useEffect(() => {
    if (!user) return
    let toldAt = Number.NEGATIVE_INFINITY

    function tellUnits() {
      if (performance.now() - toldAt < PAUSE_MS) return
      toldAt = performance.now()
      for (const url of new Set([loginUrl, getUnitUrl(loginUrl, getSelectedUnit())])) {
        const baseUrl = stripXmlCgi(url)
        const mode = getSecurityMode(baseUrl)
        // Some units never answer for their metadata, but open a session all the same.
        if (mode ? mode === SecurityMode.COMPATIBLE : !getSessionToken(baseUrl)) continue
        // The screen's own reads tell of a unit in trouble. Of a hung one, this takes one connection.
        readUnits(url, user, { timeLimitMs: PAUSE_MS }).catch(() => {})
      }
    }
    // First of all: dialogs, menus and canvases keep events from going further.
    const listening = new AbortController()
    const options = { capture: true, passive: true, signal: listening.signal }
    for (const type of SIGNS_OF_LIFE) window.addEventListener(type, tellUnits, options)
    return () => listening.abort()
  }, [user, loginUrl])
}
