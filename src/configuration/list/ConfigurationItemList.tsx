import { defaultRangeExtractor, useVirtualizer } from '@tanstack/react-virtual'
import { type ComponentType, useCallback, useRef, useState } from 'react'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { getListItemTestKey } from '@/unit/menus/listRules'
import type { PlacedRow } from '@/unit/menus/listSearch'
import type { ListItemProps } from '../rows/ConfigurationListItem'
import { getRowHeight, ROW_HEIGHT } from '../rows/rowLayout'

interface ConfigurationItemListProps
  extends Pick<
    ListItemProps,
    'isEditable' | 'isStale' | 'isUpdating' | 'itemRenderer' | 'onSave' | 'onRead' | 'onReset'
  > {
  /** `ConfigurationListItem`. It is handed in, since a row may hold such a list itself. */
  Row: ComponentType<ListItemProps>
  /** `placeRows` makes them of a page. */
  rows: readonly PlacedRow[]
  getItemIsAuthorized: (item: ConfigurationItem) => boolean
}

const OVERSCAN = 6

/** Fills its parent, and draws only the rows in view and those that are being edited. */
export function ConfigurationItemList({
  Row,
  rows,
  getItemIsAuthorized,
  ...rowProps
}: ConfigurationItemListProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const [edited, setEdited] = useState<readonly number[]>([])
  const setIsEdited = (index: number, isEdited: boolean) =>
    setEdited((indexes) => {
      if (indexes.includes(index) === isEdited) return indexes
      return isEdited ? [...indexes, index] : indexes.filter((other) => other !== index)
    })

  const virtualizer = useVirtualizer({
    count: rows.length,
    overscan: OVERSCAN,
    getScrollElement: () => scroller.current,
    estimateSize: (index) => getRowHeight(rows[index]?.item ?? {}),
    rangeExtractor: useCallback(
      (range) =>
        [...new Set([...defaultRangeExtractor(range), ...edited])]
          .filter((index) => index < range.count)
          .sort((a, b) => a - b),
      [edited],
    ),
  })

  return (
    <div ref={scroller} data-testid="configuartion-alarm-list" style={SCROLLER}>
      {/* biome-ignore lint/a11y/useSemanticElements: the rows are placed freely */}
      <div role="list" style={{ position: 'relative', height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ index, start }) => {
          const { item, list, position } = rows[index] as PlacedRow
          return (
            // biome-ignore lint/a11y/useSemanticElements: as above
            <div
              key={`${list.page}/${position}`}
              ref={virtualizer.measureElement}
              data-index={index}
              role="listitem"
              aria-posinset={index + 1}
              aria-setsize={rows.length}
              // Not a transform, which would lay later rows over this one's open menu.
              style={{ position: 'absolute', top: start, width: '100%' }}
            >
              <Row
                {...{ item, list, ...rowProps }}
                htmlId={getListItemTestKey(item, index)}
                isAuthorized={getItemIsAuthorized(item)}
                onEditingChange={(isEdited) => setIsEdited(index, isEdited)}
              />
            </div>
          )
        })}
      </div>
    </div>
  )
}

const SCROLLER = {
  height: '100%',
  // A phone's keyboard may leave none, and then no row would be drawn, not even the one that is edited.
  minHeight: ROW_HEIGHT,
  overflowY: 'auto',
  overflowAnchor: 'none',
} as const
