import { css } from 'styled-components'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'

/** The dashboard's box, with the look of the grid's own elements. */
export const DashboardRoot = styled(Div).attrs(({ theme }) => ({ bg: theme.palette.common.bg }))`
  ${({ theme: { palette, spacing } }) => css`
    .react-grid-layout {
      position: relative;
      isolation: isolate;
      background: ${palette.common.bg};
      transition: height 200ms ease;
    }
    .react-grid-item {
      isolation: isolate;
      transition:
        left 200ms ease,
        top 200ms ease;
    }
    .react-grid-item.resizing {
      z-index: 1;
    }
    .react-grid-item.react-grid-placeholder {
      z-index: 2;
      background: ${palette.secondary.main};
      opacity: 0.5;
      transition: all 150ms;
    }
    .react-grid-item.react-draggable-dragging {
      z-index: 3;
      cursor: grabbing;
      transition: none;
    }

    .react-grid-item > .react-resizable-handle {
      position: absolute;
      right: 0;
      bottom: 0;
      width: 20px;
      height: 20px;
      color: ${palette.text.secondary};
      cursor: se-resize;

      &::after {
        content: '';
        position: absolute;
        right: ${spacing.xxs}px;
        bottom: ${spacing.xxs}px;
        border-bottom: ${spacing.xs}px solid;
        border-left: ${spacing.xs}px solid transparent;
      }
      &:hover,
      &:active {
        color: ${palette.text.primary};
      }
    }
    .react-resizable-hide > .react-resizable-handle {
      display: none;
    }
  `}
`
