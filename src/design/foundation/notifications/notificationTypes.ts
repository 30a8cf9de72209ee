import type { CSSProperties, ReactNode } from 'react'
import type { Theme } from '../theme/theme'

export enum NotificationType {
  SUCCESS = 'success',
  INFO = 'info',
  WARNING = 'warning',
  ERROR = 'error',
}

export interface NotificationOptions {
  /** The title. */
  message?: ReactNode
  description?: ReactNode
  type?: `${NotificationType}`
  /** Seconds until the notice closes itself; with 0 it stays. */
  duration?: number
  /** "topRight", "topLeft" or "bottomLeft"; any other text is the bottom right corner. */
  placement?: string
  /** Notices are drawn outside the page's tree, where its theme provider does not reach. */
  theme: Theme
  testId?: string
  onClose?: () => void
  /** For `close`. A second notice with this key takes the place of the first. */
  key?: string
  style?: CSSProperties
  className?: string
}
