import { createNoticeStack, type NoticeStack } from './noticeStack'
import { type NotificationOptions, NotificationType } from './notificationTypes'

interface Settings {
  duration: number
  placement: string
  /** These three are read when a placement's stack is created. */
  top: number
  bottom: number
  getContainer?: () => Element
}

const settings: Settings = { duration: 4.5, placement: 'topRight', top: 24, bottom: 24 }
const stacks = new Map<string, NoticeStack>()
const warning = opener(NotificationType.WARNING)

/** Shows short notices in a corner of the window, from anywhere in the program. */
export const notification = {
  open,
  success: opener(NotificationType.SUCCESS),
  info: opener(NotificationType.INFO),
  warning,
  warn: warning,
  error: opener(NotificationType.ERROR),

  close(key: string) {
    for (const stack of stacks.values()) stack.close(key)
  },

  config(changes: Partial<Settings>) {
    const given = Object.entries(changes).filter(([, value]) => value !== undefined)
    Object.assign(settings, Object.fromEntries(given))
  },

  destroy() {
    const destroyed = [...stacks.values()]
    stacks.clear()
    for (const stack of destroyed) stack.destroy()
  },
}

function open(options: NotificationOptions) {
  const { placement = settings.placement, duration = settings.duration, theme } = options
  const stack =
    stacks.get(placement) ??
    createNoticeStack(settings.getContainer?.() ?? document.body, {
      [placement === 'topLeft' || placement === 'bottomLeft' ? 'left' : 'right']: theme.spacing.md,
      ...(placement === 'topLeft' || placement === 'topRight'
        ? { top: settings.top }
        : { bottom: settings.bottom }),
    })
  stacks.set(placement, stack)
  stack.add({ ...options, duration })
}

function opener(type: NotificationType) {
  return (options: NotificationOptions) => open({ ...options, type })
}
