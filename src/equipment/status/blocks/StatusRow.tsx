import { useTranslation } from 'react-i18next'
import { SkeletonBar } from '@/design/components/page-state/Skeleton'
import { styled } from '@/design/foundation/styling/styled'
import type { Theme } from '@/design/foundation/theme/theme'
import { EMPTY_VALUE } from '@/lib/text'
import type { Row } from '../rules/rows'

interface Look {
  mode?: 'default' | 'compact'
  isLoading?: boolean
}

type Tint = 'offline' | 'online'

export function StatusRows({
  rows,
  testId,
  ...look
}: Look & { rows: readonly Row[]; testId?: string }) {
  if (rows.length === 0) return null
  return (
    <div data-testid={testId}>
      {rows.map((row, position) => (
        <StatusRow key={position} {...row} {...look} />
      ))}
    </div>
  )
}

/** A label and its value, or the value alone. Rows of one parent are divided by a line. */
export function StatusRow(props: Row & Look & { tint?: Tint }) {
  const { textId, mode, isLoading, tint } = props
  const { t } = useTranslation()
  const label = textId ? t(textId, props.textValues) : props.label
  const value = props.value || EMPTY_VALUE
  // Few controllers calculate a product temperature.
  if (props.label === 'CPT' && value === EMPTY_VALUE) return null

  return (
    <Line testId="status-row" $padding={mode === 'compact' ? 4 : 8} $tint={tint}>
      {label && <Label title={label}>{label}</Label>}
      {isLoading ? (
        <SkeletonBar height="24px" ml="auto" style={{ width: `${randomWidth()}%` }} />
      ) : (
        <Value title={value}>{value}</Value>
      )}
    </Line>
  )
}

function randomWidth() {
  return 25 + Math.floor(Math.random() * 16)
}

function tintRules({ $tint, theme: { palette } }: { $tint?: Tint; theme: Theme }) {
  if (!$tint) return ''
  const [ground, bar] =
    $tint === 'offline' ? ['#f4ebec', palette.error.main] : ['#eaf5ec', palette.success.main]
  return `background: ${ground}; box-shadow: inset 0 -5px ${bar};`
}

const Line = styled('div')<{ $padding: number; $tint?: Tint }>`
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  min-height: 24px;
  padding: ${({ $padding }) => $padding}px ${({ theme }) => theme.spacing.xs}px;
  font-size: ${({ theme }) => theme.typography.fontSizeBase};
  white-space: nowrap;
  ${tintRules}

  &:not(:first-child) {
    border-top: 1px solid ${({ theme }) => theme.palette.divider};
  }

  > span {
    overflow: hidden;
    text-overflow: ellipsis;
  }
`

// It takes what the value leaves: a fixed half would cut most of a controller's labels.
const Label = styled('span')`
  flex: 1 1 0;
  min-width: 40%;
  color: ${({ theme }) => theme.palette.text.secondary};
  font-weight: ${({ theme }) => theme.typography.button.fontWeight};
  letter-spacing: ${({ theme }) => theme.typography.button.letterSpacing};
`

const Value = styled('span')`
  font-variant-numeric: tabular-nums;

  &:only-child {
    flex: 1;
    text-align: center;
  }
`
