/*
 * Lists devices with their values in a virtual table whose rows are router links. The kind of
 * device, the screen size and adjustWidth select a layout, and a layout's widths also decide which
 * columns exist. The current path has a say as well: the setpoint appears only on the list page.
 * Other views can reuse the table with their own height, row height and link target.
 */
import type { TFunction } from 'i18next'
import { memo, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useLocation } from 'react-router'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { SimpleVirtualTable } from '@/design/components/virtual-table/SimpleVirtualTable'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { DeviceInfoColumn } from '@/runtime/devices/DeviceInfoColumn'
import { EquipmentValueCell } from '@/runtime/devices/EquipmentValueCell'
import { dropSecondClick } from '@/runtime/routing/dropSecondClick'
import { routes } from '@/runtime/routing/routes'
import { buildEquipmentId } from '@/unit/devices/deviceIds'
import type { DeviceNode } from '@/unit/devices/deviceRecord'
import { type DeviceTypeName, getDeviceTypeLabelKey } from '@/unit/devices/deviceTypes'

interface EquipmentTableProps {
  deviceType: DeviceTypeName
  devices: readonly DeviceNode[]
  /** Of the table with its header. By default it fills its parent. */
  height?: number
  rowHeight?: number
  /** By default the device's status view. */
  getDeviceRoute?: (device: DeviceNode) => string
  /** Narrows the refrigeration columns, to leave room for the setpoint. */
  adjustWidth?: boolean
}

/** Devices with their values, each row a link. The empty state fills a positioned parent. */
export const EquipmentTable = memo(function EquipmentTable(props: EquipmentTableProps) {
  const { deviceType, devices, height, rowHeight = 42, adjustWidth = true } = props
  const { getDeviceRoute = getStatusPath } = props
  const { t } = useTranslation()
  // Compares the whole path, so the table drops the setpoint column wherever else it is used.
  const isOnList = useLocation().pathname === routes.pages.equipment.listPath
  const refrigLayout = adjustWidth ? 'refrig' : 'wideRefrig'
  const otherLayout = adjustWidth ? 'other' : 'wideOther'
  const kindLayout = deviceType === 'refrig' ? refrigLayout : otherLayout
  // The phone layout wins over both the kind and adjustWidth.
  const layout = useIsExtraSmall() ? 'phone' : kindLayout
  // Kept between renders, so that new values alone do not hand the table a new set of columns.
  const columns = useMemo(() => describeColumns(t, layout, isOnList), [t, layout, isOnList])

  if (devices.length === 0) {
    const type = t(getDeviceTypeLabelKey(deviceType))
    return <ContentEmpty title={t('t960')} message={t('t961', { type })} />
  }
  // The key makes React build a new table when the kind changes, so no state inside it, such as a
  // scroll position, carries over to another kind. Without a height no scroll setting is passed.
  return (
    <SimpleVirtualTable
      key={deviceType}
      testId="equipment-table"
      {...{ columns, rowKey, rowHeight }}
      dataSource={devices}
      scroll={height === undefined ? undefined : { y: height }}
      rowAs={Link}
      rowPropsGetter={(device) => ({ to: getDeviceRoute(device), onClickCapture: dropSecondClick })}
    />
  )
})

/**
 * Shared with the device tree, so a device's row there and its row here open the same view.
 */
export function getStatusPath({ id, deviceType }: Pick<DeviceNode, 'id' | 'deviceType'>) {
  return routes.pages.equipment.showStatus(buildEquipmentId(id, deviceType))
}

/**
 * Names may repeat, and the index keeps the keys apart: two devices named Fan in rows 2 and 5
 * become Fan-2 and Fan-5.
 */
function rowKey({ name }: DeviceNode, index: number) {
  return `${name}-${index}`
}

/** The width of each column that a layout has. */
const LAYOUTS = {
  refrig: { name: '26%', value: '24%', status: '24%', ctrl_val: '25%' },
  wideRefrig: { name: '30%', value: '25%', status: '25%', ctrl_val: '25%' },
  other: { name: '45%', value: '27%', status: '27%' },
  wideOther: { name: '45%', value: '28%', status: '28%' },
  phone: { name: '60%', value: '39%' },
}

function describeColumns(t: TFunction, layout: keyof typeof LAYOUTS, hasSetpoint: boolean) {
  // The loose type lets a column be looked up in a layout that lacks it, which gives undefined.
  const widths: Partial<Record<string, string>> = LAYOUTS[layout]
  const columns: TableColumnConfig<DeviceNode>[] = [
    {
      title: t('t76'),
      dataIndex: 'name',
      render: (name, { host, addr, indent }) => (
        <DeviceInfoColumn {...{ name, host, addr, indent }} />
      ),
    },
    {
      title: t('t77'),
      dataIndex: 'value',
      render: (value) => <EquipmentValueCell value={value} width="auto" />,
    },
    {
      title: t('t42'),
      dataIndex: 'status',
      // The flags are strings: only '1' sets them, so '0' and a missing field both count as off.
      render: (status, { defrost, alarm }) => (
        <EquipmentValueCell
          value={status}
          isDefrosting={defrost === '1'}
          hasAlarm={alarm === '1'}
        />
      ),
    },
    {
      title: t('t161'),
      dataIndex: 'ctrl_val',
      render: (setpoint) => <EquipmentValueCell value={setpoint} />,
    },
  ]
  // A column without a width in the layout is dropped. On a phone only name and value remain, at
  // 60% and 39%. The setpoint needs both a refrigeration layout and the list page: refrig then
  // shows four columns of 26, 24, 24 and 25%, and three elsewhere.
  return columns
    .map((column) => ({ ...column, width: widths[column.dataIndex ?? ''] }))
    .filter(({ width, dataIndex }) => width && (hasSetpoint || dataIndex !== 'ctrl_val'))
}
