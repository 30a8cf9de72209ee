import type { TFunction } from 'i18next'
import { memo, useCallback, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import useSWR from 'swr'
import { ICON } from '@/design/foundation/icons/glyphs'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { pollActiveAlarms, useActiveAlarmsKey } from '@/runtime/alarms/activeAlarmsKey'
import { DeviceInfoColumn } from '@/runtime/devices/DeviceInfoColumn'
import { EquipmentValueCell } from '@/runtime/devices/EquipmentValueCell'
import { routes } from '@/runtime/routing/routes'
import type { AlarmRecord } from '@/unit/alarms/alarms'
import { type ActiveAlarmReport, fetchActiveAlarmReport } from '@/unit/alarms/siteAlarms'
import { BaseTile, type TileProps } from './BaseTile'
import { DASHBOARD_POLL } from './polling'

export const ActiveAlarmsTile = memo(function ActiveAlarmsTile({
  onMaximize,
  ...tile
}: TileProps<'alarms'>) {
  const { t } = useTranslation()
  const key = useActiveAlarmsKey()
  const {
    data: report,
    error,
    isValidating,
    mutate,
  } = useSWR(key, pollActiveAlarms, DASHBOARD_POLL)

  const [, url, user, units] = key ?? []
  const refresh = useCallback(async () => {
    if (!url || !user || !units) return
    // The cache learns of a failure only from a read of its own.
    await mutate(fetchActiveAlarmReport([url, user, units, false]), { revalidate: false }).catch(
      () => mutate(),
    )
  }, [url, user, units, mutate])

  return (
    <BaseTile
      {...tile}
      {...{ isValidating, rowKey, rowPropsGetter }}
      title={t('t152')}
      icon={ICON.ALARM_URGENT}
      emptyStateText={t('t33')}
      columns={useMemo(() => describeColumns(t), [t])}
      data={useLastKnownAlarms(report)}
      error={Boolean(error || report?.failedUnits.length)}
      onRefreshClick={refresh}
      onMaximize={useCallback(() => onMaximize('alarms'), [onMaximize])}
    />
  )
})

/** An alarm has not ended because its unit has stopped answering. */
function useLastKnownAlarms(report: ActiveAlarmReport | undefined) {
  const [known, setKnown] = useState({ report, alarms: report?.alarms })
  if (report !== known.report) {
    const kept = known.alarms?.filter(({ unitNumber = '' }) =>
      report?.failedUnits.includes(unitNumber),
    )
    setKnown({ report, alarms: report?.alarms.concat(kept ?? []) })
  }
  return known.alarms
}

function rowKey({ occurDate }: AlarmRecord, index: number) {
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
      render: (date, { occurTime }) => <EquipmentValueCell value={[date, occurTime].join(' ')} />,
    },
  ]
}
