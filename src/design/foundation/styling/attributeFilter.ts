import { htmlNames, svgNames } from 'virtual:attribute-names'

const OPEN_ENDED_NAMES = /^([Dd][Aa][Tt][Aa]-|[Aa][Rr][Ii][Aa]-|x-|on[A-Z])/
const REACT_NAMES = ['children', 'ref', 'defaultValue', 'defaultChecked']

const decisions = { html: new Map<string, boolean>(), svg: new Map<string, boolean>() }

/** Whether a property is written to a drawn element of this kind. */
export function isAttributeOf(kind: string, name: string) {
  const decided = kind === 'svg' ? decisions.svg : decisions.html
  let passes = decided.get(name)
  if (passes === undefined) {
    passes = decide(name, kind === 'svg' ? [htmlNames, svgNames] : [htmlNames])
    decided.set(name, passes)
  }
  return passes
}

function decide(name: string, lists: string[][]) {
  if (OPEN_ENDED_NAMES.test(name) || REACT_NAMES.includes(name)) return true
  // Old presentational attributes that are style properties here.
  if (/^(border|borderColor|background|margin(Width|Height))$/.test(name)) return false
  return lists.some((names) => names.includes(name.toLowerCase()))
}
