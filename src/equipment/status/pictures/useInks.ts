/*
 * Gives drawing components their colours from the current theme. As a hook, it must be called
 * during a render, and unconditionally.
 */
import { lighten } from '@/design/foundation/theme/colors'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { MEDIA, type Medium } from './media'

/** The theme's colours by their part in a picture. */
export function useInks() {
  const { palette } = useTheme()
  const colorOf = (medium: Medium) => MEDIA[medium].color(palette)
  return {
    line: palette.darkBlue[100],
    paper: palette.common.white,
    metal: palette.divergingColors.deepBlue[20],
    darkMetal: palette.divergingColors.deepBlue[40],
    paint: palette.divergingColors.deepBlue[60],
    colorOf,
    // Callers pass their own amount where the default does not suit, as the air in ducts does with
    // 0.85.
    tintOf: (medium: Medium, amount = 0.7) => lighten(colorOf(medium), amount),
  }
}
