/*
 * Shows the rows in a virtual table, or an empty state when there are none, with the add button
 * below either. The rows belong to the parent: a press calls its `onClick`, and the new row comes
 * back through `rows`. The table then scrolls to its end, which relies on the parent appending the
 * row during that call.
 */
import { useId, useRef } from 'react'
import { flushSync } from 'react-dom'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { SimpleVirtualTable } from '@/design/components/virtual-table/SimpleVirtualTable'
import { Button } from '@/design/foundation/buttons/Button'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Div, Label } from '@/design/foundation/styling/primitives'
import type { TableColumnConfig } from '@/design/foundation/table/tableTypes'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { spacingPx } from '@/design/foundation/theme/theme'
import type { DiscoveryTableRow } from '@/unit/layout/layoutRow'
import { FillingFrame } from './FillingFrame'

export interface AddButton {
  label: string
  testId: string
  /**
   * Greys the label as well as disabling the button.
   */
  disabled?: boolean
  onClick: () => void
}

interface LayoutTableProps {
  rows: readonly DiscoveryTableRow[]
  columns: readonly TableColumnConfig<DiscoveryTableRow>[]
  minWidth: number
  emptyTitle: string
  add: AddButton
  testId: string
}

/** Rows that are edited in place, and the button that adds one. It fills its parent. */
export function LayoutTable({
  rows,
  columns,
  minWidth,
  emptyTitle,
  add,
  testId,
}: LayoutTableProps) {
  const theme = useTheme()
  const { xs } = spacingPx(theme)
  // Ties the label to the button, so that a click on the text counts as a press.
  const id = useId()
  const frame = useRef<HTMLDivElement>(null)
  // `onClick` is taken out because the button gets `addAndShow` instead. What remains, `testId`
  // and `disabled`, is spread onto the button.
  const { label, onClick, ...button } = add

  // The new row is the last, and out of sight the button would seem to do nothing.
  function addAndShow() {
    // Makes React draw the new row before the next line runs. Otherwise `scrollHeight` would be
    // measured without it, and the scroll would end one row of 52 pixels short.
    flushSync(onClick)
    // Looked up after the flush, since the first row only now replaces the empty state with a
    // grid. If no row was added to an empty table, there is nothing to scroll.
    const body = frame.current?.querySelector('.virtual-grid')
    body?.scrollTo({ top: body.scrollHeight })
  }

  // `deviceId` is the row key, so it has to be unique in the table and stay the same through
  // edits.
  return (
    <Div elRef={frame} display="flex" flexDirection="column" flex="1 1 auto" height="100%">
      {rows.length === 0 ? (
        <Div flex="1 1 0" minHeight={100}>
          <TitledEmptyState title={emptyTitle} />
        </Div>
      ) : (
        <FillingFrame minWidth={minWidth}>
          <SimpleVirtualTable
            {...{ columns, testId }}
            dataSource={rows}
            rowKey="deviceId"
            rowHeight={52}
          />
        </FillingFrame>
      )}
      <Div display="flex" alignItems="center" flex="none" py={xs}>
        <Button
          {...button}
          onClick={addAndShow}
          id={id}
          aria-label={label}
          iconProps={{ glyph: ICON.ADD }}
        />
        <Label
          htmlFor={id}
          ml={xs}
          color={theme.palette.text[add.disabled ? 'disabled' : 'primary']}
        >
          {label}
        </Label>
      </Div>
    </Div>
  )
}
