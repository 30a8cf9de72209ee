import { binaryStringToBytes } from '@/lib/base64'
import { saveFile } from '@/lib/saveFile'
import { requestAndDownloadFile } from '../files/download'
import { credentialsOf, type LoginUser } from '../session/user'
import type { XmlAttributes, XmlItem } from '../wire/buildXml'
import { sendXmlCommand } from '../wire/command'
import { type TextRecord, toRecord } from '../wire/reply'
import { TRANSFER_TIME_LIMIT_MS } from '../wire/timeLimit'
import { CLIENT_MARKS, SwUpgradeCmd, XmlAction } from '../wire/vocabulary'

export interface UpdateReply extends TextRecord {
  /** "0" for success. Some commands succeed without one. */
  return_code?: string
}

export const ORBOS_UPDATE_NEEDED = 'Orbos update needed'
export const DOWNGRADE_NOT_ALLOWED = 'Downgrade not allowed'

type User = LoginUser | null

/** The reply as it comes, whatever its `return_code`. */
export function sendUpdateCommand(
  url: string,
  user: User,
  command: SwUpgradeCmd,
  signal?: AbortSignal,
) {
  const attributes = { action: XmlAction.UPDATE_SW, ...loginOf(user), sw_upgrade_cmd: command }
  return send(url, attributes, undefined, signal)
}

/** The same for the steps of an EDF install. */
export function sendEdfCommand(url: string, user: User, command: SwUpgradeCmd) {
  return send(url, {
    action: XmlAction.UPDATE_SW,
    ...credentialsOf(user),
    sw_upgrade_cmd: command,
    group: 'EDF',
  })
}

export async function sendSwUpgradeCmdStrict(url: string, user: User, command: SwUpgradeCmd) {
  return requireSuccess(await sendUpdateCommand(url, user, command))
}

/** Never fails: a refusal and a missing answer both give nothing. `failOnRefusal` tells them apart. */
export function sendSwUpgradeCmd(url: string, user: User, command: SwUpgradeCmd) {
  return sendSwUpgradeCmdStrict(url, user, command).catch(() => undefined)
}

const UNMET_PREREQUISITES: TextRecord = { 1: ORBOS_UPDATE_NEEDED, 2: DOWNGRADE_NOT_ALLOWED }

export async function checkSoftwarePrerequisites(url: string, user: User) {
  const reply = await sendUpdateCommand(url, user, SwUpgradeCmd.CHECK_PREREQUISITES)
  return requireSuccess(reply, UNMET_PREREQUISITES[reply.return_code ?? ''])
}

export async function checkLpkVersion(url: string, user: User) {
  const reply = await sendUpdateCommand(url, user, SwUpgradeCmd.CHECK_LPK_VERSION)
  return requireSuccess(reply, DOWNGRADE_NOT_ALLOWED)
}

export function runSecurityCheck(url: string, user: User, isDatabase = false) {
  const command = isDatabase ? SwUpgradeCmd.DB_SECURITY_CHECK : SwUpgradeCmd.SECURITY_CHECK
  return sendSwUpgradeCmdStrict(url, user, command).catch(failWithoutMessage)
}

export function unzipUploadedFile(url: string, user: User, isDatabase = false) {
  const command = isDatabase ? SwUpgradeCmd.UNZIP_DATABASE : SwUpgradeCmd.UNZIP_FILE
  return sendSwUpgradeCmdStrict(url, user, command).catch(failWithoutMessage)
}

export function loadQ47Database(url: string, user: User) {
  return sendSwUpgradeCmdStrict(url, user, SwUpgradeCmd.DB_Q47_LOAD).catch(failWithoutMessage)
}

export async function removeEdfBackups(url: string, user: User) {
  const reply = await sendEdfCommand(url, user, SwUpgradeCmd.REMOVE_BACKUP_EDFS)
  return requireNoRefusal(reply, 'error_code was not 0 on removing edf backups')
}

/** Brings back the device files that the unit had before the last install. */
export async function removeEdfRollback(url: string, user: User) {
  const reply = await sendEdfCommand(url, user, SwUpgradeCmd.EDF_ROLLBACK)
  return requireNoRefusal(reply, 'error_code was not 0 on removing edf rollback')
}

export async function installEdfFilesFromList(
  fileNames: readonly string[],
  url: string,
  user: User,
) {
  const reply = await send(
    url,
    { action: XmlAction.INSTALL_EDF_VERSIONS, ...credentialsOf(user), ...CLIENT_MARKS },
    fileNames.map((value) => ({ tag: 'filename', value })),
  )
  return requireNoRefusal(reply, 'error_code was not 0 on edf files update')
}

export function forceReset(url: string, user: User) {
  return send(url, { action: XmlAction.FORCE_RESET, ...loginOf(user) })
}

export function pingUnit(url: string, user: User) {
  const attributes = { action: XmlAction.READ_UNITS, ...credentialsOf(user), ...CLIENT_MARKS }
  return sendXmlCommand({ url, attributes })
}

/** Saves the logs under the name that the unit gives them, after `namePrefix`. */
export async function exportDebugLogs(url: string, user: User, namePrefix = ''): Promise<void> {
  const { fileName, fileContent } = await requestAndDownloadFile({
    url,
    ...credentialsOf(user),
    action: XmlAction.UPDATE_SW,
    swCmd: 'export_debug_logs',
  })
  saveFile(new Blob([binaryStringToBytes(fileContent)]), namePrefix + fileName)
}

/** Fails for a `return_code` that is there and not "0". */
export function requireNoRefusal(
  reply: UpdateReply,
  message = `The unit refused with return code ${reply.return_code}`,
): UpdateReply {
  return reply.return_code === undefined ? reply : requireSuccess(reply, message)
}

function requireSuccess(reply: UpdateReply, message?: string): UpdateReply {
  if (reply.return_code !== '0') throw new Error(message)
  return reply
}

function failWithoutMessage(cause: unknown): never {
  throw new Error(undefined, { cause })
}

function loginOf(user: User) {
  return { user: user?.user, password: user?.password }
}

/** A unit works for minutes on some of these steps before it answers. */
async function send(
  url: string,
  attributes: XmlAttributes,
  items?: XmlItem[],
  signal?: AbortSignal,
) {
  const cfg = { timeLimitMs: TRANSFER_TIME_LIMIT_MS, signal }
  return toRecord<UpdateReply>(await sendXmlCommand({ url, attributes, items, cfg }), {})
}
