// A controller's settings as a file. To a client its lines are opaque; here they are JSON.
import { XmlAction } from '@/unit/wire/vocabulary'
import { deviceIdOf } from '../../plant/models'
import type { Unit } from '../../state'
import {
  type Command,
  reply,
  requiredNumber,
  type Topic,
  withSystemAccess,
} from '../../wire/command'
import { childrenNamed, element, textElements } from '../../wire/xml'
import { refuse } from '../menus/kinds'
import { applySettings, settingsOf, valuesOf } from './controllerSettings'
import { reloadSource } from './copying'
import { controllerAt, requireOnline } from './network'

/**
 * Cuts the text into pieces of 76 characters with a shorter last one: 136 characters give lines of
 * 76 and 60.
 */
const LINE = /.{1,76}/g

export const controllerFile: Topic = {
  [XmlAction.READ_CONFIG_FILE]: (unit, command) => {
    const controller = addressedController(unit, command)
    const content = Buffer.from(JSON.stringify(valuesOf(settingsOf(unit, controller))))
    const encoded = content.toString('base64')
    // A global match gives null rather than an empty list when nothing matches.
    const lines = encoded.match(LINE) ?? []
    // The request's attributes are echoed, with the credentials overridden so that they do not
    // come back in the reply.
    return reply({ ...command.attributes, user: undefined, password: undefined }, [
      ...lines.map((line) => element('b64', {}, line)),
      ...textElements({
        operation: 'Success',
        model_name: controller.model.modelname,
        device_id: deviceIdOf(controller.model),
        enc_bytes: encoded.length,
        num_lines: lines.length,
        num_bytes: content.length,
      }),
    ])
  },

  [XmlAction.LOAD_CONFIG_FILE]: withSystemAccess((unit, command) => {
    const controller = addressedController(unit, command)
    const { name, id, size, offset } = command.attributes
    const encoded = childrenNamed(command, 'b64')
      .map(({ text }) => text)
      .join('')
    const content = Buffer.from(encoded, 'base64')
    // All checks come before the first setting is written, so a refused file changes nothing.
    if (name !== controller.model.modelname || id !== deviceIdOf(controller.model)) refuse()
    // Here size counts base64 characters and offset counts decoded bytes: 100 bytes of content
    // need "136" and "100". A file that lost a line fails here.
    if (size !== String(encoded.length) || offset !== String(content.length)) refuse()

    applySettings(unit, controller, valuesIn(content))
    reloadSource(unit)
    return reply({ status: 1 })
  }),
}

function addressedController(unit: Unit, command: Command) {
  return requireOnline(controllerAt(unit, requiredNumber(command, 'bpidx')))
}

/**
 * Content that is not JSON is refused. The spread turns a bare null or number into an empty
 * object, which then changes no setting.
 */
function valuesIn(content: Buffer): Record<string, unknown> {
  try {
    return { ...JSON.parse(content.toString()) }
  } catch {
    return refuse()
  }
}
