import { useVirtualizer } from '@tanstack/react-virtual'
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useEditorParts } from './useEditor'

interface RowsInViewProps {
  name: string
  count: number
  estimatedHeight: number
  drawRow: (position: number) => ReactNode
}

/**
 * The rows of a long list that are in view of the editor's scrolling box, and two beyond for Tab to
 * go on to. They stand in the ordinary flow, so that no row covers the menu of the one before.
 */
export function RowsInView({ name, count, estimatedHeight, drawRow }: RowsInViewProps) {
  const { scroller, rowScrollers } = useEditorParts()
  const list = useRef<HTMLDivElement>(null)
  const [listTop, setListTop] = useState(0)
  const virtualizer = useVirtualizer({
    count,
    getScrollElement: () => scroller,
    estimateSize: () => estimatedHeight,
    // It scrolls there when it starts, as it does whenever its section is opened.
    initialOffset: () => scroller?.scrollTop ?? 0,
    scrollMargin: listTop,
    overscan: 2,
  })

  // Whatever stands above the list may grow and shrink, the other long list most of all.
  useLayoutEffect(() => {
    const content = scroller?.firstElementChild
    if (!content) return
    const measure = () => {
      const top = list.current?.getBoundingClientRect().top ?? 0
      setListTop(Math.round(top - content.getBoundingClientRect().top))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(content)
    return () => observer.disconnect()
  }, [scroller])

  useEffect(() => {
    rowScrollers.set(name, (position) =>
      scroller?.scrollTo(0, virtualizer.measurementsCache[position]?.start ?? 0),
    )
    return () => void rowScrollers.delete(name)
  }, [name, rowScrollers, scroller, virtualizer])

  const rows = virtualizer.getVirtualItems()
  const paddingTop = (rows[0]?.start ?? listTop) - listTop
  return (
    <div
      ref={list}
      style={{ boxSizing: 'border-box', height: virtualizer.getTotalSize(), paddingTop }}
    >
      {rows.map(({ index }) => (
        <div key={index} data-index={index} ref={virtualizer.measureElement}>
          {drawRow(index)}
        </div>
      ))}
    </div>
  )
}
