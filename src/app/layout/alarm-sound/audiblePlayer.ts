import { notification } from '@/design/foundation/notifications/notification'
import { defaultTheme } from '@/design/foundation/theme/theme'
import { i18nInstance } from '@/runtime/messages/i18n'
import type { SoundPlayer } from './alarmSound'
import { soundPlayer } from './soundPlayer'

const SILENCE_NOTICE = 'the browser waits for a press'

/** Tells the user when a sound is refused: a login by the cloud proxy's link needs no press before. */
export const audiblePlayer: SoundPlayer = {
  async play() {
    try {
      await soundPlayer.play()
      closeNotice()
    } catch (reason) {
      if (reason instanceof DOMException && reason.name === 'NotAllowedError') showNotice()
      throw reason
    }
  },
  stop() {
    closeNotice()
    soundPlayer.stop()
  },
}

function showNotice() {
  const message = i18nInstance.t('t5346')
  notification.warning({ key: SILENCE_NOTICE, message, duration: 0, theme: defaultTheme })
  // From then on the browser plays, but the next sound may be hours away.
  addEventListener('click', closeNotice, { once: true, capture: true })
}

function closeNotice() {
  notification.close(SILENCE_NOTICE)
}
