import { Span } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'

/** Lies in the lower right corner of a save button. */
export const UnsavedChangesDot = styled(Span).attrs(() => ({ testId: 'unsaved-changes-dot' }))`
  position: absolute;
  right: 2px;
  bottom: 2px;
  width: 8px;
  height: 8px;
  border-radius: 50%;
  background: ${({ theme }) => theme.palette.warning.main};
  box-shadow: 0 0 0 1px ${({ theme }) => theme.palette.common.white};
`
