import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { isSoundOn } from '@/runtime/alarms/alarmPreferences'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { useCloseOnBack } from '@/runtime/modals/useCloseOnBack'
import { useModal } from '@/runtime/modals/useModal'
import { lazyComponent } from '@/runtime/routing/lazyComponent'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { useUnit } from '@/runtime/site/UnitProvider'
import { isOlderGeneration } from '@/unit/site/generations'
import type { AlarmSound } from '../alarm-sound/alarmSound'
import { AppDropdown, AppDropdownItem } from './AppDropdown'

const AlarmPreferencesModal = lazyComponent(
  async () => (await import('@/equipment/alarms/AlarmPreferencesModal')).AlarmPreferencesModal,
)
const BrowserCertificateModal = lazyComponent(
  async () =>
    (await import('@/maintenance/certificates/BrowserCertificateModal')).BrowserCertificateModal,
)

export function SettingsMenu({ sound }: { sound: AlarmSound }) {
  const { t } = useTranslation()
  const { units } = useUnit()
  const isEnabled = useFeatureFlag('BrowserCertificate')
  const [openBrowserCertificate, closeBrowserCertificate] = useModal(BrowserCertificateModal)
  const [openAlarmPreferences, closeAlarmPreferences] = useModal(AlarmPreferencesModal, {
    xmlBackendIp: useXmlUrl().ip,
    getEnableAlarmStatus: (setting) => sound.switchOn(isSoundOn(setting)),
    getAlarmActionCode: sound.selectActions,
  })

  useCloseOnBack(() => {
    closeBrowserCertificate()
    closeAlarmPreferences()
  })

  return (
    <AppDropdown title={t('t902')} iconOnly iconProps={{ glyph: ICON.COG }} isDisabled={!isEnabled}>
      {!isOlderGeneration(units) && (
        <AppDropdownItem onClick={openBrowserCertificate}>{t('t997')}</AppDropdownItem>
      )}
      <AppDropdownItem onClick={openAlarmPreferences}>{t('t3859')}</AppDropdownItem>
    </AppDropdown>
  )
}
