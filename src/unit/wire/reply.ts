import { type OneOrMany, toArray } from '@/lib/lists'
import type { XmlErrorCode } from './errorCodes'
import type { XmlRecord } from './parseXml'
import { XmlError } from './xmlError'

/** The `resp` element of a command that succeeded. */
export interface XmlReply extends XmlRecord {
  error?: string
  operation?: string
  error_msg?: string
}

export interface ReplyOptions {
  /** Error codes that count as success. */
  allowedErrorCodes?: readonly `${XmlErrorCode}`[]
}

/** Gives the reply of a command that succeeded; fails with an `XmlError` when the unit refused. */
export async function readReply(text: string, options?: ReplyOptions): Promise<XmlReply> {
  // The login page does not wait for the parser.
  const { parseXml } = await import('./parseXml')
  const { resp } = await parseXml<{ resp?: XmlReply | string }>(removeDoubledError(text))
  const reply = typeof resp === 'object' ? resp : {}
  const code = reply.error ? Number(reply.error) : Number.NaN
  const isAllowed = options?.allowedErrorCodes?.some((allowed) => allowed === reply.error)

  if ((code > 0 && !isAllowed) || reply.operation === 'Failed') {
    const message = [reply, reply.message, reply.error_msg].map(textOf).find(Boolean)
    throw new XmlError({ code, message: message ?? `Xml error code (${code})` })
  }
  if (code === 0 || isAllowed) return reply
  throw new Error('Unexpected response')
}

/** This one reply states its code twice, as attribute and as child, which would read as a list. */
function removeDoubledError(text: string): string {
  return text.includes('read_configure_status') ? text.replace('<error>0</error>', '') : text
}

/** The elements of a field as records: one without attributes is parsed as its bare text. */
export function recordsOf<Element extends { _?: string }>(field: OneOrMany<Element>): Element[] {
  return toArray(field).map((element) =>
    typeof element === 'string' ? ({ _: element } as unknown as Element) : element,
  )
}

/** The text of a field, also when its element has attributes or occurs more than once. */
export function textOf(field: XmlRecord[string]): string | undefined {
  if (Array.isArray(field)) return field.map(textOf).find(Boolean)
  return typeof field === 'object' ? textOf(field._) : field
}
