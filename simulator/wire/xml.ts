// Shares nothing with the client's XML code, so that a fault there cannot hide behind its twin.
import { SaxesParser } from 'saxes'

/**
 * Text and children are held apart, so their order within mixed content is not kept; writeXml puts
 * the text first.
 */
export interface XmlElement {
  name: string
  attributes: Record<string, string>
  children: XmlElement[]
  text: string
}

/** Attribute values; an absent one is not written. */
export type Fields = Record<string, string | number | undefined>

/**
 * An array becomes the children; anything else becomes text, so the number 0 is written as "0" and
 * not left out.
 */
export function element(
  name: string,
  fields: Fields = {},
  content: XmlElement[] | string | number = [],
): XmlElement {
  const attributes = Object.fromEntries(presentFields(fields))
  return Array.isArray(content)
    ? { name, attributes, children: content, text: '' }
    : { name, attributes, children: [], text: String(content) }
}

/** One child element with text for each field. */
export function textElements(fields: Fields): XmlElement[] {
  return presentFields(fields).map(([name, text]) => element(name, {}, text))
}

export function childrenNamed(parent: Pick<XmlElement, 'children'>, name: string) {
  return parent.children.filter((child) => child.name === name)
}

/**
 * Works depth first through the children. Values and text are escaped, names are written as they
 * are, and an element with neither text nor children closes itself.
 */
export function writeXml({ name, attributes, children, text }: XmlElement): string {
  const written = Object.entries(attributes).map(([key, value]) => ` ${key}="${escaped(value)}"`)
  const content = escaped(text) + children.map(writeXml).join('')
  return `<${name}${written.join('')}${content ? `>${content}</${name}>` : '/>'}`
}

/** Throws on anything but one well-formed element. */
export function readXml(xml: string): XmlElement {
  // A stack of the elements still open. The holder at the bottom is never written out; it gives
  // the root a parent like any other element.
  const open = [element('document')]
  const parser = new SaxesParser()
  parser.on('opentag', ({ name, attributes }) => {
    const child = element(name, attributes)
    open.at(-1)?.children.push(child)
    open.push(child)
  })
  parser.on('text', (text) => {
    const current = open.at(-1)
    // Trimming drops the indentation between tags. Each run of text is trimmed by itself, so "a
    // <b/> c" leaves "ac" in the parent.
    if (current) current.text += text.trim()
  })
  parser.on('closetag', () => open.pop())
  // With no error handler set, the parser throws at the first fault. Closing it is what reveals a
  // tag left open.
  parser.write(xml).close()
  const root = open[0]?.children[0]
  if (!root) throw new Error('The text holds no element')
  return root
}

/**
 * Drops undefined alone: 0 and an empty string stay and are written.
 */
function presentFields(fields: Fields) {
  return Object.entries(fields).flatMap<[string, string]>(([name, value]) =>
    value === undefined ? [] : [[name, String(value)]],
  )
}

function escaped(text: string) {
  // The ampersand goes first; otherwise the one in a fresh "&lt;" would be escaped again, into
  // "&amp;lt;".
  return text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
}
