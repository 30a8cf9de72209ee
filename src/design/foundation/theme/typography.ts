/**
 * Derives font sizes and text variants from a few settings. The sizes go through pxToRem, and the
 * settings are spread into the result so that callers find them beside the derived values.
 */
const DEFAULTS = {
  fontFamily: "'myriad-pro', sans-serif",
  htmlFontSize: 16,
  fontSize: 14,
  fontWeightRegular: 400,
  fontWeightBold: 600,
  fontWeightExtraBold: 800,
}

export function createTypography(options: Partial<typeof DEFAULTS> = {}) {
  const settings = { ...DEFAULTS, ...options }
  const { fontFamily, htmlFontSize, fontSize } = settings
  const { fontWeightRegular: regular, fontWeightBold: bold } = settings

  // A fontSize of 14 is neutral: 24 px then gives 24 / 16 = 1.5rem. A fontSize of 28 would double
  // the result.
  const pxToRem = (pixels: number) => `${(pixels / htmlFontSize) * (fontSize / 14)}rem`
  // The tracking is divided by the root size and rounded to five places, so 0.25 / 16 becomes
  // 0.01563em.
  const variant = (fontWeight: number, pixels: number, lineHeight: number, tracking: number) => ({
    fontFamily,
    fontWeight,
    lineHeight,
    fontSize: pxToRem(pixels),
    // The trackings were chosen for the default family and would distort another.
    ...(fontFamily === DEFAULTS.fontFamily && {
      letterSpacing: `${Math.round((tracking / htmlFontSize) * 1e5) / 1e5}em`,
    }),
  })

  return {
    pxToRem,
    fontSizeLarge: pxToRem(16),
    fontSizeBase: pxToRem(14),
    fontSizeSmall: pxToRem(12),
    fontSizeXSmall: pxToRem(10),
    lineHeightTitle: 1.6875,
    lineHeightBase: 1.5,
    lineHeightSmall: 1,
    h1: variant(regular, 64, 1.167, -1.5),
    h2: variant(regular, 48, 1.2, -0.5),
    h3: variant(regular, 32, 1.167, 0),
    h4: variant(regular, 24, 1.235, 0.25),
    h5: variant(regular, 18, 1.334, 0),
    h6: variant(bold, 16, 1.6, 0.15),
    button: variant(bold, 14, 1.75, 0.6),
    label: variant(regular, 14, 1.5, 0.4),
    ...settings,
  }
}
