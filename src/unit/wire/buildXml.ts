import { groupBy } from '@/lib/lists'
import { XmlTag } from './vocabulary'

/** Written in the record's order; an absent value leaves its attribute out. */
export type XmlAttributes = Record<string, string | number | null | undefined>

export interface XmlItem {
  tag: string
  attributes?: XmlAttributes
  value?: string | number
  items?: readonly XmlItem[]
}

export function buildCmdXml({ attributes, items }: Pick<XmlItem, 'attributes' | 'items'>): string {
  return buildXmlElement({ tag: XmlTag.CMD, attributes, items })
}

/** The units read this exact layout: no declaration, children grouped by tag, two-blank indents. */
export function buildXmlElement(element: XmlItem): string {
  return writeElement(element, '')
}

const INDENT = '  '
const SPECIAL_IN_ATTRIBUTE = /[&<"\t\n\r]/g
const SPECIAL_IN_TEXT = /[&<>\r]/g
const FORBIDDEN_IN_XML = /[^\t\n\r\u0020-\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]/u
const ESCAPES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  '\t': '&#x9;',
  '\n': '&#xA;',
  '\r': '&#xD;',
}

function writeElement({ tag, attributes, value, items = [] }: XmlItem, indent: string): string {
  const start = `${indent}<${tag}${writeAttributes(attributes)}`
  const text = value ? escapeText(value) : ''
  if (items.length === 0) return text ? `${start}>${text}</${tag}>` : `${start}/>`

  const inner = indent + INDENT
  return [
    `${start}>`,
    ...(text ? [inner + text] : []),
    ...groupByTag(items).map((item) => writeElement(item, inner)),
    `${indent}</${tag}>`,
  ].join('\n')
}

export function escapeText(text: string | number): string {
  return escapeValue(text, SPECIAL_IN_TEXT)
}

/** Each with a blank before it. */
export function writeAttributes(attributes: XmlAttributes = {}): string {
  return Object.entries(attributes)
    .map(([name, value]) =>
      value == null ? '' : ` ${name}="${escapeValue(value, SPECIAL_IN_ATTRIBUTE)}"`,
    )
    .join('')
}

function groupByTag(items: readonly XmlItem[]): XmlItem[] {
  return [...groupBy(items, (item) => item.tag).values()].flat()
}

function escapeValue(value: string | number, special: RegExp): string {
  const text = String(value)
  // The value may be a password, so the error does not quote it.
  if (FORBIDDEN_IN_XML.test(text)) throw new Error('A value holds a character that XML forbids')
  return text.replace(special, (character) => ESCAPES[character] ?? character)
}
