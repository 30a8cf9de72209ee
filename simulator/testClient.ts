// The least client that the simulator's own tests need, so that they stand without the real one.
import { USERS } from './sites/users'
import { childrenNamed, element, type Fields, readXml, writeXml, type XmlElement } from './wire/xml'

interface Target {
  url: string
}

const { user, password } = USERS.supervisor

export function post({ url }: Target, fields: Fields, headers = {}, children: XmlElement[] = []) {
  const body = encodeURIComponent(writeXml(element('cmd', fields, children)))
  return fetch(url, { method: 'POST', headers, body })
}

/** Sends exactly these attributes. */
export async function exchange(...request: Parameters<typeof post>) {
  return readXml(await (await post(...request)).text())
}

/** Sends a command as the supervisor. */
export function ask(target: Target, action: string, fields: Fields = {}, children?: XmlElement[]) {
  return exchange(target, { action, user, password, ...fields }, {}, children)
}

/** The attributes of the elements at the end of a path of names. */
export function recordsAt(parent: XmlElement, ...path: string[]) {
  return elementsAt(parent, path).map(({ attributes }) => attributes)
}

export function textsAt(parent: XmlElement, ...path: string[]) {
  return elementsAt(parent, path).map(({ text }) => text)
}

/** Joins the pieces as text before it decodes them, as the real client does. */
export async function download(target: Target, fields: Fields, action = 'get_file') {
  let text = ''
  let offset = '0'
  for (;;) {
    const piece = await ask(target, action, { ...fields, offset })
    if (piece.attributes.error !== '0') throw new Error(`Error ${piece.attributes.error}`)
    text += textsAt(piece, action === 'get_file' ? 'encodedfile' : 'db', 'b64').join('')
    offset = textsAt(piece, 'offset').join('')
    if (textsAt(piece, 'done').includes('1')) return Buffer.from(atob(text), 'latin1')
  }
}

function elementsAt(parent: XmlElement, path: string[]) {
  return path.reduce((found, name) => found.flatMap((each) => childrenNamed(each, name)), [parent])
}
