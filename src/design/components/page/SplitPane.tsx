import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'

export const SplitPane = styled(Div).attrs(() => ({
  display: 'flex',
  flexDirection: 'row',
  flex: 1,
  width: '100%',
  height: '100%',
  overflow: 'hidden',
  userSelect: 'text',
}))``

/** Keeps the size that its style properties give it. */
export const Pane = styled(Div).attrs(() => ({ position: 'relative', flex: '0 0 auto' }))``
