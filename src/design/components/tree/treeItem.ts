import type { KeyboardEvent, ReactNode, SyntheticEvent } from 'react'
import type { ICON } from '../../foundation/icons/glyphs'
import type { CheckboxChange } from '../../foundation/inputs/Checkbox'

export type TreeId = string | number

/** Any further field of an item goes to its row element. */
export interface TreeItem {
  id: TreeId
  name?: string
  items?: readonly this[]
  /** The name of a constant of `ICON`; the label is then drawn as an icon button. */
  glyph?: keyof typeof ICON
  /** Draws the label's content instead of `name`. */
  rowTemplate?(row: TreeRow<this>): ReactNode
  subItem?: ReactNode
  /** Shown after the row of an item without nested items. */
  content?: ReactNode
  toolTipMessage?: string
  /** Enter, Space, Left and Right are left to a text input in the row. */
  isTextInput?: boolean
  /** The row responds to clicks even without a name. */
  allowRowSelection?: boolean
}

export type RowTemplate<Item> = (row: TreeRow<Item>) => ReactNode

export interface TreeRow<Item> {
  item: Item
  level: number
  options: RowOptions<Item>
}

/** A template that draws nested rows itself passes the nested item to the handlers. */
interface RowHandlers<Item> {
  onClick(event: SyntheticEvent, item?: Item): void
  onKeyDown(event: KeyboardEvent, item?: Item): void
  role: 'button'
  tabIndex: number
}

export interface RowOptions<Item> {
  item: Item
  level: number
  hasNestedItems: boolean
  showCheckBox: boolean
  openSections: readonly TreeId[]
  checkedItems: readonly TreeId[]
  isOpen: boolean
  isRowSelected(item: Item): boolean
  getToggleProps(): RowHandlers<Item> & { id: string }
  /** For `TreeViewItemRow`; any other element must set `dataComponent` as `data-component`. */
  getItemRowProps(): RowHandlers<Item> & { dataComponent: string }
  getCheckboxProps(): {
    id: string
    name?: string
    checked: boolean
    indeterminate: boolean
    onChange(item?: Item | CheckboxChange): void
  }
}
