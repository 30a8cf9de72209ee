/*
 * Lays out rows of columns with flexbox, sized separately for each size class of the screen.
 * Columns carry half of the space between them as padding on either side, rows pull outwards by
 * the same amount, and the container's padding makes up for that. Spans and offsets become
 * percentages of the theme's column count, each wrapped in the media query of its size class.
 */
import { GRID_SIZE_CLASSES, gridMediaQueries } from '../styling/mediaQueries'
import { Div, type DivProps } from '../styling/primitives'
import { styled } from '../styling/styled'
import type { PartStyles } from '../styling/styleProps'
import type { SizeClass, SpacingStep, Theme } from '../theme/theme'

interface Gutter {
  /**
   * A row and its columns need the same step, or the row's negative margin no longer matches their
   * padding. Without one the theme's gutter applies.
   */
  spacingSize?: SpacingStep
}

/** A number of grid columns, true to share the free space, false to hide. */
type Span = number | boolean | null
type ColumnSizes = { [Size in SizeClass]?: Span } & {
  [Size in SizeClass as `${Size}Offset`]?: number
}

/** Gives back the room that the negative margins of the rows inside it take. */
export const GridContainer = styled(Div).attrs(({ theme }) => ({
  boxSizing: 'border-box',
  px: gutterOf({ theme }),
}))``

/**
 * Direct props come after `styles.root` and win over it.
 */
export function Row({ styles, ...props }: DivProps & Gutter & { styles?: PartStyles }) {
  return <RowDiv {...styles?.root} {...props} />
}

export const Col = styled(Div).attrs<Gutter & ColumnSizes>((props) => ({
  boxSizing: 'border-box',
  flex: '0 0 auto',
  px: gutterOf(props),
}))`
  ${spanRules}
  ${offsetRules}
`

const RowDiv = styled(Div).attrs<Gutter>((props) => ({
  boxSizing: 'border-box',
  display: 'flex',
  flex: '0 1 auto',
  flexWrap: 'wrap',
  mx: `-${gutterOf(props)}`,
}))``
RowDiv.displayName = 'RowDiv'

function gutterOf({ theme, spacingSize }: Gutter & { theme: Theme }) {
  return `${spacingSize ? theme.spacing[spacingSize] : theme.grid.gutterWidth}px`
}

/**
 * Follows the order of `GRID_SIZE_CLASSES`, not that of the props. An undefined size adds no rule,
 * whereas null and false hide the column.
 */
function spanRules({ theme, ...sizes }: ColumnSizes & { theme: Theme }) {
  return GRID_SIZE_CLASSES.filter((size) => sizes[size] !== undefined).map(
    (size) => gridMediaQueries(theme)[size]`${spanRule(sizes[size], theme)}`,
  )
}

/**
 * With 12 columns in the grid a span of 6 gives 50%. A fraction such as 1.5 is not taken as a
 * share; being truthy, it shares the free space like true. The visible cases set `display` too, so
 * that they can undo a hiding rule of another size class.
 */
function spanRule(span: Span | undefined, theme: Theme) {
  if (typeof span === 'number' && Number.isInteger(span)) {
    const share = shareOf(span, theme)
    return `flex-basis: ${share}; max-width: ${share}; display: block;`
  }
  return span ? 'flex-grow: 1; flex-basis: 0; max-width: 100%; display: block;' : 'display: none;'
}

/** In the order in which the offsets were given: where several apply, the later one wins. */
function offsetRules({ theme, ...sizes }: ColumnSizes & { theme: Theme }) {
  // The entries hold all the other props of the column as well, so only names made of a size class
  // and "Offset" pass. An offset of 0 passes too and can cancel another one.
  return Object.entries(sizes).map(([name, offset]) => {
    const size = GRID_SIZE_CLASSES.find((candidate) => name === `${candidate}Offset`)
    if (!size || typeof offset !== 'number') return undefined
    return gridMediaQueries(theme)[size]`margin-left: ${shareOf(offset, theme)};`
  })
}

function shareOf(columns: number, theme: Theme) {
  return `${(100 * columns) / theme.grid.gridSize}%`
}
