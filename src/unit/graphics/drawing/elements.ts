import { SaxesParser } from 'saxes'
import { escapeText, writeAttributes } from '../../wire/buildXml'

/** Unlike a parsed reply it keeps the order of its children, which is the order of drawing. */
export interface DrawingElement {
  tag: string
  attributes: Record<string, string>
  children: (DrawingElement | string)[]
}

/** The document element. Fails for a text that is not well-formed. */
export function readElement(text: string): DrawingElement {
  const document: DrawingElement = { tag: '', attributes: {}, children: [] }
  const open = [document]
  const addText = (content: string) => {
    if (content.trim()) open.at(-1)?.children.push(content)
  }

  const parser = new SaxesParser()
  parser.on('text', addText)
  parser.on('cdata', addText)
  parser.on('opentag', ({ name, attributes }) => {
    const element = { tag: name, attributes: { ...attributes }, children: [] }
    open.at(-1)?.children.push(element)
    open.push(element)
  })
  parser.on('closetag', () => open.pop())
  parser.write(text.trimStart()).close()
  return childrenOf(document)[0] ?? document
}

export function writeElement(element: DrawingElement | string): string {
  if (typeof element === 'string') return escapeText(element)
  const { tag, attributes, children } = element
  const start = `<${tag}${writeAttributes(attributes)}`
  return children.length > 0
    ? `${start}>${children.map(writeElement).join('')}</${tag}>`
    : `${start}/>`
}

/** The child elements, or those with this tag. */
export function childrenOf(parent: DrawingElement | undefined, tag?: string): DrawingElement[] {
  const elements = parent?.children.filter((child) => typeof child !== 'string') ?? []
  return tag ? elements.filter((element) => element.tag === tag) : elements
}
