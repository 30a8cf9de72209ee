import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { Badge } from '@/design/foundation/feedback/Badge'
import { ICON } from '@/design/foundation/icons/glyphs'
import { innerButtonRings } from '@/design/foundation/keyboard/focusRing'
import { Span } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { BAR_HEIGHT } from './AlarmsCommandBar'

interface AlarmsViewFooterProps {
  isLoading: boolean
  hasFailed: boolean
  loadedCount: number
  totalCount: number
  isSorted: boolean
  onRefreshClick: () => void
  onScrollToTop: () => void
}

export function AlarmsViewFooter(props: AlarmsViewFooterProps) {
  const { isLoading, hasFailed, loadedCount: count, totalCount: total, isSorted } = props
  const { t } = useTranslation()
  const outcome = hasFailed ? t('t30') : t('t1001', { count, total: Math.max(count, total) })
  return (
    <Bar>
      <Words data-testid="alarms-footer">
        <Span>{isLoading ? t('t113') : outcome}</Span>
        {isSorted && count < total && <Badge size="sm" text={t('t1000', { count })} />}
      </Words>
      {hasFailed && !isLoading && (
        <Button variant="tertiary" small onClick={props.onRefreshClick}>
          {t('t60')}
        </Button>
      )}
      <Button
        variant="tertiary"
        aria-label={t('t4343')}
        iconProps={{ glyph: ICON.ARROW_UP }}
        onClick={props.onScrollToTop}
        flex="none"
        size={BAR_HEIGHT}
        ml="auto"
        p={0}
        borderRadius={0}
      />
    </Bar>
  )
}

const Bar = styled('div')`
  display: flex;
  flex: none;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xs}px;
  height: ${BAR_HEIGHT}px;
  padding-left: ${({ theme }) => theme.spacing.sm}px;
  background: ${({ theme }) => theme.palette.common.white};
  box-shadow: inset 0 1px ${({ theme }) => theme.palette.divider};
  color: ${({ theme }) => theme.palette.text.secondary};
  ${innerButtonRings}
`

// On a phone the badge goes under the count.
const Words = styled('div')`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0 ${({ theme }) => theme.spacing.sm}px;
`
