/*
 * Draws the tick boxes of a table, one for a row and one for all. State is read through
 * `useSelectionValue`, and a toggle goes back to the selection found in the context. Both kinds
 * share a frame that takes the focus and the keys, around a checkbox kept out of the tab order.
 */
import { type KeyboardEvent, use } from 'react'
import { useTranslation } from 'react-i18next'
import { type CheckboxProps, ControlledCheckbox } from '../inputs/Checkbox'
import { focusRing } from '../keyboard/focusRing'
import { isClickKey } from '../keyboard/keyboardClick'
import { Span } from '../styling/primitives'
import { styled } from '../styling/styled'
import { RowSelectionContext, useSelectionValue } from './rowSelection'
import type { RowKey } from './tableTypes'

export function RowCheckbox({ rowKey }: { rowKey: RowKey }) {
  const { t } = useTranslation()
  const selection = use(RowSelectionContext)
  const isSelected = useSelectionValue(({ isSelected }) => isSelected(rowKey))
  // `defaultChecked` is dropped here because `checked` is always given below. A `checked` from the
  // owner wins over the selection's state, and a toggle then asks for its opposite.
  const {
    defaultChecked: _,
    checked = isSelected,
    ...box
  } = selection?.getCheckboxProps(rowKey) ?? {}

  return (
    <SelectionBox
      id={String(rowKey)}
      name={String(rowKey)}
      {...box}
      checked={checked}
      label={t('t4000')}
      onToggle={(event) => selection?.selectRow(rowKey, !checked, event)}
    />
  )
}

export function SelectAllCheckbox() {
  const { t } = useTranslation()
  const selection = use(RowSelectionContext)
  // A partly ticked state counts as not all, so a toggle from `some` ticks the rest and only one
  // from `all` clears.
  const state = useSelectionValue(({ getSelectAllState }) => getSelectAllState())

  return (
    <SelectionBox
      checked={state === 'all'}
      indeterminate={state === 'some'}
      disabled={state === 'disabled'}
      label={t('t3154')}
      onToggle={() => selection?.selectAll(state !== 'all')}
    />
  )
}

interface SelectionBoxProps extends Omit<CheckboxProps, 'onToggle'> {
  label: string
  onToggle: (event: Event) => void
}

/** The frame is the tab stop, and keeps the click from the row around it. */
export function SelectionBox({ label, onToggle, ...box }: Partial<SelectionBoxProps>) {
  // The key's default, such as Space scrolling the page, is prevented even on a disabled box. The
  // native event is handed on as it is for a click, so the receiver can read modifier keys.
  function handleKeyDown(event: KeyboardEvent) {
    if (!isClickKey(event)) return
    event.preventDefault()
    if (!box.disabled) onToggle?.(event.nativeEvent)
  }

  return (
    <Frame
      role="button"
      tabIndex={box.disabled ? -1 : 0}
      aria-label={label}
      aria-pressed={box.indeterminate ? 'mixed' : box.checked}
      aria-disabled={box.disabled}
      onClick={(event) => event.stopPropagation()}
      onKeyDown={handleKeyDown}
    >
      <ControlledCheckbox
        {...box}
        tabIndex={-1}
        aria-label={label}
        onChange={(change) => onToggle?.(change.nativeEvent)}
      />
    </Frame>
  )
}

const Frame = styled(Span)`
  display: inline-flex;
  vertical-align: middle;
  user-select: none;
  &:focus-visible {
    ${focusRing(1)}
  }
`
