import { binaryStringToText, bytesToBinaryString } from '@/lib/base64'
import { toArray } from '@/lib/lists'
import { type ConfigurationItem, toInteger } from '../menus/listItem'
import { credentialsOf, type LoginUser } from '../session/user'
import { sendMultiB64Command, sendXmlCommand } from '../wire/command'
import { parseXml, type XmlRecord } from '../wire/parseXml'
import { textOf } from '../wire/reply'
import { LONG_COMMAND_TIME_LIMIT_MS } from '../wire/timeLimit'
import { CLIENT_MARKS, XmlAction } from '../wire/vocabulary'
import { XmlError } from '../wire/xmlError'

// All settings of one controller, as the unit hands them out. Only a unit can decode the lines.

export const SETTINGS_FILE_EXTENSION = '.cfz'

/** A file that was not sent to the unit. */
export class SettingsFileError extends Error {
  override name = 'SettingsFileError'
  readonly fault: 'name' | 'content' | 'model'
  readonly expectedModel?: string

  constructor(fault: SettingsFileError['fault'], expectedModel?: string) {
    super(`The settings file has a wrong ${fault}`)
    this.fault = fault
    this.expectedModel = expectedModel
  }
}

const ATTRIBUTES = ['action', 'lang', 'offset', 'quillary_only', 'version', 'error']
const ELEMENTS = ['operation', 'model_name', 'device_id', 'enc_bytes', 'num_lines', 'num_bytes']

/** Far beyond any controller's settings, and little enough to parse. */
const MAX_FILE_BYTES = 5_000_000

export async function saveControllerSettingsFile(
  url: string,
  user: LoginUser | null,
  bpidx: number,
) {
  const reply = await sendXmlCommand({
    url,
    attributes: {
      ...credentialsOf(user),
      ...CLIENT_MARKS,
      bpidx,
      offset: 0,
      action: XmlAction.READ_CONFIG_FILE,
    },
    cfg: { timeLimitMs: LONG_COMMAND_TIME_LIMIT_MS },
  })
  if (linesOf(reply).length === 0) throw new Error('t3453')
  return { fileContent: writeSettingsFile(reply), fileName: textOf(reply.model_name) ?? '' }
}

/**
 * Checks the file against the controller that `browseItem` names, and gives it to the controller
 * `bpidx`, which counts as the settings pages do.
 */
export async function loadControllerSettingsFile(
  file: File,
  browseItem: ConfigurationItem,
  to: { url: string; user: LoginUser | null; bpidx: string; isWanted: () => boolean },
) {
  if (!file.name.includes(SETTINGS_FILE_EXTENSION)) throw new SettingsFileError('name')
  const content = await parseSettingsFile(file)
  const model = textOf(content.model_name)?.trim()
  const lines = linesOf(content)
  const expectedModel = getChosenModel(browseItem)
  if (!model || !expectedModel || lines.length === 0) throw new SettingsFileError('content')
  if (model !== expectedModel) throw new SettingsFileError('model', expectedModel)
  if (!to.isWanted()) return

  const reply = await sendMultiB64Command({
    url: to.url,
    attributes: {
      ...credentialsOf(to.user),
      action: XmlAction.LOAD_CONFIG_FILE,
      bpidx: Number(to.bpidx) + 1,
      size: textOf(content.enc_bytes),
      name: model,
      from: file.name,
      id: textOf(content.device_id),
      offset: textOf(content.num_bytes),
    },
    // No line may add elements of its own to a command that carries the user's rights.
    multipleB64: lines
      .map((line) => `<b64>${/[&<>]/.test(line) ? encodeURI(line) : line}</b64>`)
      .join(''),
    cfg: { timeLimitMs: LONG_COMMAND_TIME_LIMIT_MS },
  })
  if (textOf(reply.status) !== '1') throw new XmlError({ code: 0 })
}

/** Written as text: the odd blanks belong to the format. */
function writeSettingsFile(reply: XmlRecord): string {
  const attribute = (name: string) => escapeXml(textOf(reply[name]), /[&<"]/g)
  return [
    `<resp bpidx= "${attribute('bpidx')}"`,
    ...ATTRIBUTES.map((name) => ` ${name}="${attribute(name)}"`),
    '>',
    ...linesOf(reply).map((line) => `<b64> ${escapeXml(line)}</b64>`),
    ...ELEMENTS.map((name) => `<${name}>${escapeXml(textOf(reply[name]))}</${name}>`),
    '</resp>',
  ].join('')
}

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

function escapeXml(text = '', special = /[&<]|(?<=]])>/g) {
  return text.replace(special, (character) => ESCAPES[character] ?? character)
}

/** Without fields for a file that is no settings file. */
async function parseSettingsFile(file: File): Promise<XmlRecord> {
  if (file.size > MAX_FILE_BYTES) return {}
  try {
    const bytes = new Uint8Array(await file.arrayBuffer())
    const { resp } = await parseXml(binaryStringToText(bytesToBinaryString(bytes)))
    return typeof resp === 'object' && !Array.isArray(resp) ? resp : {}
  } catch {
    return {}
  }
}

function linesOf({ b64 }: XmlRecord): string[] {
  return toArray(b64).flatMap((line) => textOf(line) || [])
}

/** An option reads "node name model". */
function getChosenModel({ listdata, bnum }: ConfigurationItem) {
  const chosen = listdata?.find(({ datavalue }) => toInteger(datavalue) === toInteger(bnum))
  return chosen?._?.trim().split(/\s+/).at(-1)
}
