import type { Theme } from '../../foundation/theme/theme'
import type { AccordionSectionStyles } from './AccordionSection'

export const EXPANDER_COLORS = {
  bgColor: '#59606A',
  contentBg: '#FAFAFA',
  contentTextColor: '#313131',
  textColor: '#000000',
  /** A white header, for callers to put in place of `bgColor`. */
  specialBg: '#FFFFFF',
}

/** The styles of an accordion section with a dark header. */
export function getExpanderStyles(theme: Theme) {
  const { bgColor, contentBg, contentTextColor, textColor: color } = EXPANDER_COLORS
  return {
    root: { color },
    sectionContent: {
      bg: contentBg,
      color: contentTextColor,
      borderTop: `1px solid ${theme.palette.divider}`,
      p: '0 !important',
    },
    header: {
      // Black is hard to read on this grey. A caller's own `root` brings it back.
      root: { color: theme.palette.common.white, bg: `${bgColor} !important` },
      expander: { wrapper: { color: 'inherit' } },
      title: { text: { color: 'inherit' } },
    },
  } satisfies AccordionSectionStyles
}
