import type { TFunction } from 'i18next'
import { type ReactNode, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { SkeletonBar } from '@/design/components/page-state/Skeleton'
import { VirtualTable } from '@/design/components/virtual-table/VirtualTable'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { toLanguageTag } from '@/lib/languageCodes'
import { getLanguageCode } from '@/lib/languages'
import { compareLocaleInsensitive, compareValues } from '@/lib/text'
import { DeviceInfoColumn } from '@/runtime/devices/DeviceInfoColumn'
import { EquipmentValueCell } from '@/runtime/devices/EquipmentValueCell'
import { useAuth } from '@/runtime/session/AuthProvider'
import { toSortableMoment } from '@/unit/alarms/alarmOrder'
import { type AlarmRecord, AlarmState } from '@/unit/alarms/alarms'
import { toSiteRef } from '@/unit/alarms/siteRefs'
import { getUnitPreferences } from '@/unit/site/preferences'
import type { UnitRecord } from '@/unit/site/unitRecord'

export const ROW_HEIGHT = 50

interface AlarmsTableProps {
  alarmType: AlarmState
  /** The loaded rows, which are the first of `total`. */
  alarms: readonly AlarmRecord[]
  /** Each writes its dates in its own way. */
  units: readonly UnitRecord[]
  total: number
  isLoading: boolean
  minimumBatchSize: number
  scrollTo?: { x: number; y: number }
  emptyPlaceholder: ReactNode
  onLoadNextPage: (firstIndex: number, lastIndex: number) => void
  onAlarmClick: (alarm: AlarmRecord) => void
  onSortingChange: (isSorted: boolean) => void
}

export function AlarmsTable(props: AlarmsTableProps) {
  const { alarmType, alarms, units, total, isLoading } = props
  const { minimumBatchSize, scrollTo, emptyPlaceholder, onLoadNextPage } = props
  const { t } = useTranslation()
  const language = toLanguageTag(getLanguageCode(useAuth().user?.fullLanguage))
  const isExtraSmall = useIsExtraSmall()
  const columns = useMemo(
    () => describeColumns(alarmType, units, isExtraSmall, language, t),
    [alarmType, units, isExtraSmall, language, t],
  )

  return (
    <VirtualTable
      {...{ columns, rowKey, getRowHeight }}
      {...{ minimumBatchSize, scrollTo, emptyPlaceholder, onLoadNextPage }}
      testId="alarms-table"
      dataSource={alarms}
      totalCount={total}
      hasNextPage={alarms.length < total}
      isNextPageLoading={isLoading}
      rowPropsGetter={(alarm) => ({ onClick: () => props.onAlarmClick(alarm) })}
      onChange={(_paging, _filters, { order }) => props.onSortingChange(Boolean(order))}
    />
  )
}

function getRowHeight() {
  return ROW_HEIGHT
}

function rowKey({ unitNumber = '', ref }: AlarmRecord) {
  return toSiteRef(unitNumber, ref)
}

type Column = TableColumnConfig<AlarmRecord, undefined>
type TextField = Exclude<keyof AlarmRecord, 'routing' | 'pageIndex'>

function describeColumns(
  state: AlarmState,
  units: readonly UnitRecord[],
  isExtraSmall: boolean,
  language: string,
  t: TFunction,
): Column[] {
  const text = (title: string, field: TextField, compare = compareLocaleInsensitive): Column => ({
    key: field,
    title: t(title),
    ...drawing((alarm) => <EquipmentValueCell value={alarm[field]} />),
    sorter: (a, b) => compare(a[field] ?? '', b[field] ?? '', language),
  })
  const formats = new Map(
    units.map((unit) => [unit.unit_addr, getUnitPreferences(unit).dateFormat]),
  )
  const timeOf = (alarm: AlarmRecord, date: TextField, time: TextField) =>
    toSortableMoment(alarm[date], alarm[time], formats.get(alarm.unitNumber ?? ''))
  // The first click on a time brings the newest to the top.
  const moment = (title: string, date: TextField, time: TextField): Column => ({
    key: date,
    title: t(title),
    ...drawing((alarm) => <EquipmentValueCell value={[alarm[date], alarm[time]].join(' ')} />),
    sorter: (a, b) => timeOf(b, date, time) - timeOf(a, date, time),
  })

  const device = { ...text('t4', 'deviceName'), ...drawing(drawDevice) }
  const name = text('t7', 'name')
  const occurred = moment('t8', 'occurDate', 'occurTime')
  if (isExtraSmall) return [device, name, occurred].map((column) => ({ ...column, width: '33%' }))

  const endings = {
    [AlarmState.ACTIVE]: [],
    [AlarmState.ACKED]: [
      {
        ...text('t9', 'acknowledgement'),
        sorter: moment('t9', 'ackDate', 'ackTime').sorter,
        // It names the user before the time.
        width: '18%',
      },
    ],
    [AlarmState.CLEARED]: [{ ...moment('t11', 'clearDate', 'clearTime'), width: '15%' }],
  }
  // Without an ending the columns before it share its room.
  const isActive = state === AlarmState.ACTIVE
  return [
    { ...device, width: '20%' },
    { ...name, width: isActive ? '20%' : '15%' },
    { ...text('t205', 'setting', compareValues), width: isActive ? '20%' : '15%' },
    { ...text('t133', 'current_value', compareValues), width: isActive ? '15%' : '10%' },
    { ...occurred, width: '15%' },
    ...endings[state],
    // It has what the others leave.
    { key: 'open', title: ' ', render: (_: unknown, alarm?: AlarmRecord) => alarm && CHEVRON },
  ]
}

function drawing(draw: (alarm: AlarmRecord) => ReactNode) {
  return { render: (_: unknown, alarm?: AlarmRecord) => (alarm ? draw(alarm) : SKELETON) }
}

function drawDevice({ deviceName, unitNumber, addr }: AlarmRecord) {
  return <DeviceInfoColumn name={deviceName} host={unitNumber} addr={addr} />
}

// A table full of shimmering bars would take more time from the page than the reading does.
const SKELETON = (
  <SkeletonBar testId="alarm-skeleton" width="100%" height={16} style={{ animation: 'none' }} />
)
const CHEVRON = (
  <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={-90} styles={{ root: { ml: 'auto' } }} />
)
