import type { Theme } from './theme'

/** Style properties for a widget that must not take its font from where it happens to stand. */
export function bodyText({ typography }: Theme) {
  return {
    fontFamily: typography.fontFamily,
    fontSize: typography.fontSizeBase,
    fontWeight: typography.fontWeightRegular,
    lineHeight: typography.lineHeightBase,
  }
}
