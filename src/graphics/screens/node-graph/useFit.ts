import { useReactFlow, type Viewport } from '@xyflow/react'
import { createContext, useCallback, useEffect, useEffectEvent, useRef } from 'react'
import { useDimensions } from '@/design/foundation/hooks/useDimensions'
import { isDeepEqual } from '@/lib/equality'

/** The top leaves room for the controls, which would cover labels. */
const FIT = { padding: { top: '60px', x: '12px', bottom: '12px' }, maxZoom: 2 } as const
/** Longer than a double click, whose first half opens the panel and must not move the label. */
const REFIT_PAUSE_MS = 400

export const FitContext = createContext(() => {})

/** With `followsSize`, a drawing stays fitted to the element of `ref` until the user moves it. */
export function useFit(followsSize: boolean) {
  const { fitView, getViewport } = useReactFlow()
  const { ref, width, height } = useDimensions()
  const fitted = useRef<Viewport>(undefined)

  const fit = useCallback(() => {
    void fitView(FIT).then(() => {
      fitted.current = getViewport()
    })
  }, [fitView, getViewport])

  const refit = useEffectEvent(() => isDeepEqual(fitted.current, getViewport()) && fit())
  useEffect(() => {
    if (!followsSize || !width || !height) return
    const timer = setTimeout(refit, REFIT_PAUSE_MS)
    return () => clearTimeout(timer)
  }, [followsSize, width, height])

  return { ref, fit }
}
