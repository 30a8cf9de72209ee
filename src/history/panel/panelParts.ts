import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { styled } from '@/design/foundation/styling/styled'

export const ROW_TEXT = {
  overflow: 'hidden',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
} as const

/** The part of a row that folds and unfolds what is under it. */
export const FoldButton = styled('button')`
  display: flex;
  flex: 1;
  align-items: center;
  align-self: stretch;
  gap: ${({ theme }) => theme.spacing.xs}px;
  min-width: 0;
  padding: 0 ${({ theme }) => theme.spacing.xs}px;
  border: none;
  background: none;
  color: inherit;
  font: inherit;
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
  text-align: left;
  cursor: pointer;
  ${innerFocusRing}
`
