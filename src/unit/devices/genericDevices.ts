import { credentialsOf, type LoginUser } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import { CLIENT_MARKS, pollMark, XmlAction } from '../wire/vocabulary'
import { withRetries } from './dataPoints'
import { type DeviceRecord, toDeviceRecords } from './deviceRecord'
import { NodeType } from './enumerations'

const NO_DESCRIPTION = '-1'

/** The devices that a unit drives through a description file, each once. */
export async function fetchGenericDevices(
  url: string,
  user: LoginUser | null,
  skipSessionUpdate = false,
): Promise<DeviceRecord[]> {
  const attributes = {
    ...credentialsOf(user),
    ...CLIENT_MARKS,
    action: XmlAction.READ_GENERIC,
    ...pollMark(skipSessionUpdate),
  }
  const reply = await withRetries(() => sendXmlCommand({ url, attributes }))

  const firsts = new Map<string, DeviceRecord>()
  for (const device of toDeviceRecords(reply.device)) {
    const { nodetype, point, filex, mod, node, host } = device
    if (filex === NO_DESCRIPTION || nodetype !== NodeType.NODETYPE_GN) continue
    const key = [point, filex, mod, node, host].join()
    if (!firsts.has(key)) firsts.set(key, device)
  }
  return [...firsts.values()]
}
