import { styled } from '@/design/foundation/styling/styled'
import {
  OPENING_PANEL,
  ViewerControlLabel,
  ViewerControlsContainer,
} from '../../core/viewer/viewerBoxes'
import { STALE_NODE_CLASS } from './canvasNodes'

/** Isolated, so that the canvas's high layers stay below the header and its menus. */
export const Frame = styled('div')`
  isolation: isolate;
  display: flex;
  flex-direction: column;
  height: 100%;
  overflow: hidden;
  background: ${({ theme }) => theme.palette.common.white};
`

export const Row = styled('div')`
  position: relative;
  display: flex;
  flex: 1;
  min-height: 0;
`

export const Area = styled('div')`
  position: relative;
  flex: 1;
  min-width: 0;
`

export const Layer = styled('div')`
  position: absolute;
  inset: 0;
  &[inert] {
    opacity: 0;
  }
  /* Around the label's own box, which may be larger than the size that the user gave it. */
  .${STALE_NODE_CLASS} > :last-child {
    outline: 3px dashed ${({ theme }) => theme.palette.warning.main};
    font-style: italic;
  }
  .react-flow__node:focus-visible {
    outline: none;
  }
  .react-flow__node:focus-visible > :last-child {
    outline: 2px solid ${({ theme }) => theme.palette.info.main};
    outline-offset: 2px;
  }
`

/** Leaves room for the corner's controls. */
export const ListLayer = styled('div')`
  position: absolute;
  inset: 62px 0 0;
`

/** It leaves room for the bar in the other corner. */
export const Corner = styled(ViewerControlsContainer)`
  max-width: calc(100% - 260px);
`

export const Title = styled(ViewerControlLabel)`
  overflow: hidden;
  line-height: 30px;
  text-overflow: ellipsis;
  white-space: nowrap;
`

export const SidePanel = styled('div')<{ $width: number }>`
  position: relative;
  z-index: 6;
  display: flex;
  flex: none;
  flex-direction: column;
  width: ${({ $width }) => $width}px;
  background: ${({ theme }) => theme.palette.common.white};
  box-shadow: ${({ theme }) => theme.shadows[10]};
  ${OPENING_PANEL}
  @media (max-width: ${({ theme }) => theme.breakpoints[0]}) {
    position: absolute;
    inset: 0;
    width: auto;
  }
`
