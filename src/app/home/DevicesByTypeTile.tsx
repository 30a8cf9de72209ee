/*
 * Lists the devices of one type in a dashboard tile, each row linking to the status page of its
 * device. The device hook polls for the type, group-only records are filtered out, and `BaseTile`
 * draws the rest in columns that depend on the type.
 */
import type { TFunction } from 'i18next'
import { memo, useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { DeviceInfoColumn } from '@/runtime/devices/DeviceInfoColumn'
import { DEVICE_TYPE_GLYPHS } from '@/runtime/devices/DeviceKindIcon'
import { EquipmentValueCell } from '@/runtime/devices/EquipmentValueCell'
import { useDevicesByType } from '@/runtime/devices/useDevicesByType'
import { dropSecondClick } from '@/runtime/routing/dropSecondClick'
import { routes } from '@/runtime/routing/routes'
import { buildEquipmentId } from '@/unit/devices/deviceIds'
import type { DeviceNode } from '@/unit/devices/deviceRecord'
import type { DeviceTypeName } from '@/unit/devices/deviceTypes'
import { DeviceGroupType } from '@/unit/devices/enumerations'
import { BaseTile, type TileProps } from './BaseTile'
import { DASHBOARD_POLL } from './polling'

/**
 * Typed as a full record, so a new device type does not compile until it has a title here.
 */
const TITLE_KEYS: Record<DeviceTypeName, string> = {
  refrig: 't150',
  hvac: 't87',
  lights: 't109',
  meter: 't374',
  misc: 't190',
}

export const DevicesByTypeTile = memo(function DevicesByTypeTile({
  type,
  onMaximize,
  ...tile
}: TileProps<DeviceTypeName> & { type: DeviceTypeName }) {
  const { t, i18n } = useTranslation()
  const { pollers, devicesByType, unreadUnits, poll } = useDevicesByType(type, DASHBOARD_POLL)
  // Memoised because `BaseTile` takes a new rows array as a change and moves the header's update
  // time; filtering on each drawing would make that time wrong.
  const rows = useMemo(
    () => devicesByType.filter(({ groupType }) => groupType !== DeviceGroupType.GROUP_ONLY),
    [devicesByType],
  )
  const maximize = useCallback(() => onMaximize(type), [onMaximize, type])
  const title = t(TITLE_KEYS[type])
  // Other languages quote the title: German nouns keep their capital, and a Turkish İ its dot.
  const isEnglish = i18n.resolvedLanguage === 'en'

  // The filtered list exists even before the first reply, so `poll.data` decides whether rows are
  // passed at all; without it the tile would claim to be empty while it is still loading.
  return (
    <>
      {pollers}
      <BaseTile
        {...tile}
        {...{ title, poll, rowKey, rowPropsGetter }}
        icon={DEVICE_TYPE_GLYPHS[type]}
        emptyStateText={t('t892', { type: isEnglish ? title.toLowerCase() : title })}
        columns={useMemo(() => describeColumns(type, t), [type, t])}
        rows={poll.data && rows}
        // The page itself names the units that were away at login.
        unreadUnits={poll.error ? unreadUnits : undefined}
        onMaximize={maximize}
      />
    </>
  )
})

function rowKey({ name }: DeviceNode, index: number) {
  return `${name}-${index}`
}

/**
 * `BaseTile` spreads this onto the row's link. The handler is bound to the capture phase, so it
 * sees a click before the link's own handler does.
 */
function rowPropsGetter({ id, deviceType }: DeviceNode) {
  const to = routes.pages.equipment.showStatus(buildEquipmentId(id, deviceType))
  return { to, onClickCapture: dropSecondClick }
}

function describeColumns(type: DeviceTypeName, t: TFunction): TableColumnConfig<DeviceNode>[] {
  // Only refrigeration has the setpoint column, and the others narrow to make room: 36% + 3 × 20%
  // = 96%, against 45% + 2 × 25% = 95% for the other types.
  const hasSetpoint = type === 'refrig'
  const narrow = { width: hasSetpoint ? '20%' : '25%', ellipsis: true }
  const setpoint: TableColumnConfig<DeviceNode> = {
    ...narrow,
    title: t('t161'),
    dataIndex: 'ctrl_val',
    render: (value) => <EquipmentValueCell value={value} />,
  }
  return [
    {
      title: t('t76'),
      dataIndex: 'name',
      width: hasSetpoint ? '36%' : '45%',
      ellipsis: true,
      render: (name, { host, addr, indent }) => (
        <DeviceInfoColumn {...{ name, host, addr, indent }} />
      ),
    },
    {
      ...narrow,
      title: t('t77'),
      dataIndex: 'value',
      // The offline mark is cut out of the value, so a bare 'OffLn' leaves an empty text; a
      // missing value stays undefined.
      render: (value) => <EquipmentValueCell value={value?.replace('OffLn', '')} />,
    },
    {
      ...narrow,
      title: t('t42'),
      dataIndex: 'status',
      // Either sign is enough for a defrost: the flag '1', or the state code found within the
      // status text.
      render: (status, { defrost, alarm }) => (
        <EquipmentValueCell
          value={status}
          isDefrosting={defrost === '1' || status?.includes(DEFROST_STATE)}
          hasAlarm={alarm === '1'}
        />
      ),
    },
    ...(hasSetpoint ? [setpoint] : []),
  ]
}

/** A case controller's own code for the state that it is in. */
const DEFROST_STATE = 's14'
