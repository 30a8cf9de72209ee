/*
 * Shows what is known of the cell clicked on the live drawing. The cell leads through the view to
 * a point id, and the id to a polled point in the live labels. With a point its details are shown,
 * before the first answer a spinner, and after an answer without the point a notice that offers to
 * remove the cell from the canvas.
 */
import { useTranslation } from 'react-i18next'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { Button } from '@/design/foundation/buttons/Button'
import { Div, P } from '@/design/foundation/styling/primitives'
import { parseDataPointId } from '@/unit/devices/dataPointIds'
import { NodeType } from '@/unit/devices/enumerations'
import { NOT_AVAILABLE_TEXT } from '@/unit/graphics/model/graphNode'
import type { View } from '@/unit/graphics/model/View'
import type { LivePointState } from '@/unit/graphics/values/pointStates'
import type { CanvasCell, GraphCanvas } from '../../core/canvas/GraphCanvas'
import { DetailRow } from '../../core/viewer/DetailRow'
import { useGraphicViewer } from '../../core/viewer/GraphicViewerProvider'
import { ParameterDetails } from '../../core/viewer/PointDetails'
import { DetailsPanel, DetailsSection } from '../viewer/DetailsPanel'
import { useDataPointDevice } from '../viewer/usePointDevices'
import type { LiveLabels } from './useLiveLabels'

interface CanvasDetailsPanelProps {
  graph: GraphCanvas
  view: View
  live: LiveLabels
}

export function CanvasDetailsPanel({ graph, view, live }: CanvasDetailsPanelProps) {
  const { clickedCell: cell, points, values } = live
  // A shape may stand for several parameters; the panel follows the first one only.
  const [pointId] = view.getParameterIdsByShapeId(cell?.id ?? '')
  const point = pointId ? points.get(pointId) : undefined

  function content() {
    if (pointId && point)
      return (
        <ParameterDetailsItem key={pointId} param={point} isStale={values.staleIds.has(pointId)} />
      )
    // A point may be absent merely because its first poll is under way, so it counts as missing
    // only once its id is among the answered ones.
    if (pointId && !values.answeredIds.has(pointId))
      return <SpinnerOverlay top="50px" height="50%" />
    // A cell with neither a point id nor a value, such as a bare shape, leaves the panel empty.
    return cell && (pointId || cell.value) ? <MissingPoint {...{ graph, cell, pointId }} /> : null
  }
  return <DetailsPanel>{content()}</DetailsPanel>
}

function ParameterDetailsItem({ param, isStale }: { param: LivePointState; isStale: boolean }) {
  const { data: device, error } = useDataPointDevice(param.id)
  // A point of type NODETYPE_GN goes by its device's name, any other by its own. An empty name
  // gives way to NOT_AVAILABLE_TEXT.
  const title = param.nodetype === NodeType.NODETYPE_GN ? param.deviceName : param.name
  return (
    <DetailsSection id={param.id ?? ''} title={title || NOT_AVAILABLE_TEXT}>
      <ParameterDetails {...{ device, param }} isDeviceUnread={isStale || Boolean(error)} />
    </DetailsSection>
  )
}

/** The removal lasts until the view is opened again. */
function MissingPoint({
  graph,
  cell,
  pointId,
}: {
  graph: GraphCanvas
  cell: CanvasCell
  pointId?: string
}) {
  const { t } = useTranslation()
  const { setPanelOpen } = useGraphicViewer()
  // Without an id that can be parsed, the address is read from the attributes of the cell itself.
  const { host, node, mod, point } = parseDataPointId(pointId) ?? graph.getCellAttributes(cell)

  function remove() {
    graph.removeCell(cell)
    setPanelOpen(false)
  }

  return (
    <Div px="12px">
      <DetailRow label={t('t136')} value={host ?? t('t520')} />
      <DetailRow label={t('t131')} value={node ? `${node}-${mod}.${point}` : t('t520')} />
      <P>{t('t3313')}</P>
      <Button block textCenter variant="primary" onClick={remove}>
        {t('t3314')}
      </Button>
    </Div>
  )
}
