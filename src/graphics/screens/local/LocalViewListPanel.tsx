/*
 * Reads the listing of local graphics in one place and shares it with the command bar and the row
 * list, so both show the same state and refresh through the same mutate. It also builds the access
 * object that the commands to the unit need, and reports a failed read as a notice.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { isSessionLost } from '@/unit/wire/xmlError'
import { useLocalGraphicFiles } from '../../core/files/useLocalGraphicFiles'
import { FAILURE_NOTICE } from '../save/useGraphicFileSave'
import { LocalViewCommandBar } from './LocalViewCommandBar'
import { LocalViewRowList } from './LocalViewRowList'

/** The graphics that the login unit keeps for its own display. */
export function LocalViewListPanel() {
  const { t } = useTranslation()
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const { showError } = useNotices()
  const listing = useLocalGraphicFiles()

  const error = listing.fetchVizFileError
  // That of an earlier visit is still cached while the list is read again.
  const [formerError] = useState(error)
  // As an effect event it sees the current error and t without making them dependencies: a change
  // of language does not show the notice again.
  const report = useEffectEvent(() => showError(describeFailure(error, t), FAILURE_NOTICE))
  useEffect(() => {
    if (error && error !== formerError && !isSessionLost(error)) report()
  }, [error, formerError])

  // Stands below the hooks, since React needs them to run in the same order on each render.
  if (!user) return null
  const access = { url, user, isHM60A: listing.isHM60A }
  return (
    <>
      <LocalViewCommandBar {...{ listing, access }} />
      <LocalViewRowList {...{ listing, access }} />
    </>
  )
}
