// A comment, a CDATA section, a tag (whose quoted values may hold ">"), or the text between them.
const SEGMENT = /<!--[\s\S]*?-->|<!\[CDATA\[[\s\S]*?\]\]>|<(?:"[^"]*"|'[^']*'|[^<>"'])*>|<|[^<]+/g
const VALUE_OR_NAMESPACE = /"[^"]*"|'[^']*'|\s+(?=xmlns[:=])/g

/**
 * Begins a line with every element and namespace. An element that holds only text stays on one
 * line, and no attribute's value is touched. `indent` is the unit, or a number of blanks.
 */
export function formatXml(text: string, indent: string | number = '\t'): string {
  const unit = toIndentUnit(indent)
  const segments = text.match(SEGMENT)?.filter((segment) => segment.trim()) ?? []
  let depth = 0
  let hasJustOpened = false
  let result = ''
  const newLine = () => `\n${unit.repeat(depth)}`

  for (const segment of segments) {
    if (!segment.startsWith('<') || segment.startsWith('<![CDATA[')) {
      result += segment
    } else if (segment.startsWith('</')) {
      depth = Math.max(depth - 1, 0)
      result += hasJustOpened ? segment : newLine() + segment
      hasJustOpened = false
    } else {
      const isElement = !/^<[!?]/.test(segment)
      hasJustOpened = isElement && !segment.endsWith('/>')
      result += newLine()
      if (hasJustOpened) depth += 1
      result += isElement ? breakAtNamespaces(segment, newLine()) : segment
    }
  }
  return result.replace(/^\n/, '')
}

function breakAtNamespaces(tag: string, newLine: string) {
  if (!tag.includes('xmlns')) return tag
  return tag.replace(VALUE_OR_NAMESPACE, (match) => (match.trim() ? match : newLine))
}

function toIndentUnit(indent: string | number): string {
  if (typeof indent === 'number' && indent >= 1 && indent <= 12) return ' '.repeat(indent)
  return Number.isNaN(Number.parseInt(`${indent}`, 10)) ? `${indent}` || '\t' : '    '
}
