import type { TFunction } from 'i18next'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { Button } from '@/design/foundation/buttons/Button'
import { Alert } from '@/design/foundation/feedback/Alert'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import { EquipmentHistoryPlot } from '@/equipment/history/EquipmentHistoryPlot'
import type { HistoryDevice } from '@/equipment/history/historyRules'
import { PolledDevice } from '@/equipment/history/PolledDevice'
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { routes } from '@/runtime/routing/routes'
import { parseDataPointId } from '@/unit/devices/dataPointIds'
import { buildEquipmentId } from '@/unit/devices/deviceIds'
import { NodeType } from '@/unit/devices/enumerations'
import type { PointMetadata } from '@/unit/graphics/model/graphNode'
import type { LivePointState } from '@/unit/graphics/values/pointStates'
import { DetailRow } from './DetailRow'
import { getNodeTypeLabelKey } from './nodeTypeLabels'

interface DataPointDetailsProps {
  device?: HistoryDevice
  /** The last read of the device has failed. */
  isDeviceUnread?: boolean
  parameter?: LivePointState
  selectedNode?: { data: Partial<PointMetadata> }
}

const DEVICE_LISTS = new Map<string | undefined, string>([
  [NodeType.NODETYPE_RO, 'misc'],
  [NodeType.NODETYPE_SI, 'misc'],
  [NodeType.NODETYPE_EM, 'meter'],
])

/** For a selected node of the node graph. */
export function DataPointDetails(props: DataPointDetailsProps) {
  const { device, isDeviceUnread, parameter, selectedNode } = props
  const { t } = useTranslation()
  const { equipment } = routes.pages
  const list = DEVICE_LISTS.get(device?.nodetype)
  const link = useStatusLink(device) ?? (list ? equipment.showDevice(list) : equipment.listPath)

  const node = selectedNode?.data
  const rows: Row[] = [
    ['t2254', typeOf(parameter, t, '-')],
    ['t3090', node?.assetName],
    ['t136', node?.host || device?.host],
    ['t57', node?.address || device?.addr],
    ['t133', parameter?._ || parameter?.value],
    ['t161', device?.ctrl_val],
    ['t160', t(node?.alarm ? 't64' : 't63')],
    ['t403', t(parameter?.defrost ? 't64' : 't63')],
  ]
  return (
    <DetailsFrame {...{ device, link }} point={parameter}>
      {isDeviceUnread && <Warning message={t('t4914')} />}
      {device || isDeviceUnread ? <Rows rows={rows} missing={t('t520')} /> : <Spinner />}
    </DetailsFrame>
  )
}

/** For a label of the diagram canvas. */
export function ParameterDetails({
  device,
  isDeviceUnread,
  param,
}: Pick<DataPointDetailsProps, 'device' | 'isDeviceUnread'> & { param?: LivePointState }) {
  const { t } = useTranslation()
  const rows: Row[] = [
    ['t34', typeOf(param, t, '')],
    ['t136', parseDataPointId(param?.id)?.host],
    ['t133', param?._ || param?.value],
  ]
  return (
    <DetailsFrame device={device} point={param} link={useStatusLink(device)}>
      {isDeviceUnread && <Warning message={t('t4914')} />}
      <Rows rows={rows} missing={t('t128')} />
    </DetailsFrame>
  )
}

type Row = [labelKey: string, value: string | undefined]

function Rows({ rows, missing }: { rows: Row[]; missing: string }) {
  const { t } = useTranslation()
  return rows.map(([key, value]) => <DetailRow key={key} label={t(key)} value={value || missing} />)
}

function Warning({ message }: { message: string }) {
  return (
    <Alert
      type="warning"
      testId="warning-Alert"
      message={message}
      props={{ icon: { size: 24 } }}
      styles={{ root: { mb: 0 } }}
    />
  )
}

interface DetailsFrameProps {
  device?: HistoryDevice
  point?: LivePointState
  link?: string
  children: ReactNode
}

function DetailsFrame({ device, point, link, children }: DetailsFrameProps) {
  const { t } = useTranslation()
  const { xs, sm } = spacingPx(useTheme())
  const chartDevice = useChartDevice(device)
  // Only what names the parameter: with its value, each poll would start the chart anew.
  const param = point && { vid: parseDataPointId(point.id)?.vid, name: point.name }

  return (
    <Div>
      <Div p={sm}>{point?.value ? children : <Warning message={t('t3026')} />}</Div>
      {device && chartDevice && (
        <PolledDevice value={device}>
          <EquipmentHistoryPlot device={chartDevice} isSmall param={param} />
        </PolledDevice>
      )}
      {link && (
        <Div display="flex" justifyContent="flex-end" p={xs}>
          <Button as={Link} to={link} variant="tertiary">
            {t('t2240')}
            <Icon glyph={ICON.CHEVRON_DOWN} rotate={-90} size={16} styles={{ root: { ml: xs } }} />
          </Button>
        </Div>
      )}
    </Div>
  )
}

/** The device as it first came: its polls bring new readings, which must not redraw the chart. */
function useChartDevice(device: HistoryDevice | undefined) {
  const [kept, keep] = useState(device)
  const isOther =
    device &&
    (!kept || (['addr', 'host', 'nodetype'] as const).some((key) => device[key] !== kept[key]))
  if (isOther) keep(device)
  return isOther ? device : kept
}

function useStatusLink(device: HistoryDevice | undefined) {
  const hasEquipmentPages = useFeatureFlag('Equipment')
  if (!hasEquipmentPages || !device?.id || !device.deviceType) return undefined
  return routes.pages.equipment.showStatus(buildEquipmentId(device.id, device.deviceType))
}

function typeOf(point: LivePointState | undefined, t: TFunction, fallback: string) {
  if (point?.nodetype === NodeType.NODETYPE_GN) return point.name
  return t(getNodeTypeLabelKey(point?.nodetype, fallback))
}
