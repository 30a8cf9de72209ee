import type { ReactNode } from 'react'
import { Div } from '@/design/foundation/styling/primitives'

interface FillingFrameProps {
  /** In less room than this the content scrolls sideways. */
  minWidth: number
  children: ReactNode
}

/** Takes what a flex column leaves. */
export function FillingFrame({ minWidth, children }: FillingFrameProps) {
  return (
    <Div position="relative" flex="1 1 auto" minHeight={220}>
      <div style={{ position: 'absolute', inset: 0, overflow: 'auto hidden' }}>
        <div style={{ minWidth, height: '100%' }}>{children}</div>
      </div>
    </Div>
  )
}
