import { inflateSync } from 'fflate'
import { base64ToBytes, binaryStringToBytes } from '@/lib/base64'
import { childrenOf, readElement, writeElement } from './elements'

// Other editors wrap a model in `mxfile` and `diagram`, and may compress it: URI-encoded, deflated,
// and then as Base64.

export const MODEL_TAG = 'mxGraphModel'

export function isEncodedGraphXml(text: string): boolean {
  const file = readWrapper(text)
  if (!file) return !text.includes(MODEL_TAG)
  const [diagram] = childrenOf(file, 'diagram')
  return diagram !== undefined && childrenOf(diagram, MODEL_TAG).length !== 1
}

/** With every flag off it only unwraps. Fails for damaged data. */
export function decodeGraphXml(
  text: string,
  isUriEncoded: boolean,
  isDeflated: boolean,
  isBase64: boolean,
): string {
  let content = unwrap(text)
  if (isBase64 || isDeflated) {
    const bytes = isBase64 ? base64ToBytes(content) : binaryStringToBytes(content)
    content = new TextDecoder().decode(isDeflated && bytes.length > 0 ? inflateSync(bytes) : bytes)
  }
  return isUriEncoded ? decodeURIComponent(content) : content
}

function unwrap(text: string): string {
  const [diagram] = childrenOf(readWrapper(text), 'diagram')
  if (!diagram) return text
  return childrenOf(diagram, MODEL_TAG).length > 0
    ? diagram.children.map(writeElement).join('')
    : diagram.children.filter((child) => typeof child === 'string').join('')
}

function readWrapper(text: string) {
  // Spares a plain model, which may hold megabytes of picture, its parsing.
  if (!text.includes('<mxfile')) return undefined
  try {
    const element = readElement(text)
    return element.tag === 'mxfile' ? element : undefined
  } catch (error) {
    console.error('The wrapper of a drawing cannot be decoded', error)
    return undefined
  }
}
