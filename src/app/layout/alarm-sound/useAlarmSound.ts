import { useEffect, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { completeAlarmPreferences } from '@/runtime/alarms/alarmPreferences'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { staticFileUrl } from '@/runtime/settings/settings'
import { type AlarmSound, createAlarmSound, type SoundPlayer } from './alarmSound'

const SOUND_FILE = 'static/media/alarm.f2f198de.mp3'

/** The alarm sound of the present login. An `AlarmSoundPoll` tells it the alarms. */
export function useAlarmSound(): AlarmSound {
  const { t } = useTranslation()
  const { ip } = useXmlUrl()
  const sound = useMemo(() => createAlarmSound(ip, createPlayer(), isPageReloaded()), [ip])
  useEffect(() => sound.start(), [sound])
  useEffect(() => completeAlarmPreferences(ip, { value: '1', label: t('t298') }), [ip, t])
  return sound
}

function createPlayer(): SoundPlayer {
  let audio: HTMLAudioElement | undefined
  return {
    play() {
      audio?.pause()
      // A new one each time: an element whose file once failed to load never plays again.
      audio = new Audio(staticFileUrl(SOUND_FILE))
      return audio.play()
    },
    stop: () => audio?.pause(),
  }
}

function isPageReloaded() {
  return performance
    .getEntriesByType('navigation')
    .some((entry) => 'type' in entry && entry.type === 'reload')
}
