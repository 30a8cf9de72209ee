import { useTranslation } from 'react-i18next'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { toArray } from '@/lib/lists'
import type { CompressorRecord, DeviceRecord } from '@/unit/devices/deviceRecord'
import { EquipmentAlarmBaseTile } from '../../panels/EquipmentAlarmBaseTile'
import { UnloaderIcon } from '../pictures/UnloaderIcon'
import {
  EquipmentDeviceTile,
  type EquipmentDeviceTileProps,
  MACHINE_ICON_SIZE,
} from './EquipmentDeviceTile'
import { RoundIcon } from './StatusIconBar'

export function SuctionCompressorsTile({
  compressors = {},
  isLoading,
}: Pick<DeviceRecord, 'compressors'> & { isLoading: boolean }) {
  const { t } = useTranslation()
  return (
    <MachinesTile
      title={t('t397')}
      subTitle={compressors.cap && `${t('t394')} ${compressors.cap}`}
      equipment={t('t4906')}
      machines={toArray(compressors.comp ?? compressors.compressor).map((data) => ({
        type: 'compressor',
        data,
        icons: <Unloaders {...data} />,
      }))}
      isLoading={isLoading}
    />
  )
}

export function CondenserDevicesTile({
  condenser: { name, ambient, fans, pump, louver },
  isLoading,
}: {
  condenser: Pick<DeviceRecord, 'name' | 'ambient' | 'fans' | 'pump' | 'louver'>
  isLoading: boolean
}) {
  const { t } = useTranslation()
  return (
    <MachinesTile
      title={name || t('t398')}
      subTitle={ambient && `${t('t384')} ${ambient}`}
      equipment={t('t4907')}
      machines={[
        ...toArray(fans?.fan).map((data) => ({ type: 'fan', data }) as const),
        ...toArray(pump).map((data) => ({ type: 'pump', data }) as const),
        ...toArray(louver).map(
          (data) => ({ type: data.state === '0' ? 'louver-closed' : 'louver-open', data }) as const,
        ),
      ]}
      isLoading={isLoading}
    />
  )
}

interface MachinesTileProps {
  title: string
  subTitle: string | undefined
  /** What the tile says is missing, when it has no machine. */
  equipment: string
  machines: EquipmentDeviceTileProps[]
  isLoading: boolean
}

function MachinesTile({ equipment, machines, ...tile }: MachinesTileProps) {
  const { t } = useTranslation()
  return (
    <EquipmentAlarmBaseTile
      {...tile}
      isEmpty={machines.length === 0}
      emptyMessage={t('t955', { equipment })}
      scrollHorizontal
    >
      {machines.map((machine, position) => (
        <EquipmentDeviceTile key={position} {...machine} />
      ))}
    </EquipmentAlarmBaseTile>
  )
}

function Unloaders({ unloaders, unld }: CompressorRecord) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  if (unloaders === '0') return null

  return toArray(unld || {}).map(({ state }, position) => {
    const id = `unloaderIcon-${position}`
    const isLoaded = state === '1'
    return (
      <RoundIcon
        key={id}
        testId={id}
        tooltip={t(isLoaded ? 't454' : 't455')}
        size={MACHINE_ICON_SIZE}
      >
        <UnloaderIcon
          size={MACHINE_ICON_SIZE}
          color={isLoaded ? palette.success.main : palette.text.disabled}
        />
      </RoundIcon>
    )
  })
}
