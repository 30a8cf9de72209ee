import type { ReactNode } from 'react'
import { useDimensions } from '@/design/foundation/hooks/useDimensions'
import { Div } from '@/design/foundation/styling/primitives'

interface FillingFrameProps {
  /** In less room than this the content scrolls sideways. */
  minWidth: number
  children: (height: number) => ReactNode
}

/** Takes what a flex column leaves, for a table that has to be told its height. */
export function FillingFrame({ minWidth, children }: FillingFrameProps) {
  const { ref, height } = useDimensions()
  return (
    <Div position="relative" flex="1 1 auto" minHeight={220}>
      <div ref={ref} style={{ position: 'absolute', inset: 0, overflow: 'auto hidden' }}>
        <div style={{ minWidth }}>{height > 0 && children(height)}</div>
      </div>
    </Div>
  )
}
