import { Article, Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import { spacingPx } from '../../foundation/theme/theme'

/** The scrolling area of a page. With `hasMenu` it leaves room for a command bar at its top. */
export const PageContainer = styled(Article).attrs<{ hasMenu?: boolean; isFullPage?: boolean }>(
  ({ theme, hasMenu, isFullPage }) => ({
    display: 'block',
    boxSizing: 'border-box',
    width: '100%',
    height: '100%',
    overflow: 'auto',
    pt: hasMenu ? `${theme.shape.commandBarHeight}px` : isFullPage ? 0 : spacingPx(theme).xlg,
  }),
)``

export const ColumnPageContainer = styled(PageContainer).attrs<{ noBackground?: boolean }>(
  ({ theme, noBackground }) => ({
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'stretch',
    justifyContent: 'flex-start',
    pt: 0,
    bg: noBackground ? 'transparent' : theme.palette.common.white,
  }),
)``

/** The rest of a page's column, for a long table. Where only its header would fit, the page scrolls. */
export const TableArea = styled(Div).attrs(() => ({
  position: 'relative',
  flex: '1 1 0',
  minHeight: 200,
}))``
