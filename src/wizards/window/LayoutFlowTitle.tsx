/*
 * Draws a page's heading: an optional icon, the title and subtitle on one line that can wrap, and
 * a help text below if there is one.
 */
import { Icon } from '@/design/foundation/icons/Icon'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'

interface LayoutFlowTitleProps {
  title: string
  subTitle: string
  helpText?: string
  glyph?: string
}

/** The heading of a wizard's page. */
export function LayoutFlowTitle({ title, subTitle, helpText, glyph }: LayoutFlowTitleProps) {
  // The help text brings its own margins, so the gap of 12 px is added only without it.
  return (
    <Div flex="none" mb={helpText ? 0 : '12px'}>
      <Line testId="layout-flow-title-div">
        {glyph && <Icon glyph={glyph} />}
        <Title>{title}</Title>
        <span>{subTitle}</span>
      </Line>
      {helpText && (
        <Div testId="layout-flow-helptext-div" width={['100%', '100%', '50%']} my={['8px', '20px']}>
          {helpText}
        </Div>
      )}
    </Div>
  )
}

const Line = styled(Div)`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  column-gap: ${({ theme }) => theme.spacing.md}px;
`

/**
 * The font shorthand also resets the weight, so font-weight has to come after it.
 */
const Title = styled('h5')`
  margin: 0;
  font: inherit;
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
`
