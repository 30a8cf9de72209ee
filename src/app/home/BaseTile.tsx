import { memo, type ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { ContentEmpty } from '@/design/components/page-state/ContentEmpty'
import { SpinnerOverlay } from '@/design/components/page-state/Overlay'
import {
  SimpleVirtualTable,
  type SimpleVirtualTableProps,
} from '@/design/components/virtual-table/SimpleVirtualTable'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { Card } from '@/design/foundation/layout/Card'
import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { lighten } from '@/design/foundation/theme/colors'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths, spacingPx } from '@/design/foundation/theme/theme'
import { isDeepEqual } from '@/lib/equality'
import { useQueryParams } from '@/runtime/hooks/useQueryParams'
import { TileHeader } from './TileHeader'
import { getContentHeight, type TileRoom } from './tileGeometry'
import { type TileRead, useFreshness } from './useFreshness'

/** What a layout tells a tile. `onMaximize` gets the tile's name. */
export interface TileProps<Name> extends TileRoom {
  onMaximize: (name: Name) => void
  onMinimize: () => void
}

interface BaseTileProps<Row>
  extends TileRoom,
    TileRead<Row>,
    Pick<SimpleVirtualTableProps<Row>, 'columns' | 'rowKey'> {
  title: string
  icon: string
  emptyStateText: string
  rowPropsGetter?: (row: Row) => { to: string }
  onMaximize: () => void
  onMinimize: () => void
}

/** The frame of every tile. Keep its callbacks the same between drawings, or it is drawn again. */
export const BaseTile = memo(Tile, isDeepEqual) as typeof Tile

function Tile<Row extends object>(props: BaseTileProps<Row>) {
  const { title, icon, data, error, isValidating, isMaximized } = props
  const theme = useTheme()
  const { updatedAt, isRefreshing, refresh } = useFreshness(props)
  const height = getContentHeight(props, useScreenSize(breakpointWidths(theme)).width, theme)
  const testId = `dashboard-tile-${useQueryParams().get('maximized') ?? title}`
  const isLoading = !data && !error

  const header = () => (
    <TileHeader
      {...{ title, icon, updatedAt, isMaximized }}
      isBusy={isLoading || isValidating || isRefreshing}
      onRefresh={refresh}
      onToggleSize={isMaximized ? props.onMinimize : props.onMaximize}
    />
  )

  return (
    <TileBox aria-label={title} $isMaximized={isMaximized}>
      <Card onRenderHeader={header} testIds={{ content: `${testId}-tile` }} styles={CARD_STYLES}>
        <Div testId={testId} aria-busy={isLoading || isRefreshing} style={{ height }}>
          <TileContent {...props} height={height} />
          {isRefreshing && <SpinnerOverlay transparent size={SpinnerSize.xSmall} />}
        </Div>
      </Card>
    </TileBox>
  )
}

function TileContent<Row extends object>(props: BaseTileProps<Row>): ReactNode {
  const { data, error, height, columns, rowKey, rowPropsGetter, emptyStateText } = props
  const { t } = useTranslation()
  const { xs } = spacingPx(useTheme())

  // After a failure, an empty list is no proof that there is nothing.
  if (error && !data?.length) return <ContentEmpty title={t('t66')} />
  if (!data) return <SpinnerOverlay size={SpinnerSize.xSmall} />
  if (data.length === 0) return <ContentEmpty title={emptyStateText} />

  // Three tiles side by side have no room for the table's usual gaps.
  const cell = { px: 0, pl: xs }
  return (
    <>
      <SimpleVirtualTable
        {...{ columns, rowKey }}
        dataSource={data}
        scroll={{ y: error ? height : height + FOOT_HEIGHT }}
        rowAs={Link}
        rowPropsGetter={(row) => ({ ...cell, ...rowPropsGetter?.(row) })}
        styles={{ th: cell }}
      />
      {Boolean(error) && (
        <StaleWarning role="alert">
          <Icon glyph={ICON.WARNING} size={20} />
          {t('t4100')}
        </StaleWarning>
      )}
    </>
  )
}

/** The table leaves this much of its height unused. The warning takes it, or else the rows do. */
const FOOT_HEIGHT = 30

const CARD_STYLES = { content: { p: 0, overflow: 'hidden' } }

// Isolated, or the header of a tile would show through the maximised one.
const TileBox = styled('section')<{ $isMaximized?: boolean }>`
  isolation: isolate;
  ${({ $isMaximized }) => $isMaximized && 'position: absolute; inset: 0; z-index: 1;'}
`

const StaleWarning = styled('div')`
  position: absolute;
  inset: auto 0 0;
  display: flex;
  align-items: center;
  gap: ${({ theme }) => theme.spacing.xxs}px;
  box-sizing: border-box;
  height: ${FOOT_HEIGHT}px;
  padding: 0 ${({ theme }) => theme.spacing.xs}px;
  border-top: 1px solid ${({ theme }) => theme.palette.warning.main};
  background: ${({ theme }) => lighten(theme.palette.warning.main, 0.75)};
  font-family: ${({ theme }) => theme.typography.fontFamily};
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
`
