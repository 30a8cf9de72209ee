import { toArray } from '@/lib/lists'
import {
  type DataPointId,
  type ParsedDataPointId,
  parseDataPointId,
} from '../../devices/dataPointIds'
import type { DeviceRecord } from '../../devices/deviceRecord'
import { NodeType } from '../../devices/enumerations'
import { fetchGenericDevices } from '../../devices/genericDevices'
import { credentialsOf, type LoginUser } from '../../session/user'
import { endsIdleLogin } from '../../site/storedUnits'
import { isSameAddress, type UnitRecord } from '../../site/unitRecord'
import type { XmlAttributes } from '../../wire/buildXml'
import { sendXmlCommand } from '../../wire/command'
import { perLogin } from '../../wire/loginNumber'
import { hasFields, type TextRecord, toRecord } from '../../wire/reply'
import { CLIENT_MARKS, pollMark, XmlAction, XmlTag } from '../../wire/vocabulary'
import type { UrlOf } from './pointLists'

/** It also has every other field that the unit answered with. */
export interface LivePointValue {
  /** Absent when the unit answered a point that was not asked for. */
  id?: DataPointId
  deviceName?: string
  name?: string
  /** The bare number. */
  value: string
  /** The value as it is shown, such as "4.5 °C". */
  _?: string
  nodetype?: string
  node?: string
  mod?: string
  point?: string
}

interface AskedPoint extends ParsedDataPointId {
  id: DataPointId
}

interface UnitRead {
  url: string
  user: LoginUser | null
  isPoll: boolean
}

const PART_COUNTS = { io: 7, meter: 8, parameter: 12 }
const PARAMETER_PARTS = ['vid', 'node', 'cid', 'nodetype'] as const
const NO_VALUE = '-'

// biome-ignore format: a table reads best with one row to a line
const IO_KINDS = {
  input: { nodetype: NodeType.NODETYPE_OI, action: XmlAction.READ_INPUT, tag: XmlTag.INPUT },
  sensor: { nodetype: NodeType.NODETYPE_SI, action: XmlAction.READ_SENSOR, tag: XmlTag.SENSOR },
  output: { nodetype: NodeType.NODETYPE_VO, action: XmlAction.READ_VAR_OUT, tag: XmlTag.VAR_OUTPUT },
  relay: { nodetype: NodeType.NODETYPE_RO, action: XmlAction.READ_RELAY, tag: XmlTag.RELAY },
}

/**
 * One command for each unit and kind of point. A point that is offline or unknown gives no entry;
 * one failed unit fails the read.
 */
export async function readDataPointValues(
  units: readonly UnitRecord[],
  urlOf: UrlOf,
  user: LoginUser | null,
  ids: readonly DataPointId[],
  background = false,
): Promise<LivePointValue[]> {
  const points = [...new Set(ids)].map((id) => ({ id, ...parseDataPointId(id) }))
  const lists = units.map(async (unit) => {
    const own = points.filter(({ host }) => isSameAddress(host, unit.unit_addr))
    if (own.length === 0) return []
    const url = urlOf(unit)
    if (!url) throw new Error(`No network reaches unit ${unit.unit_addr}`)
    return readUnitValues({ url, user, isPoll: background && endsIdleLogin(unit) }, own)
  })
  return (await Promise.all(lists)).flat()
}

/** One kind after the other, to go easy on the unit. */
async function readUnitValues(read: UnitRead, points: AskedPoint[]) {
  const withParts = (count: number) => points.filter(({ id }) => id.split('-').length === count)
  const ioPoints = withParts(PART_COUNTS.io)
  const inputs = await readIoValues(read, ioPoints, IO_KINDS.input)
  const sensors = await readIoValues(read, ioPoints, IO_KINDS.sensor)
  const outputs = await readIoValues(read, ioPoints, IO_KINDS.output)
  const meters = await readMeterValues(read, withParts(PART_COUNTS.meter))
  const relays = await readIoValues(read, ioPoints, IO_KINDS.relay)
  const parameters = await readParameterValues(read, withParts(PART_COUNTS.parameter))
  return [inputs, sensors, outputs, relays, meters, parameters].flat()
}

async function readIoValues(
  read: UnitRead,
  points: AskedPoint[],
  { nodetype, action, tag }: (typeof IO_KINDS)['input'],
): Promise<LivePointValue[]> {
  const asked = points.filter((point) => point.nodetype === nodetype)
  const addresses = asked.map(({ node, mod, point }) => ({ node, mod, point }))
  return (await ask(read, { action }, tag, addresses)).map((answer) => ({
    deviceName: answer.name,
    value: answer.parval || NO_VALUE,
    nodetype,
    ...answer,
    id: asked.find((point) => isAtAddress(point, answer))?.id,
  }))
}

async function readMeterValues(read: UnitRead, points: AskedPoint[]): Promise<LivePointValue[]> {
  const asked = points.filter(({ nodetype }) => nodetype === NodeType.NODETYPE_EM)
  const numbers = asked.map(({ paramId }) => ({ id: paramId }))
  const answers = await ask(read, { action: XmlAction.READ_METER }, XmlTag.METER, numbers)
  return answers.map((answer) => {
    // One address can hold several meters.
    const there = asked.filter((point) => isAtAddress(point, answer))
    return {
      deviceName: answer.name,
      value: answer.kw || NO_VALUE,
      nodetype: NodeType.NODETYPE_EM,
      ...answer,
      _: answer._ || (answer.kw && `${answer.kw} kw`),
      id: (there.find(({ paramId }) => paramId === answer.id) ?? there[0])?.id,
    }
  })
}

async function readParameterValues(read: UnitRead, asked: AskedPoint[]): Promise<LivePointValue[]> {
  if (asked.length === 0) return []
  const addresses = asked.map(({ nodetype, node, cid, vid }) => ({ nodetype, node, cid, vid }))
  const command = { action: XmlAction.READ_VAL, ...CLIENT_MARKS }
  // At once: a view that opens waits for both.
  const [devices, answers] = await Promise.all([
    readDevicesOnce(read),
    ask(read, command, XmlTag.VAL, addresses),
  ])
  const names = new Map(devices.toReversed().map(({ node, name }) => [node, name]))

  // Ids that differ in module or point alone ask for the same value, and each is answered.
  const unanswered = new Set(asked)
  function takeId(answer: TextRecord) {
    const same = asked.filter((point) =>
      PARAMETER_PARTS.every((part) => point[part] === answer[part]),
    )
    return (same.find((point) => unanswered.delete(point)) ?? same[0])?.id
  }
  return answers
    .filter(({ error }) => !error || error === '0')
    .map((answer) => ({
      deviceName: names.get(answer.node) ?? '',
      value: answer.parval || NO_VALUE,
      ...answer,
      id: takeId(answer),
    }))
}

async function ask(
  { url, user, isPoll }: UnitRead,
  command: XmlAttributes,
  tag: XmlTag,
  children: XmlAttributes[],
) {
  if (children.length === 0) return []
  const reply = await sendXmlCommand({
    url,
    attributes: { ...credentialsOf(user), ...command, ...pollMark(isPoll) },
    items: children.map((attributes) => ({ tag, attributes })),
  })
  return toArray(reply[tag])
    .map((answer) => toRecord<TextRecord>(answer, {}))
    .filter(hasFields)
}

function isAtAddress({ node, mod, point }: AskedPoint, answer: TextRecord) {
  return node === answer.node && mod === (answer.mod || '0') && point === (answer.point || '0')
}

// For one login only: the next may be to another store whose unit has the same private address.
const deviceLists = perLogin(() => new Map<string, Promise<DeviceRecord[]>>())

function readDevicesOnce({ url, user, isPoll }: UnitRead) {
  const known = deviceLists()
  const list = known.get(url)
  if (list) return list

  const devices = fetchGenericDevices(url, user, isPoll)
  known.set(url, devices)
  devices.catch(() => known.delete(url))
  return devices
}
