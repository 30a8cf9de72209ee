import type { Cell, CellStyle } from '@maxgraph/core'
import { BACKGROUND_IMAGE_MARKER, SVG_IMAGE_STYLE_PREFIX } from '@/unit/graphics/drawing/styles'

/**
 * A cell holds its style's entries as the texts that they were, so that a save gives back what was
 * loaded. A bare name, which stands for a named style, has the value `true`.
 */
type StyleEntries = Record<string, string | number | true>

/** A style is replaced, never changed, so one that is still here has its own spelling. */
const sourceTexts = new WeakMap<CellStyle, string>()

export function toCellStyle(text = ''): CellStyle {
  const entries = text.split(';').filter(Boolean).map(splitEntry)
  const style: CellStyle = Object.fromEntries(entries)
  sourceTexts.set(style, text)
  return style
}

/** At the first "=" only: picture data ends in more of them. */
function splitEntry(entry: string) {
  const at = entry.indexOf('=')
  return at < 0 ? [entry, true] : [entry.slice(0, at), entry.slice(at + 1)]
}

export function styleTextOf(cell: Cell): string {
  return (
    sourceTexts.get(cell.style) ??
    Object.entries(entriesOf(cell))
      .map(([key, value]) => (value === true ? `${key};` : `${key}=${value};`))
      .join('')
  )
}

export function styleEntryOf(cell: Cell, key: string): string | undefined {
  return entriesOf(cell)[key]?.toString()
}

/** The cell's own style where nothing differs, which the model takes as no change. "" removes an entry. */
export function withStyleEntries(cell: Cell, changes: Record<string, string>): CellStyle {
  // A colour may be a live value: what follows a ";" in it must not become an entry of its own.
  const wanted = Object.entries(changes).map(
    ([key, text]) => [key, text.replace(/;.*/s, '')] as const,
  )
  if (wanted.every(([key, value]) => (styleEntryOf(cell, key) ?? '') === value)) return cell.style

  const entries = { ...entriesOf(cell) }
  for (const [key, value] of wanted) {
    if (value) entries[key] = value
    else delete entries[key]
  }
  return entries
}

const NUMBER = /^-?\d+(\.\d+)?$/
const ALWAYS_TEXT = /color$|^image$|^fontFamily$/i

/** The library draws from numbers: to it, the text "0" would mean yes. */
export function toDrawnStyle(cell: Cell): CellStyle {
  const entries = Object.entries(entriesOf(cell))
  const values = entries.map(([key, value]) => {
    const isNumber = typeof value === 'string' && !ALWAYS_TEXT.test(key) && NUMBER.test(value)
    return [key, isNumber ? Number(value) : value]
  })
  const baseStyleNames = entries.filter(([, value]) => value === true).map(([name]) => name)
  return { ...Object.fromEntries(values), baseStyleNames }
}

/** A status icon, left of its label. The same picture in a layer or a group is part of the drawing. */
export function isIconCell(cell: Cell): boolean {
  const isBeside = Boolean(cell.parent?.isVertex()) && Number(cell.geometry?.x) < 0
  return isBeside && styleTextOf(cell).startsWith(SVG_IMAGE_STYLE_PREFIX)
}

export function isBackgroundCandidate(cell: Cell): boolean {
  return styleTextOf(cell).includes(BACKGROUND_IMAGE_MARKER) && !isIconCell(cell)
}

/** What a click on this cell means: an icon stands for its label. */
export function labelCellOf(cell: Cell): Cell {
  return (isIconCell(cell) && cell.parent) || cell
}

function entriesOf(cell: Cell) {
  return cell.style as StyleEntries
}
