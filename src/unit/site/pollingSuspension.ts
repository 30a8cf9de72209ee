import type { LoginUser } from '../session/user'
import { sendXmlCommand } from '../wire/command'
import { toRecord } from '../wire/reply'
import { pollMark, XmlAction } from '../wire/vocabulary'

export interface PollingSuspensionReply {
  /** A number; not zero while the unit has stopped polling its devices. */
  enabled?: string
}

export async function fetchPollingSuspension(
  url: string,
  { user, password }: LoginUser,
  skipSessionUpdate = false,
) {
  const attributes = {
    action: XmlAction.READ_POLLING_SUSPENSION,
    user,
    password,
    ...pollMark(skipSessionUpdate),
  }
  return toRecord<PollingSuspensionReply>(await sendXmlCommand({ url, attributes }), {})
}
