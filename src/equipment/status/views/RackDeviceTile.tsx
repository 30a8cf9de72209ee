/*
 * Draws a card for a single device of a rack, with a command bar as its header and a scrolling
 * list of name and value rows as its body. The tile finds the unit the device belongs to, polls
 * the status list through it and shows a skeleton until the first answer or error. The header
 * works from the device record alone, so name, alarm mark and the button to the device's own
 * status page do not wait for that poll.
 */
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { SkeletonRepeat } from '@/design/components/page-state/Skeleton'
import { CommandBar } from '@/design/foundation/buttons/CommandBar'
import { EmptyState } from '@/design/foundation/feedback/EmptyState'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Card } from '@/design/foundation/layout/Card'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { DeviceKindIcon } from '@/runtime/devices/DeviceKindIcon'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { usePoll } from '@/runtime/request-cache/usePoll'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { findUnitByHost } from '@/unit/devices/deviceAddress'
import type { DeviceNode } from '@/unit/devices/deviceRecord'
import { DeviceGroupType } from '@/unit/devices/enumerations'
import { fetchRackDeviceStatusList } from '@/unit/devices/rackDeviceStatus'
import { withoutReadings } from '@/unit/menus/listTarget'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { getStatusPath } from '../../list/EquipmentTable'
import { RoundIcon } from '../blocks/StatusIconBar'
import { StatusRows } from '../blocks/StatusRow'
import { STATUS_POLL } from '../useDeviceStatus'

/** One member of a rack, with the rows of its status tab. */
export function RackDeviceTile({
  device,
  units,
}: {
  device: DeviceNode
  /**
   * Searched for the unit that matches the device's host; the poll depends on finding one.
   */
  units: readonly UnitRecord[]
}) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { user } = useAuth()
  const unit = findUnitByHost(units, device)
  // Without a matching unit there is nothing to ask, so the falsy unit itself goes in where the
  // argument list would be. The list holds all that the request depends on, including the
  // session's url and user. The device goes through withoutReadings first, so that the list is
  // built from that form of it and not from the raw record.
  const poll = usePoll(
    unit && [withoutReadings(device), unit, url, user],
    fetchRackDeviceStatusList,
    STATUS_POLL,
  )

  // The body has three states. Neither data nor error gives the skeleton, and either of them hands
  // over to PollDisplay. An empty list is still truthy, so it gets past the skeleton and reaches
  // the empty state instead of loading for ever.
  return (
    <Card
      onRenderHeader={() => <Header device={device} />}
      testIds={{ root: 'rack-device-tile' }}
      styles={{
        root: { display: 'flex', flexDirection: 'column' },
        content: { flex: 1, p: 0, minHeight: 120 },
      }}
    >
      {poll.data || poll.error ? (
        <PollDisplay poll={poll} isCompact>
          {(list) =>
            list.length > 0 ? (
              <Div p="8px" maxHeight={650} overflowY="auto">
                <StatusRows
                  mode="compact"
                  rows={list.map(({ name, value }) => ({ label: name, value }))}
                />
              </Div>
            ) : (
              <EmptyState
                testId="equipmentStatus-deviceTile-emptyState"
                styles={{ root: { minHeight: 300 } }}
              >
                <EmptyState.Icon glyph={ICON.COG} size={128} />
                <EmptyState.SubTitle>{t('t3402')}</EmptyState.SubTitle>
              </EmptyState>
            )
          }
        </PollDisplay>
      ) : (
        <Div p="8px" opacity={0.5} aria-busy>
          <SkeletonRepeat times={8} height="24px" m="8px" />
        </Div>
      )}
    </Card>
  )
}

function Header({ device }: { device: DeviceNode }) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  const navigate = useNavigate()
  // The flag is text, so it is compared with '1'. A plain truth test would take '0' for an alarm.
  const isInAlarm = device.alarm === '1'

  // The name may be cut off by the styles of Title, so the title attribute keeps the full text
  // within reach of the pointer.
  const title = (
    <Title>
      <DeviceKindIcon device={device} size={32} />
      <span title={device.name}>{device.name}</span>
    </Title>
  )
  // Drawn without an alarm as well, in the disabled colour, so the bar keeps its layout when the
  // alarm state changes.
  const alarmMark = (
    <Div display="flex" alignItems="center">
      <RoundIcon tooltip={t('t160')} isOn={isInAlarm} size={32} placement="left">
        <Icon glyph={ICON.BELL} color={isInAlarm ? palette.error.main : palette.text.disabled} />
      </RoundIcon>
    </Div>
  )
  return (
    <CommandBar
      testId="equipmentItemBaseTile-commandBar"
      styles={{ root: { zIndex: 'auto' } }}
      items={[{ key: 'name', onRender: () => title }]}
      farItems={[
        { key: 'alarm', onRender: () => alarmMark },
        {
          key: 'open',
          text: t('t2240'),
          iconOnly: true,
          iconProps: { glyph: ICON.ARROW_UP, rotate: 90 },
          tooltipProps: { placement: 'left' },
          disabled: device.groupType === DeviceGroupType.GROUP_ONLY,
          // Leads to the status page of this device. The button is disabled for a GROUP_ONLY
          // device.
          onClick: () => navigate(getStatusPath(device)),
        },
      ]}
    />
  )
}

/**
 * A flex item does not shrink below its content by default. The min-width of 0 lifts that limit,
 * so a long name ends in an ellipsis instead of pushing the bar's buttons aside.
 */
const Title = styled('div')`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  min-width: 0;
  padding-left: ${({ theme }) => theme.spacing.sm}px;
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};

  > span {
    overflow: hidden;
    text-overflow: ellipsis;
    white-space: nowrap;
  }
`
