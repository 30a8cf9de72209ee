/*
 * Shows one kind of device as a live table, or an error with a retry when nothing could be listed
 * and some units went unread. The poll and its unread units come in from the parent; PollDisplay
 * hands the polled nodes to FillingTable, which drops pure groups and passes the rest to
 * EquipmentTable.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { EquipmentItemHeader } from '@/runtime/devices/EquipmentItemHeader'
import type { useDevicesByType } from '@/runtime/devices/useDevicesByType'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import type { DeviceNode } from '@/unit/devices/deviceRecord'
import type { DeviceTypeName } from '@/unit/devices/deviceTypes'
import { DeviceGroupType } from '@/unit/devices/enumerations'
import { useLastFetched } from '../panels/useLastFetched'
import { EquipmentTable } from './EquipmentTable'

interface DeviceListPaneProps {
  kind: DeviceTypeName
  /**
   * The whole result of the hook, not a read of its own: the page polls once and feeds both this
   * table and the tree.
   */
  devices: ReturnType<typeof useDevicesByType>
}

/** The live table, under the time of its oldest value. */
export function DeviceListPane({ kind, devices }: DeviceListPaneProps) {
  const { poll, unreadUnits, readAt } = devices
  const { t } = useTranslation()
  const { palette } = useTheme()
  const lastFetched = useLastFetched(readAt)

  // An empty list proves nothing while units are unread, so it must not pass for "no devices".
  // Data that is still undefined goes on to PollDisplay, and so do rows from the units that did
  // answer.
  if (unreadUnits.length > 0 && poll.data?.length === 0) {
    const message = `${t('t914')} ${t('t4110', { units: unreadUnits.join(', ') })}`
    return <ContentError title={t('t951')} message={message} onRetryClick={poll.refresh} />
  }
  return (
    <Div display="flex" flexDirection="column" height="100%" bg={palette.common.white}>
      <EquipmentItemHeader lastFetched={lastFetched} />
      <Div flex="1 1 0" minHeight={0}>
        <PollDisplay poll={poll} unreadUnits={unreadUnits}>
          {(nodes) => <FillingTable kind={kind} nodes={nodes} />}
        </PollDisplay>
      </Div>
    </Div>
  )
}

function FillingTable({ kind, nodes }: { kind: DeviceTypeName; nodes: DeviceNode[] }) {
  // The memo also keeps the array the same between renders with the same nodes, which lets the
  // memoized EquipmentTable skip them.
  const devices = useMemo(
    () => nodes.filter(({ groupType }) => groupType !== DeviceGroupType.GROUP_ONLY),
    [nodes],
  )
  return (
    <div style={{ position: 'absolute', inset: 0 }}>
      <EquipmentTable deviceType={kind} devices={devices} rowHeight={50} />
    </div>
  )
}
