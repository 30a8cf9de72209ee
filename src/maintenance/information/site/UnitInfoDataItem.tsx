import type { PropsWithChildren, ReactNode } from 'react'
import { SkeletonBar } from '@/design/components/page-state/Skeleton'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { innerFocusRing } from '@/design/foundation/keyboard/focusRing'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'

const GLYPHS = { success: ICON.CHECK_CIRCLE, warning: ICON.WARNING, error: ICON.ERROR_CIRCLE }

export type Status = keyof typeof GLYPHS

interface SignProps {
  status?: Status
  /** Shown as a tooltip. It makes the sign a warning, unless `status` says otherwise. */
  warning?: string
}

interface UnitInfoDataItemProps extends SignProps {
  label: string
  value: string | undefined
  isLoading?: boolean
}

export function UnitInfoDataItem({ label, value, isLoading, ...sign }: UnitInfoDataItemProps) {
  return (
    <InfoLine testId="data-item" {...sign}>
      <Label title={label}>{label}</Label>
      <Value title={sign.warning} aria-busy={isLoading}>
        {isLoading ? <SkeletonBar height={20} maxWidth={160} /> : value || '-'}
      </Value>
    </InfoLine>
  )
}

/** A line of the panel. All keep the room of a sign free, so that their texts align. */
export function InfoLine(props: PropsWithChildren<SignProps & { testId?: string }>) {
  const { warning, status = warning ? 'warning' : undefined } = props
  const { palette } = useTheme()
  const icon = status && <Icon glyph={GLYPHS[status]} size={22} color={palette[status].main} />
  return (
    <Div testId={props.testId} data-status={status} display="flex" alignItems="center">
      <Div display="flex" flex="none" width={33}>
        {warning ? <Explained message={warning}>{icon}</Explained> : icon}
      </Div>
      <Texts>{props.children}</Texts>
    </Div>
  )
}

/** Beside the sign: below it, the edge of the page would cut the bubble. */
function Explained({ message, children }: { message: string; children: ReactNode }) {
  return (
    <Tooltip message={message} placement="right">
      <Focusable role="img" aria-label={message} tabIndex={0}>
        {children}
      </Focusable>
    </Tooltip>
  )
}

const Focusable = styled('div')`
  display: flex;
  ${innerFocusRing}
`

const Texts = styled('div')`
  display: flex;
  flex: 1;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  box-sizing: border-box;
  min-width: 0;
  min-height: 36px;
  padding: ${({ theme }) => theme.spacing.xxs}px 0;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  overflow-wrap: anywhere;
`

const Value = styled('div')`
  flex: 1 1 0;
  min-width: 0;
`

// A phone has no hover that would show the rest of a cut label.
const Label = styled(Value)`
  color: ${({ theme }) => theme.palette.text.secondary};

  @media (min-width: ${({ theme }) => theme.breakpoints[1]}) {
    overflow: hidden;
    text-overflow: ellipsis;
    white-space: nowrap;
  }
`
