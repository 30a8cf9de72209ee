/*
 * Places toolbar, canvas and side panels, and decides which of them show, by screen size, mode,
 * selection and error. The canvas element stays mounted throughout, because the diagram draws into
 * its ref; the parameter table, the spinner and the error message share its box. The flags worked
 * out before the markup settle the panels and the list, and build on each other in order.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { ContentError } from '@/design/components/page-state/ContentError'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { LiveValuesStatus } from '../../core/LiveValuesStatus'
import { useGraphicViewer } from '../../core/viewer/GraphicViewerProvider'
import { PARAMETER_KEY, useViewerSelection } from '../../core/viewer/useViewerSelection'
import { OPENING_PANEL } from '../../core/viewer/viewerBoxes'
import { ParameterTable } from '../node-graph/ParameterTable'
import { useViewPointDevices } from '../viewer/usePointDevices'
import type { Diagram } from './useDiagram'
import type { LiveLabels } from './useLiveLabels'

interface GraphicViewerLayoutProps {
  diagram: Diagram
  /** The draw editor has none. */
  live?: LiveLabels
  toolbar: ReactNode
  /** Only while it is open. */
  leftPanel?: ReactNode
  panel: ReactNode
}

/**
 * The diagram canvas under its toolbar and between its panels. On a phone the details take its place,
 * but an editor's panel lies below it, since points and shapes are dragged from there.
 */
export function GraphicViewerLayout(props: GraphicViewerLayoutProps) {
  const { diagram, live, toolbar, leftPanel, panel } = props
  const { t } = useTranslation()
  const { panelOpen } = useGraphicViewer()
  const isPhone = useIsExtraSmall()
  // Without live values there is nothing to list, so the selection is then ignored and the canvas
  // stays in view.
  const isList = useViewerSelection().selection === PARAMETER_KEY && live !== undefined
  const hasLeft = Boolean(leftPanel) && !diagram.hasError
  // On a phone there is room for one panel, and the left one wins: with both open, the right one
  // shows once the left is closed. The list hides the right panel at any screen size.
  const hasRight = panelOpen && !isList && !diagram.hasError && !(isPhone && hasLeft)
  // The pane then gets order -1, which puts it above a left panel that comes before it in the
  // markup.
  const isStacked = isPhone && diagram.isEditMode
  // Example: on a phone outside edit mode, with the right panel open and no left one, `hasRight`
  // is true and `isStacked` false, so the panel takes the full width and the pane is hidden.
  const isCovered = isPhone && hasRight && !isStacked
  // In a phone's editor a panel gets 100% by 50% and the canvas pane the remaining height. On
  // wider screens the left panel is 250 wide and the right one 300, both as high as the row.
  const panelSize = (width: number) => ({
    width: isPhone ? '100%' : width,
    height: isStacked ? '50%' : undefined,
  })

  return (
    <Div display="flex" flexDirection="column" height="100%" minHeight={0}>
      {/* Above the panels too: on a phone one of them shows a value in the canvas's place. */}
      {live && <LiveValuesStatus values={live.values} />}
      <Div
        display="flex"
        flexDirection={isStacked ? 'column' : 'row'}
        flex={1}
        minHeight={0}
        overflow="hidden"
      >
        {hasLeft && <Panel {...panelSize(250)}>{leftPanel}</Panel>}
        <Pane order={isStacked && -1} style={isCovered ? HIDDEN : undefined}>
          {!diagram.hasError && toolbar}
          <Div position="relative" flex={1} minHeight={0}>
            <Fill
              elRef={diagram.containerRef}
              testId="diagram-canvas"
              style={isList || !diagram.graph ? HIDDEN : undefined}
            />
            {isList && !diagram.hasError && (
              <Fill>
                <CanvasParameterTable {...live} />
              </Fill>
            )}
            {diagram.hasError && <ContentError title={t('t951')} message={t('t4916')} />}
            {!diagram.graph && !diagram.hasError && <SpinnerOverlay />}
          </Div>
        </Pane>
        {hasRight && <Panel {...panelSize(300)}>{panel}</Panel>}
      </Div>
    </Div>
  )
}

/**
 * A component of its own, so that the hook which looks up the places runs only while the list is
 * shown.
 */
function CanvasParameterTable({ ids, values }: LiveLabels) {
  return <ParameterTable isDiagram {...{ ids, values }} places={useViewPointDevices(ids)} />
}

// Not taken out of the layout: the canvas goes on measuring its labels.
const HIDDEN = { opacity: 0, visibility: 'hidden' } as const

const Pane = styled(Div)`
  display: flex;
  flex: 1;
  flex-direction: column;
  min-width: 0;
  min-height: 0;
  overflow: hidden;
  background: ${({ theme }) => theme.palette.common.white};
  box-shadow: inset 0 0 2px rgb(0 0 0 / 10%);
`

/**
 * Fills the relatively positioned box around it, so the canvas and the list lie over each other
 * instead of dividing the space.
 */
const Fill = styled(Div)`
  position: absolute;
  inset: 0;
`

/**
 * With `flex: none` a panel keeps its given size, and it is the canvas pane that gives way.
 */
const Panel = styled(Div)`
  position: relative;
  z-index: 2;
  flex: none;
  background: ${({ theme }) => theme.palette.common.white};
  box-shadow: ${({ theme }) => theme.shadows[10]};
  ${OPENING_PANEL}
`
