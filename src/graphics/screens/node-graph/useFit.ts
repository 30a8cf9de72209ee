import { useReactFlow, type Viewport } from '@xyflow/react'
import { type RefObject, useEffect, useEffectEvent, useReducer, useRef } from 'react'
import { useDimensions } from '@/design/foundation/hooks/useDimensions'
import { isDeepEqual } from '@/lib/equality'
import { refitInPeace } from '../../core/refitInPeace'
import { type CanvasNode, sizeOf } from './canvasNodes'

/** The top leaves room for the controls, which would cover labels. */
const FIT = { padding: { top: '60px', x: '12px', bottom: '12px' }, maxZoom: 2 } as const
const SHIFT = { duration: 200 }
const PANEL_GAP = 12

interface FitOptions {
  /** The drawing stays fitted to the element until the user moves it. */
  followsSize: boolean
  /** The label that an open panel tells of. */
  besidePanel?: CanvasNode
}

/** Fits the drawing, and shifts one that is not fitted while a panel would cover the chosen label. */
export function useFit(ref: RefObject<Element | null>, { followsSize, besidePanel }: FitOptions) {
  const { fitView, getViewport, setViewport } = useReactFlow()
  const { width, height } = useDimensions({ ref })
  const fitted = useRef<Viewport>(undefined)
  const shifted = useRef<{ from: Viewport; to: Viewport }>(undefined)

  // In an effect, when the nodes of the same change have reached the canvas.
  const [wishes, fit] = useReducer((count: number) => count + 1, 0)
  const fitNow = useEffectEvent(async () => {
    await fitView(FIT)
    fitted.current = getViewport()
  })
  useEffect(() => {
    if (wishes > 0) void fitNow()
  }, [wishes])

  async function makeRoom(present: Viewport) {
    const last = shifted.current
    const from = last && isDeepEqual(last.to, present) ? last.from : present
    const covered = besidePanel ? rightEdgeOf(besidePanel, from) + PANEL_GAP - width : 0
    if (covered <= 0 && from === present) return
    await setViewport({ ...from, x: from.x - Math.max(0, covered) }, SHIFT)
    shifted.current = { from, to: getViewport() }
  }

  const adapt = useEffectEvent((before: Viewport) => {
    const present = getViewport()
    if (followsSize && isDeepEqual(fitted.current, present)) fit()
    // Otherwise a double click is zooming to the label.
    else if (isDeepEqual(before, present)) void makeRoom(present)
  })
  useEffect(() => {
    if (!width || !height) return
    const before = getViewport()
    return refitInPeace(() => adapt(before))
  }, [width, height, getViewport])

  return fit
}

function rightEdgeOf(node: CanvasNode, { x, zoom }: Viewport) {
  return x + (node.position.x + sizeOf(node).width) * zoom
}
