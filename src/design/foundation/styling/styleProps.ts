/** A number is a position in the property's table where it has one, else a length in pixels. */
type SingleValue = string | number | false | null | undefined

/** One value, or one for every width followed by one from each breakpoint up. */
export type StyleValue = SingleValue | readonly SingleValue[]

/**
 * Without an argument this takes the names of the widest list. `ElementProps` passes a narrower
 * union instead, so that an element accepts only the style names it was made with.
 */
export type StyleProps<Name extends string = SystemPropName> = { [Key in Name]?: StyleValue }

/**
 * Each list is `as const`, which keeps its names literal; without that, this union would widen to
 * `string` and misspelt names would compile.
 */
export type SystemPropName = (typeof systemProps)[number]

/** The `styles` property of a widget: style properties laid over each named part. */
export type PartStyles<Part extends string = 'root'> = { [Key in Part]?: StyleProps }

/**
 * The order of names in a list carries no weight. `StyledElement` walks the properties in the
 * order they were merged, so `px={[1, 2]} pl={0}` ends with no left padding because `pl` came
 * later.
 */
export const space = [
  'margin',
  'marginTop',
  'marginRight',
  'marginBottom',
  'marginLeft',
  'marginX',
  'marginY',
  'm',
  'mt',
  'mr',
  'mb',
  'ml',
  'mx',
  'my',
  'padding',
  'paddingTop',
  'paddingRight',
  'paddingBottom',
  'paddingLeft',
  'paddingX',
  'paddingY',
  'p',
  'pt',
  'pr',
  'pb',
  'pl',
  'px',
  'py',
] as const

/**
 * `color` and `opacity` can be attributes as well. A single value makes a class and also stays an
 * attribute where `isAttributeOf` admits it; an array makes only the class.
 */
export const color = ['color', 'backgroundColor', 'bg', 'opacity'] as const

export const layout = [
  'width',
  'height',
  'minWidth',
  'maxWidth',
  'minHeight',
  'maxHeight',
  'size',
  'display',
  'verticalAlign',
  'overflow',
  'overflowX',
  'overflowY',
] as const

export const typography = [
  'fontFamily',
  'fontSize',
  'fontWeight',
  'lineHeight',
  'letterSpacing',
  'textAlign',
  'fontStyle',
] as const

export const flexbox = [
  'alignItems',
  'alignContent',
  'justifyItems',
  'justifyContent',
  'flexWrap',
  'flexDirection',
  'flex',
  'flexGrow',
  'flexShrink',
  'flexBasis',
  'justifySelf',
  'alignSelf',
  'order',
] as const

export const border = [
  'border',
  'borderWidth',
  'borderStyle',
  'borderColor',
  'borderRadius',
  'borderTop',
  'borderTopWidth',
  'borderTopStyle',
  'borderTopColor',
  'borderRight',
  'borderRightWidth',
  'borderRightStyle',
  'borderRightColor',
  'borderBottom',
  'borderBottomWidth',
  'borderBottomStyle',
  'borderBottomColor',
  'borderLeft',
  'borderLeftWidth',
  'borderLeftStyle',
  'borderLeftColor',
  'borderTopLeftRadius',
  'borderTopRightRadius',
  'borderBottomLeftRadius',
  'borderBottomRightRadius',
] as const

/**
 * None of the sets below spreads this list, so `SystemPropName` and a plain `StyleProps` lack
 * these names, although `bg` comes in through `color`.
 */
export const background = [
  'background',
  'backgroundImage',
  'backgroundSize',
  'backgroundPosition',
  'backgroundRepeat',
  'bgImage',
  'bgSize',
  'bgPosition',
  'bgRepeat',
] as const

export const position = ['position', 'zIndex', 'top', 'right', 'bottom', 'left'] as const

export const shadow = ['boxShadow', 'textShadow'] as const

// Each set holds the one before it.
export const formProps = [...position, ...layout, ...flexbox, ...color, ...space] as const
export const asideProps = [...formProps, ...typography, ...border] as const
export const articleProps = [
  ...asideProps,
  ...shadow,
  'float',
  'pointerEvents',
  'boxSizing',
  'visibility',
  'transition',
  'textOverflow',
  'textDecoration',
  'outline',
] as const
export const controlProps = [
  ...articleProps,
  'textTransform',
  'cursor',
  'whiteSpace',
  'wordWrap',
] as const
/**
 * `inset` joins only here and not in `position`, so an element made with `controlProps` treats it
 * as an ordinary property.
 */
export const systemProps = [
  ...controlProps,
  'wordBreak',
  'userSelect',
  'transform',
  'inset',
] as const
