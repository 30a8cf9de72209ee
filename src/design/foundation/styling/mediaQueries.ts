import { css, type Interpolation } from 'styled-components'
import { breakpointWidths, type SizeClass, type Theme } from '../theme/theme'

/** Narrowest first, so that the rules of wider classes come later and win. */
export const GRID_SIZE_CLASSES: SizeClass[] = ['xs', 'sm', 'md', 'lg']

export function mediaQuery(query: string) {
  return (strings: TemplateStringsArray, ...values: Interpolation<object>[]) => css`
    @media ${query} {
      ${css(strings, ...values)}
    }
  `
}

/** Its `xs` is "at most 0 px" and never applies: for phones use `mediaExtraSmall`. */
export function mediaMaxWidth(theme: Theme) {
  return bySizeClass(theme, (width) => `(max-width: ${width}px)`)
}

export function mediaMinWidth(theme: Theme) {
  return bySizeClass(theme, (width) => `(min-width: ${width}px)`)
}

export function gridMediaQueries(theme: Theme) {
  return bySizeClass(theme, (width) => `only screen and (min-width: ${width}px)`)
}

export function mediaExtraSmall(theme: Theme) {
  return mediaQuery(`(max-width: ${theme.breakpoints[0]})`)
}

function bySizeClass(theme: Theme, query: (width: number) => string) {
  const { sm, md, lg } = breakpointWidths(theme)
  return {
    xs: mediaQuery(query(0)),
    sm: mediaQuery(query(sm)),
    md: mediaQuery(query(md)),
    lg: mediaQuery(query(lg)),
  }
}
