import type { ReactNode } from 'react'
import { styled } from '@/design/foundation/styling/styled'

/** The band around a schematic. Its box is what the cards measure their place and type by. */
export function SchematicContainer({ children }: { children: ReactNode }) {
  return (
    <Band>
      <Box testId="equipment-item-graphic-container-image">{children}</Box>
    </Band>
  )
}

const Band = styled('div')`
  padding: ${({ theme }) => `${theme.spacing.md}px ${theme.spacing.xs}px`};
  background: #f2f5f5;
`

const Box = styled('div')`
  container-type: inline-size;
  max-width: 680px;
  margin: 0 auto;
`
