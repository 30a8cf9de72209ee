/*
 * Builds the theme object that styled components read. createTheme gives the options to
 * buildTheme, which combines them with the defaults, and then merges unknown options and the
 * overrides over the result from left to right. The exported types follow from what buildTheme
 * returns, so a new token there needs no separate declaration. Two helpers turn a finished theme
 * back into plain numbers or pixel texts.
 */
import { colors } from './colors'
import { shadows } from './shadows'
import { createTypography } from './typography'

export type Theme = ReturnType<typeof buildTheme>
export type Palette = Theme['palette']
export type Typography = Theme['typography']
export type Spacing = Theme['spacing']
export type Shape = Theme['shape']
export type ZIndex = Theme['zIndex']
export type SpacingStep = Exclude<keyof Spacing, 'baseUnit' | 'spacingUnit'>
export type SizeClass = keyof typeof BREAKPOINTS

interface ThemeOptions {
  palette?: Partial<typeof palette>
  spacing?: Parameters<typeof createSpacing>[0]
  typography?: Parameters<typeof createTypography>[0]
  grid?: { gridSize?: number; gutterWidth?: number; outerMargin?: number }
  breakpoints?: string[] | Partial<typeof BREAKPOINTS>
  /**
   * Keys not listed above are not used by buildTheme; createTheme merges them over the finished
   * theme.
   */
  [further: string]: unknown
}

const BREAKPOINTS = { xs: 499, sm: 768, md: 992, lg: 1200 }

/**
 * Takes blueGrey out of the ramps, so the palette has no entry of that name.
 */
const { blueGrey: _, ...ramps } = colors

const palette = {
  ...ramps,
  brand: { light: colors.red[100], main: colors.deepRed[100] },
  primary: { main: colors.black[100] },
  secondary: { main: colors.grey[100] },
  success: { main: colors.green[100] },
  info: { main: colors.blue[100] },
  error: { main: colors.red[100] },
  warning: { main: colors.amber[100] },
  text: { primary: colors.black[100], secondary: colors.grey[100], disabled: colors.black[40] },
  divider: colors.black[20],
  action: {
    active: colors.blue[100],
    activeBorder: colors.black[20],
    hover: colors.black[10],
    hoverBorder: colors.black[40],
    hoverOpacity: 0.8,
    disabled: colors.black[40],
    disabledBackground: colors.grey[20],
    disabledOpacity: 0.5,
  },
  defrost: { main: colors.yellow[100] },
  tonalOffset: 0.2,
}

/**
 * Has to stand below BREAKPOINTS and palette: createTheme reads both while the module loads and
 * would throw if they were not yet initialised.
 */
export const defaultTheme = createTheme()

export function createTheme(options: ThemeOptions = {}, ...overrides: object[]): Theme {
  const { palette, spacing, typography, grid, breakpoints, ...further } = options
  // The options named above were already used by buildTheme, so only the remaining ones are
  // merged. A further shape of { tabsHeight: 40 } changes that one measure and keeps the others.
  return [further, ...overrides].reduce<Theme>(mergeDeep, buildTheme(options))
}

/** The theme's first four breakpoints as numbers, by the name of their size class. */
export function breakpointWidths(theme: Theme): Record<SizeClass, number> {
  // Parsing drops the unit, so 499px becomes 499. Entries after the fourth are ignored, and a list
  // with fewer leaves the missing classes at 0.
  const [xs = 0, sm = 0, md = 0, lg = 0] = theme.breakpoints.map(Number.parseFloat)
  return { xs, sm, md, lg }
}

/** The spacing steps as pixel texts: a bare number in a style property is a table position. */
export function spacingPx({ spacing }: Theme): Record<SpacingStep, string> {
  const { xxs, xs, sm, md, lg, xlg, xxlg } = spacing
  return {
    xxs: `${xxs}px`,
    xs: `${xs}px`,
    sm: `${sm}px`,
    md: `${md}px`,
    lg: `${lg}px`,
    xlg: `${xlg}px`,
    xxlg: `${xxlg}px`,
  }
}

/**
 * A palette option replaces whole entries, so a text option has to bring secondary and disabled
 * along with primary. The same record given to createTheme as an override is merged field by
 * field.
 */
function buildTheme(options: ThemeOptions) {
  const spacing = createSpacing(options.spacing)
  return {
    breakpoints: createBreakpoints(options.breakpoints),
    palette: { ...palette, ...options.palette },
    shadows,
    typography: createTypography(options.typography),
    spacing,
    shape: {
      borderRadius: 2,
      inputHeight: 50,
      inputHeightSmall: 42,
      headerTopHeight: 60,
      headerBottomHeight: 50,
      commandBarHeight: 50,
      tabsHeight: 50,
    },
    zIndex: {
      multiSwitcher: 1,
      selectInput: 2,
      commandBar: 3,
      header: 4,
      modal: 5,
      selectMenu: 11,
    },
    grid: { gridSize: 12, gutterWidth: spacing.xs, outerMargin: spacing.md, ...options.grid },
  }
}

function createBreakpoints(given: ThemeOptions['breakpoints']) {
  const toTexts = (widths: object) => Object.values(widths).map((width) => `${width}px`)
  // A list is appended to the default widths, while a record changes them by name: { md: 1000 }
  // gives 499px, 768px, 1000px and 1200px.
  if (Array.isArray(given)) return [...toTexts(BREAKPOINTS), ...given]
  return toTexts({ ...BREAKPOINTS, ...given })
}

function createSpacing({ baseUnit = 16, spacingUnit = 4, ...further } = {}) {
  // The base unit is the md step. With 16 and 4, xxs is 16 - 12 = 4 and xxlg is 16 + 12 = 28.
  const step = (position: number) => baseUnit + position * spacingUnit
  return {
    baseUnit,
    spacingUnit,
    xxs: step(-3),
    xs: step(-2),
    sm: step(-1),
    md: step(0),
    lg: step(1),
    xlg: step(2),
    xxlg: step(3),
    ...further,
  }
}

function mergeDeep<Target extends object>(target: Target, source: object): Target {
  const merged = { ...target } as Record<string, unknown>
  for (const [name, value] of Object.entries(source)) {
    const present = merged[name]
    // Two plain records are merged; in any other case the new value replaces the old one, even
    // when it is undefined. Each level is copied before it is written, so the target stays as it
    // was.
    merged[name] = isRecord(present) && isRecord(value) ? mergeDeep(present, value) : value
  }
  return merged as Target
}

function isRecord(value: unknown): value is object {
  // A null also has the type 'object', but the optional access makes its constructor undefined.
  // Lists fail the test because their constructor is Array.
  return typeof value === 'object' && value?.constructor === Object
}
