import { memo, useEffect, useState } from 'react'
import { Link } from 'react-router'
import {
  SimpleVirtualTable,
  type SimpleVirtualTableProps,
} from '@/design/components/virtual-table/SimpleVirtualTable'
import { Card } from '@/design/foundation/layout/Card'
import { useScreenSize } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { breakpointWidths, spacingPx } from '@/design/foundation/theme/theme'
import { isDeepEqual } from '@/lib/equality'
import { useQueryParams } from '@/runtime/hooks/useQueryParams'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import type { Poll } from '@/runtime/request-cache/usePoll'
import { useUnitPreferences } from '@/runtime/site/UnitProvider'
import { formatTime } from '@/unit/site/preferences'
import { TileHeader } from './TileHeader'
import { getContentHeight, type TileRoom } from './tileGeometry'

/** What a layout tells a tile. `onMaximize` gets the tile's name. */
export interface TileProps<Name> extends TileRoom {
  onMaximize: (name: Name) => void
  onMinimize: () => void
}

interface BaseTileProps<Row>
  extends TileRoom,
    Pick<SimpleVirtualTableProps<Row>, 'columns' | 'rowKey'> {
  title: string
  icon: string
  emptyStateText: string
  /** Absent until the first reply. */
  rows: readonly Row[] | undefined
  poll: TileRead
  /** When given, the header's time follows every read, and not only those that change the rows. */
  readAt?: number
  unreadUnits?: readonly string[]
  rowPropsGetter?: (row: Row) => { to: string }
  onMaximize: () => void
  onMinimize: () => void
}

type TileRead = Pick<Poll<unknown>, 'error' | 'isRefreshing' | 'refresh'>

/** The frame of every tile. Keep its callbacks the same between drawings, or it is drawn again. */
export function BaseTile<Row extends object>({ poll, ...props }: BaseTileProps<Row>) {
  const { error, isRefreshing, refresh } = poll
  return <MemoizedTile {...props} poll={{ error: Boolean(error), isRefreshing, refresh }} />
}

const MemoizedTile = memo(Tile, isDeepEqual) as typeof Tile

function Tile<Row extends object>(props: BaseTileProps<Row>) {
  const { title, icon, rows, poll, unreadUnits, isMaximized, columns, rowKey } = props
  const theme = useTheme()
  const isInDoubt = Boolean(poll.error || unreadUnits?.length)
  const updatedAt = useUpdateTime(props, isInDoubt)
  const height = getContentHeight(props, useScreenSize(breakpointWidths(theme)).width, theme)
  const testId = `dashboard-tile-${useQueryParams().get('maximized') ?? title}`
  // Three tiles side by side have no room for the table's usual gaps.
  const cell = { px: 0, pl: spacingPx(theme).xs }

  const header = () => (
    <TileHeader
      {...{ title, icon, updatedAt, isMaximized }}
      isBusy={(!rows && !poll.error) || poll.isRefreshing}
      onRefresh={poll.refresh}
      onToggleSize={isMaximized ? props.onMinimize : props.onMaximize}
    />
  )

  return (
    <TileBox aria-label={title} $isMaximized={isMaximized}>
      <Card onRenderHeader={header} testIds={{ content: `${testId}-tile` }} styles={CARD_STYLES}>
        <Div testId={testId} style={{ height }}>
          <PollDisplay
            isCompact
            poll={{ ...poll, data: rows }}
            unreadUnits={unreadUnits}
            emptyText={props.emptyStateText}
          >
            {(rows) => (
              <SimpleVirtualTable
                {...{ columns, rowKey }}
                dataSource={rows}
                rowAs={Link}
                rowPropsGetter={(row) => ({ ...cell, ...props.rowPropsGetter?.(row) })}
                styles={{ th: cell }}
              />
            )}
          </PollDisplay>
        </Div>
      </Card>
    </TileBox>
  )
}

/** When the rows last changed or were refreshed; empty for rows that are left from an earlier visit. */
function useUpdateTime<Row>({ rows, poll, readAt }: BaseTileProps<Row>, isInDoubt: boolean) {
  const { timeFormat } = useUnitPreferences()
  const [time, setTime] = useState<number>()
  useEffect(() => {
    if (rows && !isInDoubt && !poll.isRefreshing) setTime(Date.now())
  }, [rows, isInDoubt, poll.isRefreshing])
  const shown = readAt ?? time
  return shown ? formatTime(timeFormat, shown) : ''
}

const CARD_STYLES = { content: { p: 0, overflow: 'hidden' } }

// Isolated, or the header of a tile would show through the maximised one.
const TileBox = styled('section')<{ $isMaximized?: boolean }>`
  isolation: isolate;
  ${({ $isMaximized }) => $isMaximized && 'position: absolute; inset: 0; z-index: 1;'}
`
