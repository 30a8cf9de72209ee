import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { Heading4 } from '@/design/foundation/text/Headings'

const GAP = 8
const COLUMN = 140

/** Cells side by side, which wrap where the window is narrow. */
export const FieldLine = styled(Div)`
  display: flex;
  flex-wrap: wrap;
  align-items: flex-start;
  gap: ${GAP}px;
  & + & {
    margin-top: ${GAP}px;
  }
`

/** So many columns wide. Lines with the same number of columns stand in step. */
export const Cell = styled(Div)<{ $span?: number }>`
  flex: ${({ $span = 1 }) => `${$span} 1 ${$span * (COLUMN + GAP) - GAP}px`};
  min-width: 0;
`

/** Check boxes and buttons, level with the fields beside them. The last keeps to the right. */
export const Controls = styled(Cell)`
  display: flex;
  align-items: center;
  min-width: fit-content;
  min-height: ${({ theme }) => theme.shape.inputHeight}px;
`

export const SectionHeading = styled(Heading4)`
  margin-bottom: ${({ theme }) => theme.spacing.sm}px;
  &:not(:first-of-type) {
    margin-top: ${({ theme }) => theme.spacing.xlg}px;
  }
`
