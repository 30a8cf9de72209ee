import { type ElementType, type ReactNode, useRef } from 'react'
import { tableClasses } from './tableParts'
import type { BodyTools } from './tableTypes'

export interface TableScroll {
  /** The width below which the table scrolls sideways. */
  x?: number | string
  /** The height beyond which the body scrolls under the header; that of a body that draws itself. */
  y?: number | string
}

interface TableLayoutProps {
  as: ElementType
  /** One per column, with an id each. */
  columns: readonly { id: string; width?: number | string }[]
  /** Whether the columns keep their widths however long their content is. */
  isRigid: boolean
  /** Into a header and a body. What is around the two is then the table by its role. */
  isSplit: boolean
  scroll: TableScroll | undefined
  header: ReactNode
  body: ReactNode | ((tools: Omit<BodyTools, 'rowKeys'>) => ReactNode)
}

/** One table, or a header and a body of the same columns that scroll sideways together. */
export function TableLayout({
  as: Grid,
  columns,
  isRigid,
  isSplit,
  scroll,
  header,
  body,
}: TableLayoutProps) {
  const { headerRef, bodyRef, followBody, followHeader } = useLinkedScrolling()
  const isOwnBody = typeof body === 'function'

  const table = (...sections: [ReactNode, ReactNode?]) => (
    <Grid
      role={isSplit ? 'presentation' : undefined}
      style={{ minWidth: scroll?.x, tableLayout: isRigid || isSplit ? 'fixed' : 'auto' }}
    >
      <colgroup>
        {columns.map(({ id, width }) => (
          <col key={id} style={{ width }} />
        ))}
      </colgroup>
      {sections[0]}
      {sections[1]}
    </Grid>
  )
  if (!isSplit && !isOwnBody) return table(header, body)

  return (
    <>
      <div
        ref={headerRef}
        className={tableClasses('header')}
        style={isOwnBody ? { flex: 'none' } : { scrollbarGutter: 'stable' }}
        onScroll={followHeader}
      >
        {table(header)}
      </div>
      {isOwnBody ? (
        <div style={scroll?.y === undefined ? REST : { flex: 'none', height: scroll.y }}>
          {body({ scrollbarSize: getScrollbarSize(), ref: bodyRef, onScroll: followBody })}
        </div>
      ) : (
        <div
          ref={(element) => {
            bodyRef.current = element
          }}
          className={tableClasses('scroll')}
          style={{ maxHeight: scroll?.y }}
          onScroll={(event) => followBody(event.currentTarget)}
        >
          {table(body)}
        </div>
      )}
    </>
  )
}

/** Of the table's height, whatever the header takes. */
const REST = { flex: '1 1 0', minHeight: 0 }

function useLinkedScrolling() {
  const headerRef = useRef<HTMLDivElement>(null)
  const bodyRef = useRef<{ scrollLeft: number }>(null)
  // Where the body last put the header. Sending that back would stop the body's smooth scrolling.
  const echo = useRef(0)

  function followBody({ scrollLeft }: { scrollLeft: number }) {
    if (!headerRef.current) return
    headerRef.current.scrollLeft = scrollLeft
    echo.current = headerRef.current.scrollLeft
  }

  /** The header moves by itself when the focus goes to a heading that is out of view. */
  function followHeader() {
    const scrollLeft = headerRef.current?.scrollLeft ?? echo.current
    if (scrollLeft !== echo.current && bodyRef.current) bodyRef.current.scrollLeft = scrollLeft
    echo.current = scrollLeft
  }

  return { headerRef, bodyRef, followBody, followHeader }
}

let scrollbarSize: number | undefined

export function getScrollbarSize() {
  if (scrollbarSize === undefined) {
    const probe = document.body.appendChild(document.createElement('div'))
    probe.style.cssText = 'position: fixed; width: 100px; overflow: scroll'
    scrollbarSize = probe.offsetWidth - probe.clientWidth
    probe.remove()
  }
  return scrollbarSize
}
