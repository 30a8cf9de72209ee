/*
 * Builds the styled elements of a table and the class names by which its parts are found.
 * `TableRoot` styles what lies inside it through those names, while the cells, rows and paging bar
 * take their looks from the theme. The prefix is written in `tableClasses` and again in the
 * selectors of `TableRoot`, so both must change together.
 */
import { css } from 'styled-components'
import { innerFocusRing } from '../keyboard/focusRing'
import { Div, Td, Th, Tr } from '../styling/primitives'
import { styled } from '../styling/styled'
import { titleCutText } from '../text/titleCutText'
import { alpha } from '../theme/colors'
import { spacingPx } from '../theme/theme'
import { createTransition } from '../theme/transitions'

export const PAGING_BAR_HEIGHT = 50

/** The class list of one of the table's parts; callers may style the parts by these names. */
export function tableClasses(...names: (string | false | undefined)[]) {
  // Falsy names vanish, so conditions can be passed straight in: `'cell', false, 'cell-fix-left'`
  // gives `veltrona-table-cell veltrona-table-cell-fix-left`.
  return names.flatMap((name) => (name ? `veltrona-table-${name}` : [])).join(' ')
}

/**
 * One mouse handler on the root serves all cells, since the event bubbles. Borders stay separate
 * because collapsed ones do not travel with sticky cells. The shadow of the last fixed cell
 * reaches 1 px past its right edge (21 px spread less 20 px offset) plus the blur; the clipping
 * leaves 20 px free on that side and cuts off the rest.
 */
export const TableRoot = styled(Div).attrs(() => ({
  position: 'relative',
  overflow: 'auto',
  bg: 'white',
  onMouseOver: titleCutText,
}))`
  & .veltrona-table-container > table,
  & .veltrona-table-container > div > table {
    width: 100%;
    border-collapse: separate;
    border-spacing: 0;
    text-align: left;
  }

  & .veltrona-table-header {
    overflow: hidden;
  }

  & .veltrona-table-scroll {
    position: relative;
    overflow: auto;
    scrollbar-gutter: stable;
  }

  & .veltrona-table-placeholder > td {
    text-align: center;
    white-space: normal;
  }

  & .veltrona-table-row-expand-icon-cell {
    text-align: center;
  }

  & .veltrona-table-cell-ellipsis {
    overflow: hidden;
    white-space: nowrap;
    text-overflow: ellipsis;
  }

  & .veltrona-table-cell-fix-left {
    position: sticky;
    z-index: 1;
  }

  & .veltrona-table-cell-fix-left-last {
    clip-path: inset(0 -20px 0 0);
    transition: ${createTransition('box-shadow')};
  }

  & .veltrona-table-has-fix-left .veltrona-table-cell-fix-left-last {
    /* Spread far beyond the cell and cut off there, the cells' shadows join into one. */
    box-shadow: -20px 0 6px 21px ${alpha('#000000', 0.15)};
  }
`

export const TableHeaderCell = styled(Th).attrs(({ theme, onClick }) => ({
  position: 'relative',
  boxSizing: 'border-box',
  fontFamily: theme.typography.fontFamily,
  fontSize: theme.typography.fontSizeSmall,
  fontWeight: theme.typography.fontWeightRegular,
  p: spacingPx(theme).sm,
  color: theme.palette.text.secondary,
  borderBottom: `1px solid ${theme.palette.divider}`,
  textTransform: 'uppercase',
  whiteSpace: 'nowrap',
  textAlign: 'left',
  bg: theme.palette.common.white,
  transition: createTransition('background', { duration: 'shorter' }),
  cursor: onClick && 'pointer',
}))`
  ${innerFocusRing}
`

// Their roles are named, since in a table that is drawn in two parts the elements' own do not count.
export const TableBodyCell = styled(Td).attrs(({ theme }) => ({
  role: 'cell',
  boxSizing: 'border-box',
  fontFamily: theme.typography.fontFamily,
  fontSize: theme.typography.fontSizeBase,
  fontWeight: theme.typography.fontWeightRegular,
  color: theme.palette.text.primary,
  py: spacingPx(theme).xs,
  px: spacingPx(theme).sm,
  borderBottom: `1px solid ${theme.palette.divider}`,
  whiteSpace: 'nowrap',
  bg: theme.palette.common.white,
}))``

/**
 * The hover colour is set on the cells, not the row, because their own white background would
 * cover it. It appears only on rows that can be clicked.
 */
export const TableBodyRow = styled(Tr).attrs(() => ({ role: 'row' }))`
  ${innerFocusRing}

  &:last-child > td {
    border-bottom: none;
  }

  ${({ onClick, theme }) =>
    onClick &&
    css`
      &:hover > td {
        background: ${theme.palette.action.hover};
        cursor: pointer;
      }
    `}
`

/**
 * With `safe center`, content wider than the bar starts at the left edge; plain centring would
 * push its beginning out of reach of scrolling. The border counts within the 50 px because of
 * `border-box`.
 */
export const PagingBar = styled(Div).attrs(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'safe center',
  boxSizing: 'border-box',
  height: PAGING_BAR_HEIGHT,
  overflowX: 'auto',
  bg: theme.palette.common.white,
  borderTop: `1px solid ${theme.palette.divider}`,
}))``
