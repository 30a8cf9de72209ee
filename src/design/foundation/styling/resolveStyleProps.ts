import type { Theme } from '../theme/theme'
import type { StyleValue } from './styleProps'

export type GivenStyles = [name: string, value: StyleValue][]

export interface StyleBlock {
  /** The window width from which the declarations apply; nothing for every width. */
  from?: string
  declarations: string
}

const SPACE_TABLE = [0, 4, 8, 16, 32, 64, 128, 256, 512]
const FONT_SIZE_TABLE = [12, 14, 16, 20, 24, 32, 48, 64, 72]
const RESPONSIVE_ENTRIES = 5

const UNITLESS = /^(opacity|z-index|flex|flex-grow|flex-shrink|order|font-weight|line-height)$/
const SPACED = /^(margin|padding|top|right|bottom|left)/

/** The properties whose name is not the style that they set. */
const ALIASES: Record<string, string[]> = {
  ...spaceAliases('m', 'margin'),
  ...spaceAliases('p', 'padding'),
  size: ['width', 'height'],
  bg: ['background-color'],
  bgImage: ['background-image'],
  bgSize: ['background-size'],
  bgPosition: ['background-position'],
  bgRepeat: ['background-repeat'],
}

/** The declarations for style properties, in their given order: at every width the later wins. */
export function resolveStyleProps(styles: GivenStyles, theme: Theme) {
  const blocks: StyleBlock[] = []
  for (const [name, value] of styles) {
    for (const [entry, single] of [value].flat().slice(0, RESPONSIVE_ENTRIES).entries()) {
      const from = theme.breakpoints[entry - 1]
      const declarations = declare(name, single, theme)
      const last = blocks.at(-1)
      if (last && last.from === from) last.declarations += declarations
      else if (declarations) blocks.push({ from, declarations })
    }
  }
  return blocks
}

function declare(name: string, value: unknown, theme: Theme) {
  if (typeof value !== 'number' && (typeof value !== 'string' || value === '')) return ''
  const styles = ALIASES[name] ?? [name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)]
  return styles
    .map((style) => {
      const found = typeof value === 'number' ? lookUp(name, style, value, theme) : value
      const unit = typeof found === 'number' && !UNITLESS.test(style) ? 'px' : ''
      return `${style}:${found}${unit};`
    })
    .join('')
}

function lookUp(name: string, style: string, value: number, theme: Theme) {
  if (style.startsWith('margin') && value < 0) return -(SPACE_TABLE[-value] ?? -value)
  if (SPACED.test(style)) return SPACE_TABLE[value] ?? value
  if (style === 'font-size') return FONT_SIZE_TABLE[value] ?? value
  if (style.endsWith('shadow')) return theme.shadows[value] ?? value
  if (name === 'width' && value >= 0 && value <= 1) return `${value * 100}%`
  return value
}

function spaceAliases(letter: string, style: string) {
  const horizontal = [`${style}-left`, `${style}-right`]
  const vertical = [`${style}-top`, `${style}-bottom`]
  return {
    [letter]: [style],
    [`${letter}t`]: [`${style}-top`],
    [`${letter}r`]: [`${style}-right`],
    [`${letter}b`]: [`${style}-bottom`],
    [`${letter}l`]: [`${style}-left`],
    [`${letter}x`]: horizontal,
    [`${letter}y`]: vertical,
    [`${style}X`]: horizontal,
    [`${style}Y`]: vertical,
  }
}
