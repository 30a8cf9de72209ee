import type { Translate } from '@/lib/text'
import type { AlarmRecord } from '../../alarms/alarms'
import { parseDataPointId } from '../../devices/dataPointIds'
import type { DeviceRecord } from '../../devices/deviceRecord'
import { NodeType } from '../../devices/enumerations'
import { type GraphNodeData, NOT_AVAILABLE_TEXT, type PointMetadata } from '../model/graphNode'
import type { Rule } from '../model/Rules'
import type { LivePointState } from '../values/pointStates'
import { getLabelStyles } from './buildNodes'
import { buildNodeLabel } from './labels'

/** Where a point is: an I/O point is its own device, a parameter has one. */
export interface PointPlace extends Pick<DeviceRecord, 'addr' | 'node' | 'name'> {
  id?: string
  device?: DeviceRecord | null
}

export interface PointNews {
  rule?: Rule
  state?: LivePointState
  alarm?: AlarmRecord
  place?: PointPlace
  /** No read has asked for the point yet. Otherwise, without a state, it is offline. */
  isAwaited: boolean
}

const NO_READING = { value: '', valueWithUnits: '', alarm: null, defrost: 0 }

/** What a label shows now. Of what it showed before it keeps names and address, never a reading. */
export function toLiveNodeData(
  former: GraphNodeData,
  news: PointNews,
  t: Translate,
): GraphNodeData {
  const { rule, state, isAwaited } = news
  if (!rule?.dataSource.sourceId) {
    return { ...former, ...NO_READING, label: NOT_AVAILABLE_TEXT, isNewlyAdded: false }
  }
  const facts = getPointMetadata(rule.dataSource.sourceId, news, former)
  const isNewlyAdded = !state && isAwaited
  // A line without a text would read as offline, which only the value can be.
  const display = {
    assetName: rule.display.assetName && Boolean(facts.assetName),
    parameterName: rule.display.parameterName && Boolean(facts.name),
    address: rule.display.address && Boolean(facts.address),
    unit: rule.display.unit,
  }
  const waitingLabel = former.isNewlyAdded ? former.label : ''
  const label = isNewlyAdded ? waitingLabel : buildNodeLabel({ display }, facts, t)
  return { ...former, ...facts, ...getLabelStyles(rule), label, isNewlyAdded }
}

function getPointMetadata(
  id: string,
  { state, alarm, place }: PointNews,
  former: Partial<PointMetadata>,
): PointMetadata {
  const { host = '', nodetype = '', node } = parseDataPointId(id) ?? {}
  const device = place?.device ?? place
  // A controller's device has a longer one, for which the editor has left no room on the label.
  const ownAddress = nodetype === NodeType.NODETYPE_GN ? node : device?.addr || place?.node
  return {
    address: ownAddress || former.address || '',
    assetName: state?.deviceName || device?.name || former.assetName || '',
    name: state?.name || place?.name || former.name || '',
    host,
    nodetype: state?.nodetype ?? nodetype,
    value: state?.value ?? '',
    valueWithUnits: state?._ ?? '',
    alarm: alarm ?? null,
    defrost: state?.defrost ?? 0,
  }
}
