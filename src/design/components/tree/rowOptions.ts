/*
 * Builds the props that a row's toggle, row element and check box spread onto themselves. The
 * toggle and the row share one pair of handlers, which look at the event's target to choose
 * between opening, checking and selecting. The outcome goes to the callbacks in `RowState`;
 * nothing is stored here, so the options must be created again when that state changes.
 */
import type { KeyboardEvent, SyntheticEvent } from 'react'
import { focusAmong } from '../../foundation/keyboard/focusAmong'
import type { RowOptions, TreeId, TreeItem } from './treeItem'
import { checkDisplay, hasNestedItems } from './treeOperations'

/** What a row knows of its tree. */
export interface RowState<Item> {
  item: Item
  level?: number
  isOpen?: boolean
  openSections: readonly TreeId[]
  checkedItems: readonly TreeId[]
  showCheckBox?: boolean
  disableLabelSelection?: boolean
  isRowSelected: (item: Item) => boolean
  onToggle: (item: Item, isOpen: boolean) => void
  onCheckboxClick: (item: Item, isChecked: boolean) => void
  onItemClick: (item: Item) => void
}

/** The mouse and keyboard behaviour of a row, for the built-in row and for templates alike. */
export function createRowOptions<Item extends TreeItem>(row: RowState<Item>): RowOptions<Item> {
  const { item: own, level = 0, isOpen = false, showCheckBox = false } = row
  const { openSections, checkedItems, isRowSelected } = row
  // The row's own item is recognised by identity and uses `isOpen`; another item, passed by a
  // template, is looked up by id.
  const isItemOpen = (item: Item) => (item === own ? isOpen : openSections.includes(item.id))
  const toggle = (item: Item) => row.onToggle(item, !isItemOpen(item))
  const toggleCheck = (item: Item) => row.onCheckboxClick(item, !checkedItems.includes(item.id))

  function onClick(event: SyntheticEvent, item = own) {
    // Otherwise a click on the toggle would also reach the row around it and call `onToggle`
    // twice.
    event.stopPropagation()
    const target = event.target as Element
    if (target.closest('#toggle, #chevron-down')) return toggle(item)
    const isOnRow =
      target.matches('[data-component=TreeViewItem]') || target.id === `${item.id}-label`
    // A click elsewhere in the row, such as on its content, counts only if the item has a name or
    // allows row selection.
    if (!isOnRow && !item.name && !item.allowRowSelection) return
    // A parent is then toggled as well, but `onItemClick` is still called.
    if (row.disableLabelSelection && hasNestedItems(item)) toggle(item)
    row.onItemClick(item)
  }

  function onKeyDown(event: KeyboardEvent, item = own) {
    const target = event.target as Element
    const isOnCheckbox = showCheckBox && target.id === checkboxId(item)
    const activate = () => (isOnCheckbox ? toggleCheck(item) : onClick(event, item))
    const moveFocus = (to: 'previous' | 'next') =>
      focusAmong(target, 'TreeView', 'TreeViewItem', to)
    // For a text input only the up and down arrows are listed, so other keys keep their normal
    // effect and can be typed.
    const actions: Record<string, () => unknown> = {
      ArrowUp: () => moveFocus('previous'),
      ArrowDown: () => moveFocus('next'),
      ...(!item.isTextInput && {
        Enter: activate,
        ' ': activate,
        ArrowLeft: () => isItemOpen(item) && toggle(item),
        ArrowRight: () => !isItemOpen(item) && toggle(item),
      }),
    }
    // A listed key is consumed even if it changes nothing, such as Right on an open item.
    const action = actions[event.key]
    if (!action) return
    event.preventDefault()
    // The toggle and the row around it both carry this handler.
    event.stopPropagation()
    action()
  }

  const handlers = { onClick, onKeyDown, role: 'button' } as const
  return {
    ...{ item: own, level, isOpen, showCheckBox, openSections, checkedItems, isRowSelected },
    hasNestedItems: hasNestedItems(own),
    getToggleProps: () => ({ ...handlers, id: 'toggle', tabIndex: -1 }),
    // `onClick` and the drag code find the row by this component name, so the values must stay
    // equal.
    getItemRowProps: () => ({ ...handlers, dataComponent: 'TreeViewItem', tabIndex: 0 }),
    getCheckboxProps: () => ({
      id: checkboxId(own),
      name: own.name,
      ...checkDisplay(own, checkedItems),
      // Spread onto a check box, it is called with the change record instead of an item.
      onChange: (given) => toggleCheck(given && 'id' in given ? given : own),
    }),
  }
}

function checkboxId(item: TreeItem) {
  return `checkbox-${item.id}`
}
