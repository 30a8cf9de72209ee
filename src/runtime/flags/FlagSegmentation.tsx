import { useEffect } from 'react'
import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths } from '@/design/foundation/theme/theme'
import { useApp } from '../session/AppStateProvider'
import { useAuth } from '../session/AuthProvider'
import { getSetting } from '../settings/settings'
import { useUnit } from '../site/UnitProvider'
import { useFeatureHub } from './featureHub'
import { useSegmentation } from './useSegmentation'

/** Tells the flag service who is asking. A component of its own, so that a resize redraws no page. */
export function FlagSegmentation() {
  const { setSegmentationData } = useFeatureHub()
  const { units } = useUnit()
  const { user } = useAuth()
  const [{ proxy }] = useApp()
  const { width, orientation } = useScreenSize(breakpointWidths(useTheme()))
  const proxyUserService = getSetting('PROXY_USER_API_URL')

  const values = useSegmentation({ units, user, width, orientation, proxy, proxyUserService })
  useEffect(() => {
    if (values) setSegmentationData(values)
  }, [values, setSegmentationData])
  return null
}
