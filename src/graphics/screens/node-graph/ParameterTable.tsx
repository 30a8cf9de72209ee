/*
 * Lists the points of a view with their address, name, type, alarm and value. Each row is put
 * together from several sources: the id itself, the live state, the unit's points and the place
 * stored in the drawing, which steps in when the unit does not know the point. Rows appear as
 * their points are answered, so the list fills up gradually, and a spinner shows only while there
 * are none at all. Stale points keep their row but look different.
 */
import type { TFunction } from 'i18next'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { SimpleVirtualTable } from '@/design/components/virtual-table/SimpleVirtualTable'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { Div, Span } from '@/design/foundation/styling/primitives'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useSteady } from '@/runtime/hooks/useSteady'
import { findDeviceByPointId, parseDataPointId } from '@/unit/devices/dataPointIds'
import { NodeType } from '@/unit/devices/enumerations'
import type { PointPlace } from '@/unit/graphics/nodes/liveNodes'
import type { GraphicValues } from '../../core/useGraphicValues'
import { getNodeTypeLabelKey } from '../../core/viewer/nodeTypeLabels'
import { useIoPoints } from './useIoPoints'

interface ParameterTableProps {
  ids: readonly string[]
  values: GraphicValues
  /** Gives a point that is offline its name and address. */
  places?: readonly PointPlace[]
  /** Beside the diagram canvas, the type of a controller's point is its parameter's name. */
  isDiagram?: boolean
}

/**
 * All cells are plain text, so missing parts have to be replaced before a row is built.
 */
type PointRow = Record<'id' | 'unit' | 'address' | 'name' | 'type' | 'alarm' | 'value', string>

/**
 * Serves both as the text of an empty cell and as the mark by which AlarmStatus knows that there
 * is no alarm.
 */
const NOTHING = '-'

/** A view's points as a list. One that is offline keeps its row. It fills its parent. */
export function ParameterTable({ ids, values, places, isDiagram }: ParameterTableProps) {
  const { t } = useTranslation()
  const ioPoints = useIoPoints(ids)
  const isPhone = useIsExtraSmall()
  const { palette } = useTheme()
  const columns = useMemo(() => buildColumns(t, isPhone), [t, isPhone])
  const { parametersData, alarms, answeredIds, staleIds } = values

  function toRow(id: string): PointRow {
    // An id that cannot be parsed still yields a row, with an empty unit and the fallbacks below.
    const { host = '', nodetype, node } = parseDataPointId(id) ?? {}
    const state = parametersData.find((entry) => entry.id === id)
    const place = places?.find((entry) => entry.id === id)
    const isGeneric = nodetype === NodeType.NODETYPE_GN
    // Generic points are not looked up among the devices; their address and name come from the
    // node.
    const listed = isGeneric ? undefined : findDeviceByPointId(id, ioPoints)
    // The unit's own entry comes first, then the device stored with the place, then the place
    // itself, so an offline point still finds a name and address.
    const device = listed ?? place?.device ?? place
    // Such a point is addressed by its node, and its name is the state's deviceName. Beside a
    // diagram this holds for generic points only.
    const isAtNode = isGeneric || (!isDiagram && nodetype === NodeType.NODETYPE_EM)
    // False or empty in the other cases, and the node type's label is then used.
    const type = isDiagram && isGeneric && state?.name
    // The fallbacks use || rather than ??, so an empty text is replaced as well as a missing one.
    return {
      id,
      unit: host,
      address: (isAtNode ? node : device?.addr) || NOTHING,
      name: (isAtNode ? state?.deviceName : state?.name) || device?.name || NOTHING,
      type: type || t(getNodeTypeLabelKey(nodetype)),
      alarm: alarms.get(id)?.status || NOTHING,
      value: state?._ || state?.value || t('t128'),
    }
  }
  const staleLook = { fontStyle: 'italic', color: palette.text.secondary, title: t('t4100') }
  // Several rules may read the same point; the Set leaves one row for it, as the id is the row's
  // key. Points without an answer are held back until they have one.
  const known = [...new Set(ids)].filter((id) => answeredIds.has(id))
  const rows = useSteady(known.map(toRow))

  return (
    <Div position="relative" height="100%" overflow="hidden">
      {ids.length === 0 && <ContentEmpty title={t('t4918')} />}
      {ids.length > 0 && rows.length === 0 && <SpinnerOverlay />}
      {rows.length > 0 && (
        <SimpleVirtualTable
          testId="graphic-parameter-table"
          rowKey="id"
          columns={columns}
          dataSource={rows}
          rowPropsGetter={({ id }) => (staleIds.has(id) ? staleLook : {})}
        />
      )}
    </Div>
  )
}

/** A phone has no room for address and type. */
function buildColumns(t: TFunction, isPhone: boolean): TableColumnConfig<PointRow>[] {
  // Widths are percentages, and a narrow width of 0 marks a column that a phone leaves out.
  const column = (dataIndex: keyof PointRow, titleKey: string, wide: number, narrow: number) => ({
    dataIndex,
    title: t(titleKey),
    width: `${isPhone ? narrow : wide}%`,
    ellipsis: true,
  })
  const render = (status: string) => <AlarmStatus status={status} />
  // Both sets of widths add up to 100: 9 + 13 + 27 + 19 + 16 + 16 on a wide screen, and 12 + 38 +
  // 28 + 22 on a phone. Whoever changes one column has to balance the others in the same set.
  return [
    column('unit', 't136', 9, 12),
    column('address', 't57', 13, 0),
    column('name', 't76', 27, 38),
    column('type', 't34', 19, 0),
    { ...column('alarm', 't211', 16, 28), render },
    column('value', 't77', 16, 22),
  ].filter(({ width }) => width !== '0%')
}

function AlarmStatus({ status }: { status: string }) {
  const { palette, typography } = useTheme()
  // The dash stays plain, so that only real alarms stand out.
  if (status === NOTHING) return status
  return (
    <Span color={palette.error.main} fontWeight={typography.fontWeightBold}>
      {status}
    </Span>
  )
}
