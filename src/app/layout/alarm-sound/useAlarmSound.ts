import { useEffect, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { completeAlarmPreferences } from '@/runtime/alarms/alarmPreferences'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { type AlarmSound, createAlarmSound } from './alarmSound'
import { audiblePlayer } from './audiblePlayer'
import { loadSound } from './soundPlayer'

/** The alarm sound of the present login. An `AlarmSoundPoll` tells it the alarms. */
export function useAlarmSound(): AlarmSound {
  const { t } = useTranslation()
  const { ip } = useXmlUrl()
  const sound = useMemo(() => createAlarmSound(ip, audiblePlayer, isPageReloaded()), [ip])
  useEffect(() => void loadSound(), [])
  useEffect(() => sound.start(), [sound])
  useEffect(() => completeAlarmPreferences(ip, { value: '1', label: t('t298') }), [ip, t])
  return sound
}

function isPageReloaded() {
  return performance
    .getEntriesByType('navigation')
    .some((entry) => 'type' in entry && entry.type === 'reload')
}
