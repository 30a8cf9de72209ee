import { defaultTheme } from '@/design/foundation/theme/theme'

const { palette } = defaultTheme

export const PDF_COLORS = {
  text: palette.text.primary,
  secondaryText: palette.text.secondary,
  info: palette.info.main,
  paleFill: palette.grey[10],
  rule: '#dbe3e6',
}

export const PDF_RULE = `1pt solid ${PDF_COLORS.rule}`

/** Of an hour in defrost, on the screen too. */
export const DEFROST_FILL = '#FFFF00'
