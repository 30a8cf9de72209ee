import { breakpointWidths, type SizeClass, type Theme } from '../theme/theme'

/** Each class reaches up to its breakpoint, the breakpoint itself included. */
export function breakpointForWidth(width: number, theme: Theme): SizeClass {
  const widths = breakpointWidths(theme)
  return (['xs', 'sm', 'md'] as const).find((size) => width <= widths[size]) ?? 'lg'
}
