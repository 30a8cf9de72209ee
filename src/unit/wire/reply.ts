import { toArray } from '@/lib/lists'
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
  const { resp } = await parseXml<{ resp?: XmlReply | string }>(text)
  const reply = typeof resp === 'object' ? resp : {}
  reply.error = codeOf(reply)
  const code = reply.error ? Number(reply.error) : Number.NaN
  const isAllowed = options?.allowedErrorCodes?.some((allowed) => allowed === reply.error)

  if ((code > 0 && !isAllowed) || textOf(reply.operation) === 'Failed') {
    const message = [reply, reply.message, reply.error_msg].map(textOf).find(Boolean)
    throw new XmlError({ code, message: message ?? `Xml error code (${code})` })
  }
  if (code === 0 || isAllowed) return reply
  throw new Error('Unexpected response')
}

/** Some replies state their code twice, as attribute and as child. A failure in either counts. */
function codeOf({ error }: XmlRecord): string | undefined {
  const codes = toArray(error).map(textOf)
  return codes.find((code) => code !== '0') ?? codes[0]
}

/** The text of a field, also when its element has attributes or occurs more than once. */
export function textOf(field: XmlRecord[string]): string | undefined {
  if (Array.isArray(field)) return field.map(textOf).find(Boolean)
  return typeof field === 'object' ? textOf(field._) : field
}

/** A record whose fields nobody has named yet. */
export type TextRecord = Partial<Record<string, string>>

/** In a `Shape`: leaves the field as the parser gave it, for a reader that takes any form of it. */
export const AS_PARSED = 'as parsed'

/**
 * Names the fields of a record that are more than a text: `{ ... }` for one record, `[{ ... }]` for
 * a list of them, each with the shape of its own fields. The compiler misses none.
 */
export type Shape<Fields> = {
  [Name in keyof Fields as [Objects<Fields[Name]>] extends [never] ? never : Name]-?:
    | FieldShape<Objects<Fields[Name]>>
    | typeof AS_PARSED
}

type Objects<Value> = Extract<Value, object>
type FieldShape<Value, List = Extract<Value, readonly unknown[]>> = [List] extends [never]
  ? Shape<Value>
  : readonly [Shape<Objects<List[number & keyof List]>>]

interface AnyShape {
  [name: string]: AnyShape | [AnyShape] | typeof AS_PARSED
}

/**
 * A reply, or an element of one, as its type promises it. Any element may come with attributes, or
 * twice, and a screen cannot draw that: every field that the shape does not name becomes its text.
 */
export function toRecord<Fields>(element: XmlRecord[string], shape: Shape<Fields>): Fields {
  return applyShape(element, shape as AnyShape) as Fields
}

function applyShape(element: XmlRecord[string], shape: AnyShape): XmlRecord {
  const [first = {}] = Array.isArray(element) ? element : [element]
  // An element without attributes is parsed as its bare text.
  const source = typeof first === 'string' ? { _: first } : first
  const fields = Object.entries(source).map(([name, value]) => {
    const inner = Object.hasOwn(shape, name) ? shape[name] : undefined
    if (!inner) return [name, textOf(value) ?? '']
    if (inner === AS_PARSED) return [name, value]
    if (value === '') return [name, undefined]
    if (Array.isArray(inner)) return [name, toArray(value).map((one) => applyShape(one, inner[0]))]
    return [name, applyShape(value, inner)]
  })
  return Object.fromEntries(fields)
}

/** False for what an element without attributes and children became in a list of records. */
export function hasFields(record: object): boolean {
  return Object.keys(record).some((name) => name !== '_')
}
