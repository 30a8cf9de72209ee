import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'

export const SMALL_DIALOG = { content: { width: 'min(400px, 100%)' } }

/** A sign with its text under it: the body of the dialogs that lie over a wizard. */
export const DialogMessage = styled(Div)`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  text-align: center;
`
