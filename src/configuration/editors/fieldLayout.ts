/*
 * Grids for laying out the fields of a dialog, either stacked or in a line.
 */
import { styled } from '@/design/foundation/styling/styled'

/**
 * The zero minimum lets a wide field shrink instead of widening the dialog.
 */
export const FieldStack = styled('div')`
  display: grid;
  grid-template-columns: minmax(0, 1fr);
  gap: ${({ theme }) => theme.spacing.sm}px;
`

/** Fields of equal width, side by side. */
export const FieldLine = styled('div')`
  display: grid;
  grid-auto-flow: column;
  grid-auto-columns: minmax(0, 1fr);
  align-items: start;
  gap: ${({ theme }) => theme.spacing.xs}px;
`
