import { SaxesParser } from 'saxes'
import { nextTask } from '@/lib/pause'

/**
 * An element: its attributes and children side by side, and its own text in `_`. A child that
 * occurs once is not a list: read every field that may repeat through `toArray`.
 */
export interface XmlRecord {
  [name: string]: XmlValue | XmlValue[] | undefined
}

/** An element with neither attributes nor children is just its text. */
export type XmlValue = string | XmlRecord

/**
 * Gives a record with one field, named after the root element; an empty record for a blank text.
 * A long text is read in slices, so that the page keeps drawing meanwhile.
 */
export async function parseXml<Document = XmlRecord>(text: string): Promise<Document> {
  const document = createRecord()
  const source = text.trimStart()
  if (source) await feed(createParser(document), source)
  return document as Document
}

const SLICE_LENGTH = 32 * 1024
const LONGEST_TURN_MS = 8

interface OpenElement {
  fields: XmlRecord | undefined
  text: string
}

function createParser(document: XmlRecord): SaxesParser {
  const parser = new SaxesParser()
  const root: OpenElement = { fields: document, text: '' }
  const ancestors: OpenElement[] = []
  let current = root

  const addText = (text: string) => {
    current.text += text
  }
  parser.on('text', addText)
  parser.on('cdata', addText)
  parser.on('doctype', () => parser.fail('a document type declaration is not allowed.'))
  parser.on('opentagstart', () => {
    ancestors.push(current)
    current = { fields: undefined, text: '' }
  })
  parser.on('attribute', ({ name, value }) => addField(current, name, value))
  parser.on('closetag', ({ name }) => {
    const value = closeElement(current)
    current = ancestors.pop() ?? root
    addField(current, name, value)
  })
  return parser
}

function closeElement(element: OpenElement): XmlValue {
  const text = element.text.trim()
  if (!element.fields) return text
  if (text) element.fields._ = text
  return element.fields
}

function addField(element: OpenElement, name: string, value: XmlValue) {
  element.fields ??= createRecord()
  const held = element.fields[name]
  if (held === undefined) element.fields[name] = value
  else if (Array.isArray(held)) held.push(value)
  else element.fields[name] = [held, value]
}

/** Without a prototype, because names such as "constructor" come from outside. */
function createRecord(): XmlRecord {
  return Object.create(null)
}

async function feed(parser: SaxesParser, text: string) {
  let turnStart = performance.now()
  for (let offset = 0; offset < text.length; offset += SLICE_LENGTH) {
    if (offset > 0 && performance.now() - turnStart > LONGEST_TURN_MS) {
      await nextTask()
      turnStart = performance.now()
    }
    parser.write(text.slice(offset, offset + SLICE_LENGTH))
  }
  parser.close()
}
