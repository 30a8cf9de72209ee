/*
 * Draws the row box of a tree and the toggle that stands in it. `TreeViewItemRow` turns the
 * selection into `aria-current` and a font weight, then hands everything else to `RowBox`, which
 * holds the layout and the hover and focus look. The toggle takes its indent and visibility from
 * the item's depth and nested items.
 */
import { Div, type DivProps } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { darken } from '../../foundation/theme/colors'
import { spacingPx } from '../../foundation/theme/theme'
import { createTransition } from '../../foundation/theme/transitions'

interface TreeViewItemRowProps extends DivProps {
  isRowSelected?: boolean
  showCheckBox?: boolean
  dataComponent?: string
}

/** The row box of the tree view, for templates that want to look like a built-in row. */
export function TreeViewItemRow({
  isRowSelected,
  showCheckBox,
  dataComponent,
  ...props
}: TreeViewItemRowProps) {
  // With check boxes shown, a selected row keeps weight 400. The caller's props are spread last,
  // so they can replace the weight and the aria attribute.
  return (
    <RowBox
      data-component={dataComponent}
      aria-current={isRowSelected || undefined}
      fontWeight={isRowSelected && !showCheckBox ? 700 : 400}
      {...props}
    />
  )
}

const RowBox = styled(Div).attrs(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  boxSizing: 'border-box',
  minHeight: 38,
  p: spacingPx(theme).xs,
  color: theme.palette.primary.main,
  textDecoration: 'none',
  outline: 'none',
}))`
  &:hover,
  &:focus-visible {
    background-color: ${({ theme }) => theme.palette.action.hover};
  }
  &:focus-visible {
    box-shadow: inset 2px 0 ${({ theme }) => theme.palette.primary.main};
  }
`

/**
 * `level` sets the left margin: 2 gives twice `theme.spacing.lg` pixels, and a missing one gives
 * none.
 */
interface ToggleLook {
  hasNestedItems?: boolean
  isRowSelected?: boolean
  level?: number
}

/** Without nested items it keeps its place, unseen, so that the labels line up. */
export const TreeViewItemToggle = styled(Div).attrs<ToggleLook>(
  ({ theme, level = 0, hasNestedItems }) => ({
    display: 'flex',
    ml: `${level * theme.spacing.lg}px`,
    p: spacingPx(theme).xxs,
    color: theme.palette.text.secondary,
    borderRadius: theme.shape.borderRadius,
    outline: 'none',
    visibility: !hasNestedItems && 'hidden',
    transition: createTransition(['color', 'background-color'], { duration: 'shorter' }),
  }),
)`
  &:hover,
  &:focus {
    color: ${({ theme }) => theme.palette.text.primary};
    background-color: ${({ theme, isRowSelected }) =>
      darken(theme.palette.action.hover, isRowSelected ? 0.075 : 0)};
  }
`
