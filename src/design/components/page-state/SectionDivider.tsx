import { styled } from '../../foundation/styling/styled'

export const SectionDivider = styled('hr')`
  margin-left: -10px;
  border: none;
  border-top: 1px solid rgba(0, 0, 0, 0.65);
`
