import { type ReactNode, useMemo } from 'react'
import { styled } from '@/design/foundation/styling/styled'
import { EquipmentItemHeader } from '@/runtime/devices/EquipmentItemHeader'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import type { EquipmentRecord } from '@/unit/devices/equipment'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { PolledDevice } from '../history/PolledDevice'
import { useLastFetched } from '../panels/useLastFetched'
import { type StatusBundle, type StatusSource, useDeviceStatus } from './useDeviceStatus'

export interface StatusViewProps {
  /** The device as its list had it. */
  initialData: EquipmentRecord
  units: readonly UnitRecord[]
  chart: ReactNode
}

/** The frame of every status view: polls the device, and says how fresh its values are. */
export function DeviceDataFetcher<Polled extends EquipmentRecord>({
  children,
  ...source
}: StatusSource<Polled> & { children: (status: StatusBundle<Polled>) => ReactNode }) {
  const { bundle, readAt, unreadUnits, ...poll } = useDeviceStatus(source)
  const lastFetched = useLastFetched(readAt)
  const isReading = bundle.isLoading || bundle.isAwaited || poll.isRefreshing
  // Every answer brings a new time and so a render, which an equal answer must end here.
  const content = useMemo(() => children(bundle), [children, bundle])

  return (
    <Frame testId="device-status" aria-busy={isReading}>
      <EquipmentItemHeader
        device={{ ...source.initialData, online: bundle.polled.online }}
        lastFetched={lastFetched}
      />
      <Body>
        <PolledDevice value={bundle.polled}>
          <PollDisplay poll={{ ...poll, data: bundle }} unreadUnits={unreadUnits}>
            {() => <Scroller>{content}</Scroller>}
          </PollDisplay>
        </PolledDevice>
      </Body>
    </Frame>
  )
}

const Frame = styled('div')`
  display: flex;
  flex-direction: column;
  height: 100%;
`

const Body = styled('div')`
  flex: 1;
  min-height: 0;
`

const Scroller = styled('div')`
  height: 100%;
  overflow: hidden auto;
`
