import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { EMPTY_VALUE } from '@/lib/text'
import type { MachineRecord } from '@/unit/devices/deviceRecord'
import { MachinePicture, type MachineType } from '../pictures/MachinePicture'
import { RoundIcon } from './StatusIconBar'
import { StatusRow } from './StatusRow'

export interface EquipmentDeviceTileProps {
  type: MachineType
  data: MachineRecord
  /** Beside the alarm icon. */
  icons?: ReactNode
}

export const MACHINE_ICON_SIZE = 24

/** One compressor, fan, pump or louver. */
export function EquipmentDeviceTile({ type, data, icons }: EquipmentDeviceTileProps) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const name = data.name || EMPTY_VALUE
  const isDown = data.online === '0' && data.state === '0'
  const isRunning = data.online === '1' && data.state === '1'
  const isInAlarm = data.alarm === '1'

  return (
    <Tile role="group" aria-label={name}>
      <Name title={name}>{name}</Name>
      <Centred>
        <MachinePicture type={type} width={96} height={80} opacity={isDown ? 0.25 : 1} />
      </Centred>
      <Centred>
        <RoundIcon tooltip={t('t160')} isOn={isInAlarm} size={MACHINE_ICON_SIZE}>
          <Icon glyph={ICON.BELL} color={isInAlarm ? palette.error.main : palette.text.disabled} />
        </RoundIcon>
        {icons}
      </Centred>
      <StatusRow
        mode="compact"
        value={isDown ? t('t128') : data.status}
        tint={(isDown && 'offline') || (isRunning && 'online') || undefined}
      />
      <StatusRow mode="compact" textId="t57" value={data.addr} />
    </Tile>
  )
}

const Tile = styled('div')`
  flex: none;
  box-sizing: border-box;
  width: 150px;
  border: 1px solid ${({ theme }) => theme.palette.divider};
  border-radius: 4px;
`

const Name = styled('div')`
  padding: ${({ theme }) => theme.spacing.xs}px;
  overflow: hidden;
  font-size: ${({ theme }) => theme.typography.fontSizeBase};
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  text-align: center;
  text-overflow: ellipsis;
  white-space: nowrap;
`

const Centred = styled('div')`
  display: flex;
  flex-wrap: wrap;
  justify-content: center;
  gap: ${({ theme }) => theme.spacing.xxs}px;
  padding-bottom: ${({ theme }) => theme.spacing.xxs}px;
`
