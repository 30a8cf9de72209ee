import { ReactFlowProvider } from '@xyflow/react'
import { useMemo } from 'react'
import { createUuid } from '@/lib/uuid'
import { UnitsGuard } from '@/runtime/page/UnitsGuard'
import { useUnit } from '@/runtime/site/UnitProvider'
import { LoadState } from '@/unit/site/unitsState'
import { GraphicViewerProvider } from '../../core/viewer/GraphicViewerProvider'
import { CanvasBody } from './CanvasBody'
import type { NodeGraphCanvasProps } from './canvasProps'

/** One view as a picture with live labels, to watch or to edit. Loading and storing are the caller's. */
export function NodeGraphEditorCanvas(props: NodeGraphCanvasProps) {
  const { id, data, isLoading, isError } = props
  const { units, loadState, loadError } = useUnit()
  // biome-ignore lint/correctness/useExhaustiveDependencies: another drawing begins anew
  const opening = useMemo(createUuid, [id, data])

  // The units are loaded again when one rejoins the site, which must not cost the user's edits.
  const lacksUnits = units.length === 0
  const isFailed = isError || (lacksUnits && Boolean(loadError))
  return (
    <UnitsGuard
      isLoading={!isFailed && (isLoading || (lacksUnits && loadState !== LoadState.DONE))}
      isFailed={isFailed}
      onRetry={() => location.reload()}
    >
      <ReactFlowProvider key={opening}>
        <GraphicViewerProvider>
          <CanvasBody {...props} />
        </GraphicViewerProvider>
      </ReactFlowProvider>
    </UnitsGuard>
  )
}
