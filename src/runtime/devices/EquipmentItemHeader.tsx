import { useTranslation } from 'react-i18next'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths, spacingPx } from '@/design/foundation/theme/theme'
import type { DeviceRecord } from '@/unit/devices/deviceRecord'
import { productFinderUrl } from '../settings/addresses'
import { DeviceFact, OneLine, ProductCode } from './DeviceFact'
import { DeviceInfoColumn } from './DeviceInfoColumn'
import { DeviceKindIcon } from './DeviceKindIcon'

export interface EquipmentItemHeaderProps {
  device?: DeviceRecord | null
  /** The time of the last successful read; empty before the first. */
  lastFetched?: string
  noTimeStamp?: boolean
}

/** The strip above a device's screens: which device it is, and how fresh its values are. */
export function EquipmentItemHeader(props: EquipmentItemHeaderProps) {
  const { device, noTimeStamp } = props
  return (
    <CommandBar
      items={device ? [{ key: 'facts', onRender: () => <DeviceFacts device={device} /> }] : []}
      farItems={noTimeStamp ? [] : [{ key: 'time', onRender: () => <LastRead {...props} /> }]}
    />
  )
}

function DeviceFacts({ device }: { device: DeviceRecord }) {
  const { t } = useTranslation()
  const theme = useTheme()
  const isNarrow = useScreenSize(breakpointWidths(theme)).screenIsAtMost('sm')
  const { name, addr, host, modelname, ordernum } = device

  function openProductFinder() {
    window.open(`${productFinderUrl}p-${encodeURIComponent(ordernum ?? '')}`, '_blank', 'noopener')
  }

  return (
    <Line pl={spacingPx(theme).sm}>
      {isNarrow ? (
        <DeviceInfoColumn
          {...{ host, addr }}
          name={modelname || name}
          productCode={ordernum}
          link={openProductFinder}
        />
      ) : (
        <>
          <Line flex="none" width={40} justifyContent="center">
            <DeviceKindIcon device={device} size={32} />
          </Line>
          <DeviceFact label={t('t76')} value={name || 'Unknown'} />
          <DeviceFact label={t('t57')} value={addr} />
          <DeviceFact label={t('t136')} value={host} />
          {modelname && <DeviceFact label={t('t3000')} value={modelname} />}
          {ordernum && <ProductCode code={ordernum} link={openProductFinder} />}
        </>
      )}
    </Line>
  )
}

function LastRead({ device, lastFetched }: EquipmentItemHeaderProps) {
  const { t } = useTranslation()
  const theme = useTheme()
  return (
    <Line pr={spacingPx(theme).sm}>
      {lastFetched ? (
        <>
          <DeviceFact label={t('t354')} value={lastFetched} isBold />
          {device && <OnlineMark isOnline={device.online !== '0'} />}
        </>
      ) : (
        <OneLine color={theme.palette.text.secondary}>{t('t113')}</OneLine>
      )}
    </Line>
  )
}

function OnlineMark({ isOnline }: { isOnline: boolean }) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const text = t(isOnline ? 't564' : 't3116')
  return (
    <Tooltip message={text} placement="left" isDisabledOnMobile>
      <Line
        role="img"
        aria-label={text}
        size={16}
        borderRadius="50%"
        bg={(isOnline ? palette.success : palette.error).main}
      >
        <Icon
          glyph={isOnline ? ICON.CHECKMARK : ICON.CLOSE}
          size={16}
          color={palette.common.white}
        />
      </Line>
    </Tooltip>
  )
}

const Line = styled(Div).attrs(() => ({ display: 'flex', alignItems: 'center', minWidth: 0 }))``
