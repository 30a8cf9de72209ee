/*
 * Answers the commands that describe the parameters of controllers and read their values. A client
 * can learn which controllers have a description file, fetch the names in that file, list the
 * parameters of one device and then read values by tag or by id. The first two steps hang together
 * through `describedModels`, whose order gives each file its index. A bad request for a
 * description ends in a refusal, whereas a bad value is reported inside an otherwise normal
 * answer.
 */
import { NodeType } from '@/unit/devices/enumerations'
import { XmlErrorCode } from '@/unit/wire/errorCodes'
import { XmlAction, XmlTag } from '@/unit/wire/vocabulary'
import type { Model } from '../plant/models'
import { CID, listedParameters } from '../plant/parameterList'
import { displayNumber } from '../plant/quantities'
import { OFFLINE_TEXT, readingAt, readingText } from '../plant/readings'
import { plantTime } from '../plant/signals'
import type { Unit } from '../state'
import { Refusal, reply, required, requiredNumber, type Topic } from '../wire/command'
import { childrenNamed, element, type Fields, type XmlElement } from '../wire/xml'

/** A description file is asked for as the node of this number plus its index. */
const FIRST_FILE_NODE = 1000

export const parameters: Topic = {
  [XmlAction.READ_GENERIC]: (unit) => {
    const models = describedModels(unit)
    // Only devices of this node type are listed, and just those whose model has a description, so
    // the `indexOf` below always finds a file.
    const controllers = unit.devices.filter(
      ({ model, fields }) => models.includes(model) && fields.nodetype === NodeType.NODETYPE_GN,
    )
    return reply(
      {},
      controllers.map(({ model, record: { name }, fields: { host, nodetype, node, mod, point } }) =>
        element('device', { host, nodetype, node, mod, point, name, filex: models.indexOf(model) }),
      ),
    )
  },

  [XmlAction.READ_DEVICE_PARAMS]: (unit, command) => {
    // Node 1002 asks for index 2. A node below 1000 gives a negative index, which finds nothing
    // and is refused like one past the end.
    const model = describedModels(unit)[requiredNumber(command, 'node') - FIRST_FILE_NODE]
    if (!model) throw new Refusal(XmlErrorCode.ADDRESS_NOT_FOUND, 'Address not found')
    const names = model.parameters.map(({ vid, name }) => element('name', { cid: CID, vid }, name))
    return reply({}, [element('params', {}, names)])
  },

  [XmlAction.READ_PARMETER_INFO]: (unit, command) => {
    const id = required(command, 'device_id', XmlErrorCode.DEVICE_ID)
    const device = unit.devices.find(({ fields }) => fields.device_id === id)
    if (!device) throw new Refusal(XmlErrorCode.DEVICE_ID, 'Unknown device id')
    const entries = listedParameters(device).map(({ cid, vid, tag, name }) =>
      element('parm', { cid, vid, tag, name }),
    )
    return reply({}, [element('parms', {}, entries)])
  },

  [XmlAction.READ_VAL]: (unit, command) =>
    reply(
      {},
      childrenNamed(command, XmlTag.VAL).map((asked) => readValue(unit, asked)),
    ),
}

/** A value that cannot be read carries its own error; the others are still answered. */
function readValue(unit: Unit, { attributes }: XmlElement) {
  // Repeats the attributes as they were asked, so the client can tell which request failed.
  const failed = (error: XmlErrorCode) => element(XmlTag.VAL, { ...attributes, error })
  const device = unit.devices.find(
    ({ fields }) => fields.nodetype === attributes.nodetype && fields.node === attributes.node,
  )
  if (!device) return failed(XmlErrorCode.ADDRESS_NOT_FOUND)
  // A tag decides alone when there is one. Without it, both `cid` and `vid` have to match.
  const parameter = listedParameters(device).find(({ tag, cid, vid }) =>
    attributes.tag ? tag === attributes.tag : attributes.cid === cid && attributes.vid === vid,
  )
  if (!parameter) return failed(XmlErrorCode.TAG_ID_NOT_DEFINED)

  const { cid, vid, name, shows } = parameter
  // The parameter's own ids and name replace the asked ones, so a value requested by tag comes
  // back with its `cid` and `vid` too.
  const answer = (outcome: Fields, text: string) =>
    element(XmlTag.VAL, { ...attributes, cid, vid, name, ...outcome }, text)
  // Comes before the fixed numbers, so an offline device gives no value even for a parameter that
  // never changes.
  if (device.record.offline) return answer({ error: XmlErrorCode.OFFLINE_NODE }, OFFLINE_TEXT)
  if (typeof shows === 'number') return answer({ parval: shows }, String(shows))
  const parval = displayNumber(unit, shows.quantity, readingAt(device, shows, plantTime(unit)))
  return answer({ parval }, readingText(unit, device, shows))
}

function describedModels({ devices }: Unit): Model[] {
  // A set keeps the order of first appearance, so the file indexes follow the order of the devices
  // and several controllers of one model share an index.
  return [...new Set(devices.map(({ model }) => model))].filter(({ ordernum }) => ordernum)
}
