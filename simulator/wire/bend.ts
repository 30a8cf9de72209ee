import { element, type XmlElement } from './xml'

/** The forms in which a unit may write the same text field, and its absence. */
const FORMS = {
  attributes: (name, text) => [element(name, { lang: 'en' }, text)],
  twice: (name, text) => [element(name, {}, text), element(name, {}, text)],
  missing: () => [],
} satisfies Record<string, (name: string, text: string) => XmlElement[]>

export interface Bend {
  bend: keyof typeof FORMS
  /** The attributes and text elements that it hits, at any depth. Default: all but `error`. */
  fields?: string[]
}

export function bendAnswer(answer: XmlElement, how: Bend): XmlElement {
  const isHit = (name: string) => how.fields?.includes(name) ?? name !== 'error'
  const write = FORMS[how.bend]
  const attributes = Object.entries(answer.attributes)
  return {
    ...answer,
    attributes: Object.fromEntries(attributes.filter(([name]) => !isHit(name))),
    children: [
      ...attributes.flatMap(([name, text]) => (isHit(name) ? write(name, text) : [])),
      ...answer.children.flatMap((child) =>
        isText(child) && isHit(child.name) ? write(child.name, child.text) : bendAnswer(child, how),
      ),
    ],
  }
}

function isText({ attributes, children, text }: XmlElement) {
  return text !== '' && children.length === 0 && Object.keys(attributes).length === 0
}
