import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Toggle } from '@/design/components/fields/Toggle'
import { Modal } from '@/design/foundation/modal/Modal'
import { ModalHeader } from '@/design/foundation/modal/ModalHeader'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { Div, Span } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { Heading5 } from '@/design/foundation/text/Headings'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import {
  ACTION_NUMBERS,
  type AlarmSoundSetting,
  isActionCodeEnabled,
  isSoundOn,
  readActionMask,
  readIsSoundOn,
  saveActionMask,
  saveAlarmPreference,
  toActionBit,
} from '@/runtime/alarms/alarmPreferences'
import type { ModalProps } from '@/runtime/modals/ModalProvider'

export interface AlarmPreferencesModalProps extends ModalProps {
  /** The login address, under which the preferences are stored. */
  xmlBackendIp: string
  getEnableAlarmStatus: (setting: AlarmSoundSetting) => void
  getAlarmActionCode: (mask: number) => void
}

/** Each change is stored at once. */
export function AlarmPreferencesModal({ isOpen, onClose, ...form }: AlarmPreferencesModalProps) {
  const { t } = useTranslation()
  return (
    <Modal
      {...{ isOpen, onClose }}
      testId="alarm-preferences-modal"
      header={<ModalHeader title={t('t3859')} />}
      animationTiming={250}
      shouldCloseOnOverlayClick={false}
      fillsPhone
      styles={{ contentContainer: { minWidth: [320, 480], height: 500, boxSizing: 'border-box' } }}
    >
      <PreferencesForm key={form.xmlBackendIp} {...form} />
    </Modal>
  )
}

function PreferencesForm({
  xmlBackendIp: ip,
  getEnableAlarmStatus,
  getAlarmActionCode,
}: Omit<AlarmPreferencesModalProps, keyof ModalProps>) {
  const { t } = useTranslation()
  const theme = useTheme()
  const { xs, md } = spacingPx(theme)
  const [isOn, setIsOn] = useState(() => readIsSoundOn(ip))
  const [mask, setMask] = useState(() => readActionMask(ip))
  const on = { value: '1', label: t('t298') }
  const off = { value: '0', label: t('t299') }

  function switchSound(setting: AlarmSoundSetting | null) {
    if (!setting) return
    setIsOn(isSoundOn(setting))
    saveAlarmPreference(ip, { alarmSoundEnable: setting })
    getEnableAlarmStatus(setting)
  }

  function enable(bit: number, isEnabled: boolean) {
    // Another window may have changed other numbers since this dialog opened.
    const others = readActionMask(ip) & ~bit
    const changed = isEnabled ? others | bit : others
    setMask(changed)
    saveActionMask(ip, changed)
    getAlarmActionCode(changed)
  }

  return (
    <>
      <Line>
        <Div width="45%" flex="none">
          <SelectInput<AlarmSoundSetting>
            name="alarmSoundEnable"
            label={t('t3855')}
            options={[on, off]}
            value={isOn ? on : off}
            onChange={switchSound}
            styles={{ root: { mb: 0 } }}
          />
        </Div>
        {t('t3855')}
      </Line>
      <Heading5 mt={md} mb={xs}>
        {t('t3859')}
      </Heading5>
      {ACTION_NUMBERS.map((number) => {
        const bit = toActionBit(number)
        const isChecked = isActionCodeEnabled(bit, mask)
        return (
          <Line key={number} color={!isOn && theme.palette.text.disabled}>
            <Span width="1ch" fontWeight={theme.typography.fontWeightBold}>
              {number}
            </Span>
            <Toggle
              name={`toggle-${bit}`}
              aria-label={`${t('t305')} ${number}`}
              isChecked={isChecked}
              isDisabled={!isOn}
              onChange={() => enable(bit, !isChecked)}
            />
            {t(isChecked ? 't3857' : 't3858')}
          </Line>
        )
      })}
    </>
  )
}

const Line = styled(Div)`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.md}px;
  min-height: 44px;
`
