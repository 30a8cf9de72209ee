import type { ReactNode } from 'react'
import { Div } from '@/design/foundation/styling/primitives'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { isInternetExplorer } from '@/runtime/flags/deviceDetection'
import { getAppVersionText } from '@/runtime/settings/appVersion'
import { EmbeddedPageFrame } from '../page-frame/EmbeddedPageFrame'
import { BrowserSupportNotice } from './BrowserSupportNotice'

interface LoginFrameProps {
  /** Without it there is no version line. */
  versionTestId?: string
  children: ReactNode
}

export function LoginFrame({ versionTestId, children }: LoginFrameProps) {
  const theme = useTheme()
  if (isInternetExplorer()) {
    return (
      <EmbeddedPageFrame>
        <BrowserSupportNotice />
      </EmbeddedPageFrame>
    )
  }
  return (
    <EmbeddedPageFrame>
      {children}
      {versionTestId && (
        <Div testId={versionTestId} {...bodyText(theme)} color="white" mt={2}>
          {getAppVersionText()}
        </Div>
      )}
    </EmbeddedPageFrame>
  )
}
