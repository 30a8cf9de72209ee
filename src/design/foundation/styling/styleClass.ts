import type { Theme } from '../theme/theme'
import { type GivenStyles, resolveStyleProps, type StyleBlock } from './resolveStyleProps'

const classesByTheme = new WeakMap<Theme, Map<string, string>>()
let classCount = 0
let sheet: CSSStyleSheet | undefined

/** The class that draws these style properties. It is made once per set of values. */
export function styleClass(styles: GivenStyles, theme: Theme) {
  const classes = classesByTheme.get(theme) ?? new Map<string, string>()
  let key = ''
  for (const [name, value] of styles) {
    // The text "1" and the table position 1 must not share a class.
    key += typeof value === 'string' ? `${name}=${value};` : `${name}:${JSON.stringify(value)};`
  }
  let className = classes.get(key)
  if (!className) {
    className = addClass(resolveStyleProps(styles, theme))
    classesByTheme.set(theme, classes.set(key, className))
  }
  return className
}

function addClass(blocks: StyleBlock[]) {
  const className = `look-${classCount++}`
  sheet ??= createSheet()
  for (const { from, declarations } of blocks) {
    const parent = from
      ? addRule<CSSMediaRule>(sheet, `@media screen and (min-width: ${from})`)
      : sheet
    // Written into the rule, where no value can throw or reach another selector.
    addRule<CSSStyleRule>(parent, `.${className}`).style.cssText = declarations
  }
  return className
}

function addRule<Rule extends CSSRule>(parent: CSSStyleSheet | CSSMediaRule, heading: string) {
  return parent.cssRules[parent.insertRule(`${heading} {}`, parent.cssRules.length)] as Rule
}

/** Before the engine's sheet, so that an element's style rules win over its style properties. */
function createSheet() {
  const element = document.createElement('style')
  document.head.insertBefore(element, document.head.querySelector('style[data-styled]'))
  return element.sheet as CSSStyleSheet
}
