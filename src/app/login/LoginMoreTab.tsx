import { useTranslation } from 'react-i18next'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { Div } from '@/design/foundation/styling/primitives'
import { OutsideLink } from '@/design/foundation/text/OutsideLink'
import { cloudPortalUrl, productPageUrl } from '@/runtime/settings/addresses'
import { getAppVersionText } from '@/runtime/settings/appVersion'
import { desktopInstallerUrl, isDesktopPackage } from '@/runtime/settings/settings'

const INSTALLERS = [
  { value: 'exe', label: `QyW Desktop ${getAppVersionText()} (.exe)` },
  { value: 'mac', label: 'QyW Desktop (.MAC)', isDisabled: true },
  { value: 'msi', label: 'QyW Desktop (.MSI)', isDisabled: true },
]

export function LoginMoreTab() {
  const { t } = useTranslation()
  return (
    <>
      {!isDesktopPackage && (
        <Div mb={4}>
          <Div fontWeight="bold" mb={2}>
            {t('t3138')}
          </Div>
          <SelectInput
            name="desktopVersion"
            testId="download-version-selectInput"
            label="Select Desktop version"
            options={INSTALLERS}
            onChange={() => window.open(desktopInstallerUrl, '_blank', 'noreferrer')}
          />
        </Div>
      )}
      <Div mb={3}>
        <OutsideLink href={productPageUrl}>{t('t3583')}</OutsideLink>
      </Div>
      <OutsideLink href={cloudPortalUrl}>{t('t3510')}</OutsideLink>
    </>
  )
}
