import { type ElementType, memo, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { isDeepEqual } from '@/lib/equality'
import { singleLineStyles } from '../../foundation/inputs/fieldLook'
import { focusRing } from '../../foundation/keyboard/focusRing'
import { keyboardClick } from '../../foundation/keyboard/keyboardClick'
import { Div, type DivProps } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'
import type { StyleProps } from '../../foundation/styling/styleProps'
import { cellContent } from '../../foundation/table/columns'
import type { GridColumn } from './gridColumns'

/** For every cell of a row. `to` is for cells that are drawn as router links. */
export type CellProps = Omit<DivProps, 'children'> & { to?: string; href?: string }

interface RowLook<Row> {
  record: Row | undefined
  columns: readonly GridColumn<Row>[]
  rowAs: ElementType | undefined
  cellLook: StyleProps
  /** By column id, what stands in place of a column's ordinary cell. */
  controls?: Record<string, ReactNode>
}

/**
 * Draws its cells again only when their record, columns or properties differ in content. Callers
 * make a row's event handlers anew each time, so those do not count: the latest one is called.
 */
export function VirtualRow<Row>({ cellProps, ...row }: RowLook<Row> & { cellProps?: CellProps }) {
  return <MemoisedCells {...row} cellProps={useSteadyHandlers(cellProps ?? {})} />
}

const MemoisedCells = memo(Cells, isDeepEqual) as typeof Cells

function Cells<Row>(props: RowLook<Row> & { cellProps: CellProps }) {
  const { record, columns, rowAs, cellLook, cellProps, controls } = props
  const isClickable = Boolean(cellProps.onClick || cellProps.to || cellProps.href)
  // All cells of a row do the same, so one tab stop is enough.
  const tabStop = columns.find(({ id }) => !controls?.[id])

  return (
    <Band $isClickable={isClickable}>
      {columns.map((column, position) => {
        const { id, width } = column
        if (controls?.[id]) {
          return (
            <Cell key={id} role="cell" {...cellLook} style={{ width, padding: 0 }}>
              {controls[id]}
            </Cell>
          )
        }
        const content = cellContent(column, record, position)
        const cell = (
          <Cell
            key={id}
            as={rowAs}
            role={rowAs ? undefined : 'cell'}
            className={column.className}
            {...cellLook}
            {...(column === tabStop
              ? cellProps.onClick && !rowAs && keyboardClick
              : isClickable && { tabIndex: -1 })}
            {...cellProps}
            style={{ ...cellProps.style, width }}
          >
            {column.ellipsis && typeof content !== 'object' ? (
              <span style={singleLineStyles}>{content}</span>
            ) : (
              content
            )}
          </Cell>
        )
        if (!rowAs) return cell
        // A row may hold only cells, and a link must stay a link.
        return (
          <Div key={id} role="cell" display="flex" flex="none">
            {cell}
          </Div>
        )
      })}
    </Band>
  )
}

type Handler = (...values: unknown[]) => unknown

function useSteadyHandlers(props: Record<string, unknown>): CellProps {
  const latest = useRef(props)
  useLayoutEffect(() => {
    latest.current = props
  })
  const [handlers] = useState((): Record<string, Handler> => ({}))

  const steady = { ...props }
  for (const [name, value] of Object.entries(props)) {
    if (typeof value !== 'function' || !/^on[A-Z]/.test(name)) continue
    handlers[name] ??= (...values) => (latest.current[name] as Handler | undefined)?.(...values)
    steady[name] = handlers[name]
  }
  return steady
}

/** Carries the line and the background, so that they also span the room that the columns leave. */
const Band = styled('div')<{ $isClickable: boolean }>`
  display: flex;
  box-sizing: border-box;
  height: 100%;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  background: ${({ theme }) => theme.palette.common.white};

  & > :focus-visible,
  & > [role='cell'] > a:focus-visible {
    ${focusRing(-2)}
  }
  ${({ $isClickable, theme }) =>
    $isClickable &&
    `&:hover { background: ${theme.palette.action.hover}; } & > * { cursor: pointer; }`}
`

// No rules of its own: an element without any is much cheaper, and scrolling makes many cells.
const Cell = styled(Div).attrs(({ theme }) => ({
  display: 'flex',
  flex: 'none',
  boxSizing: 'border-box',
  overflow: 'hidden',
  color: theme.palette.text.primary,
  fontSize: theme.typography.fontSizeBase,
  textDecoration: 'none',
}))``
