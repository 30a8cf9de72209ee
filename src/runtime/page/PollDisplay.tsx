import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { ContentError } from '@/design/components/page-state/ContentError'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { styled } from '@/design/foundation/styling/styled'
import { lighten } from '@/design/foundation/theme/colors'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import type { Poll } from '../request-cache/usePoll'

export interface PollDisplayProps<Data> {
  /** What `usePoll` gives, or a record with data that is derived from it. */
  poll: Pick<Poll<Data>, 'data' | 'error' | 'isRefreshing' | 'refresh'>
  /** The labels of the units that the data lacks, or holds only from an earlier read. */
  unreadUnits?: readonly string[]
  /** By default, a list without entries. */
  isEmpty?: (data: Data) => boolean
  /** Without it, the children draw empty data too. */
  emptyText?: string
  /** In place of "Loading failed". */
  failedText?: string
  /** For a tile: small signs, and the warning at the foot. */
  isCompact?: boolean
  children: (data: Data) => ReactNode
}

/**
 * Draws a read: loading, failed, empty, or its content, which stays mounted when a warning comes or
 * goes. It fills a parent that has a height, and else is as high as its content.
 */
export function PollDisplay<Data>(props: PollDisplayProps<Data>) {
  const { poll, unreadUnits = [], isEmpty = isEmptyList, emptyText, isCompact, children } = props
  const { data, error, isRefreshing, refresh } = poll
  const { t } = useTranslation()
  const size = isCompact ? SpinnerSize.xSmall : SpinnerSize.small

  const isInDoubt = Boolean(error) || unreadUnits.length > 0
  const hasContent = data !== undefined && !(emptyText !== undefined && isEmpty(data))
  const isLoading = data === undefined && !error
  const units = unreadUnits.join(', ')
  const unread = units && t(isCompact ? 't4110' : 't4121', { units })
  const failed = [t('t4100'), units && t('t4110', { units })].join(' ').trim()
  // A tile has one line, and the names say more.
  const warning = error && !(isCompact && unread) ? failed : unread

  function drawContent() {
    if (hasContent) return children(data)
    if (isLoading) return <SpinnerOverlay size={size} />
    // After a failure, an empty list is no proof that there is nothing.
    if (!isInDoubt) return <ContentEmpty title={emptyText} />

    const failure = props.failedText ?? t('t66')
    // A tile has its own button to read again.
    if (isCompact) return <ContentEmpty title={failure} message={unread} />
    return <ContentError title={t('t17')} message={unread || failure} onRetryClick={refresh} />
  }

  return (
    <Frame aria-busy={isLoading || isRefreshing} $isCompact={isCompact}>
      {hasContent && isInDoubt && (
        <StaleWarning>
          {isCompact ? <OneLine title={warning}>{warning}</OneLine> : warning}
        </StaleWarning>
      )}
      <Content $minHeight={hasContent || isCompact ? 0 : PLACEHOLDER_HEIGHT}>
        {drawContent()}
        {isRefreshing && !isLoading && <SpinnerOverlay transparent size={size} style={VEIL} />}
      </Content>
    </Frame>
  )
}

/** For content that `PollDisplay` cannot frame. */
export function StaleWarning({ children }: { children: ReactNode }) {
  return (
    <WarningBar role="alert">
      <Icon glyph={ICON.WARNING} size={20} styles={{ root: { flex: 'none' } }} />
      {children}
    </WarningBar>
  )
}

function isEmptyList(data: unknown) {
  return Array.isArray(data) && data.length === 0
}

/** The placeholders lie over their parent, and so give it no height. */
const PLACEHOLDER_HEIGHT = 300

const Frame = styled('div')<{ $isCompact?: boolean }>`
  display: flex;
  flex-direction: ${({ $isCompact }) => ($isCompact ? 'column-reverse' : 'column')};
  height: 100%;
`

const Content = styled('div')<{ $minHeight: number }>`
  position: relative;
  flex: 1 1 auto;
  min-height: ${({ $minHeight }) => $minHeight}px;
`

// A unit that hangs must not lock the user out of what is shown.
const VEIL = { pointerEvents: 'none' } as const

// A tile has few rows to lose.
const OneLine = styled('span')`
  overflow: hidden;
  text-overflow: ellipsis;
  white-space: nowrap;
`

// Above content of a fixed height, which does not give way to a second line.
const WarningBar = styled('div')`
  position: relative;
  z-index: 1;
  display: flex;
  flex: none;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xxs}px;
  box-sizing: border-box;
  min-height: 30px;
  padding: 0 ${({ theme }) => theme.spacing.xs}px;
  border-block: 1px solid ${({ theme }) => theme.palette.warning.main};
  background: ${({ theme }) => lighten(theme.palette.warning.main, 0.75)};
  font-family: ${({ theme }) => theme.typography.fontFamily};
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
`
