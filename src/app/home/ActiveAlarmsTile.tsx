/*
 * Shows the active alarms as a dashboard tile, one row per alarm, each linking to the list of
 * active alarms. The alarm hook supplies the rows, the read time and the units that could not be
 * read, and `BaseTile` draws them.
 */
import type { TFunction } from 'i18next'
import { memo, useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { ICON } from '@/design/foundation/icons/glyphs'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { useActiveAlarms } from '@/runtime/alarms/useActiveAlarms'
import { DeviceInfoColumn } from '@/runtime/devices/DeviceInfoColumn'
import { EquipmentValueCell } from '@/runtime/devices/EquipmentValueCell'
import { routes } from '@/runtime/routing/routes'
import type { AlarmRecord } from '@/unit/alarms/alarms'
import { BaseTile, type TileProps } from './BaseTile'
import { DASHBOARD_POLL } from './polling'

export const ActiveAlarmsTile = memo(function ActiveAlarmsTile({
  onMaximize,
  ...tile
}: TileProps<'alarms'>) {
  const { t } = useTranslation()
  const { pollers, alarms, isWaiting, unreadUnits, readAt, isRefreshing, refresh } =
    useActiveAlarms({
      ...DASHBOARD_POLL,
      tellsReadAt: true,
    })

  // Undefined rows stand for "no reply yet", so an empty list is passed on only once the waiting
  // is over; alarms that are already there show even while others are awaited. The memoised
  // columns and callback keep `BaseTile` from being drawn again without need.
  return (
    <>
      {pollers}
      <BaseTile
        {...tile}
        {...{ unreadUnits, readAt, rowKey, rowPropsGetter }}
        title={t('t152')}
        icon={ICON.ALARM_URGENT}
        emptyStateText={t('t33')}
        columns={useMemo(() => describeColumns(t), [t])}
        rows={isWaiting && alarms.length === 0 ? undefined : alarms}
        poll={{ error: undefined, isRefreshing, refresh }}
        onMaximize={useCallback(() => onMaximize('alarms'), [onMaximize])}
      />
    </>
  )
})

function rowKey({ occurDate }: AlarmRecord, index: number) {
  // Alarms can share a date, so the index keeps their keys apart: two of the same date end in -0
  // and -1.
  return `${occurDate}-${index}`
}

function rowPropsGetter() {
  return { to: routes.pages.alarms.listActivePath }
}

function describeColumns(t: TFunction): TableColumnConfig<AlarmRecord>[] {
  return [
    {
      title: t('t4'),
      dataIndex: 'deviceName',
      width: '36%',
      ellipsis: true,
      render: (name, { unitNumber, addr }) => (
        <DeviceInfoColumn name={name} host={unitNumber} addr={addr} />
      ),
    },
    {
      title: t('t7'),
      dataIndex: 'name',
      width: '30%',
      ellipsis: true,
      render: (name) => <EquipmentValueCell value={name} />,
    },
    {
      title: t('t8'),
      dataIndex: 'occurDate',
      width: '30%',
      ellipsis: true,
      // `join` turns a missing part into an empty text, so the word "undefined" never appears in
      // the cell.
      render: (date, { occurTime }) => <EquipmentValueCell value={[date, occurTime].join(' ')} />,
    },
  ]
}
