import { colors, lighten } from '../../foundation/theme/colors'

const { yellow, turquoise, purple, magenta, darkBlue, amber, blue, red, green } = colors
const HUES = [yellow, turquoise, purple, magenta, darkBlue, amber, blue, red, green].map(
  (ramp) => ramp[100],
)
const PALETTE = [...HUES, ...HUES.map((hue) => lighten(hue, 0.5))]

/** The 18 series colours: nine hues, then their light tints. */
export function getChartPalette() {
  return PALETTE
}
