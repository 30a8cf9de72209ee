import type { ReactNode } from 'react'
import { mediaQuery } from '@/design/foundation/styling/mediaQueries'
import { styled } from '@/design/foundation/styling/styled'

interface StatusSummarySectionProps {
  summaryContent1?: ReactNode
  summaryContent2?: ReactNode
  summaryContent3?: ReactNode
}

/** The band at the top of a status view. A column without content takes no room. */
export function StatusSummarySection(props: StatusSummarySectionProps) {
  return (
    <Band testId="equipment-item-status-summary-section">
      <Column testId="equipment-item-status-summary-column-1">{props.summaryContent1}</Column>
      <Column testId="equipment-item-status-summary-column-2">{props.summaryContent2}</Column>
      {props.summaryContent3 && (
        <Column testId="equipment-item-status-summary-column-3">{props.summaryContent3}</Column>
      )}
    </Band>
  )
}

const Band = styled('div')`
  display: flex;
  justify-content: center;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  background: #f2f5f5;

  ${({ theme }) => mediaQuery(`(max-width: ${theme.breakpoints[1]})`)`flex-direction: column;`}
`

const Column = styled('div')`
  display: flex;
  flex: 0 1 calc(100% / 3);
  flex-direction: column;
  /* Rows side by side start on one line. */
  justify-content: flex-start;
  gap: ${({ theme }) => theme.spacing.xs}px;
  box-sizing: border-box;
  min-width: 0;
  min-height: 200px;
  padding: ${({ theme }) => theme.spacing.sm}px ${({ theme }) => theme.spacing.md}px;
  border: 0 solid ${({ theme }) => theme.palette.divider};

  &:nth-child(2):last-child {
    justify-content: center;
  }

  &:empty {
    display: none;
  }

  :not(:empty) ~ & {
    border-left-width: 1px;
  }

  ${({ theme }) => mediaQuery(`(max-width: ${theme.breakpoints[1]})`)`
    flex: none;
    min-height: 0;

    :not(:empty) ~ & {
      border-width: 1px 0 0;
    }
  `}
`
