/*
 * Draws a tree as one list and keeps track of which items are open, checked and selected, either
 * in its own state or for an owner who passes the matching prop. That state goes down to the rows
 * through TreeViewItems, and a row's action comes back through toggle, check or select, which tell
 * the owner or set the local state. Drag handlers come from useTreeDrag, and without items a
 * placeholder is drawn.
 */
import { type ElementType, type ReactNode, useState } from 'react'
import { useSeededState } from '../../foundation/hooks/useSeededState'
import { Div, Ul } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { titleCutText } from '../../foundation/text/titleCutText'
import { type TreeViewItemProps, TreeViewItems } from './TreeViewItem'
import type { RowTemplate, TreeId, TreeItem } from './treeItem'
import { collectItemIds, withCheck } from './treeOperations'
import { useTreeDrag } from './useTreeDrag'

export interface TreeViewProps<Item extends TreeItem> {
  data?: readonly Item[] | null
  /**
   * Ids that are not in the tree may be listed and are kept, since a toggle takes out only the
   * toggled id.
   */
  openSections?: readonly TreeId[]
  onOpenSectionChange?: (openSections: Item['id'][]) => void
  selectedRow?: Pick<TreeItem, 'id'> | null
  onRowSelect?: (item: Item) => void
  showCheckBox?: boolean
  checkedItems?: readonly TreeId[]
  defaultCheckedItems?: readonly TreeId[]
  onCheckedItemsChange?: (checkedItems: Item['id'][]) => void
  /** The ids that are checked and unchecked together with an item. */
  getChildrenToCheck?: (item: Item) => TreeId[]
  allowDragAndDrop?: boolean
  onDataChange?: (tree: Item[]) => void
  onDragDrop?: () => void
  /** Draws each top-level row completely, nested rows included. */
  rowTemplate?: RowTemplate<Item>
  emptyPlaceholder?: ReactNode
  itemAs?: ElementType
  /** A click on a parent's label opens or closes it as well. */
  disableLabelSelection?: boolean
  styles?: PartStyles & { row?: TreeViewItemProps<Item>['styles'] }
  testId?: string
}

export function TreeView<Item extends TreeItem>(props: TreeViewProps<Item>) {
  const { data, selectedRow, allowDragAndDrop, getChildrenToCheck = collectItemIds } = props
  // onDragOver goes on the list, which the rows' dragover events bubble up to; the other handlers
  // go to the single rows.
  const { onDragOver, ...rowDragHandlers } = useTreeDrag(props)

  // The first top-level item starts open. The data is looked at in the first render only, so items
  // that arrive later open nothing by themselves.
  const [ownOpenSections, setOwnOpenSections] = useState(data?.[0] ? [data[0].id] : [])
  const openSections = props.openSections ?? ownOpenSections
  function toggle(item: Item, isOpen: boolean) {
    // Taking the id out first keeps it from being listed twice: with [7], opening 1 gives [7, 1],
    // and closing it gives [7] again.
    const others = openSections.filter((id) => id !== item.id)
    const report = props.onOpenSectionChange ?? setOwnOpenSections
    report(isOpen ? [...others, item.id] : others)
  }

  const [ownCheckedItems, setOwnCheckedItems] = useState(props.defaultCheckedItems ?? [])
  const checkedItems = props.checkedItems ?? ownCheckedItems
  function check(item: Item, isChecked: boolean) {
    // The owner's callback counts only together with checkedItems; without that list the ticks are
    // kept here.
    const report = (props.checkedItems && props.onCheckedItemsChange) ?? setOwnCheckedItems
    report(withCheck(checkedItems, item.id, getChildrenToCheck(item), isChecked))
  }

  // Rows are compared by id, so the owner may pass a fresh object for the same row.
  const [selectedId, setSelectedId] = useSeededState(selectedRow?.id)
  function select(item: Item) {
    props.onRowSelect?.(item)
    // While the owner passes a selectedRow, a click is reported but does not set the mark here.
    if (!selectedRow) setSelectedId(item.id)
  }

  return (
    <Ul
      data-component="TreeView"
      testId={props.testId}
      m={0}
      p={0}
      listStyle="none"
      onMouseOver={titleCutText}
      onDragOver={allowDragAndDrop ? onDragOver : undefined}
      {...props.styles?.root}
    >
      {data?.length ? (
        <TreeViewItems<Item>
          items={data}
          as={props.itemAs}
          openSections={openSections}
          checkedItems={checkedItems}
          showCheckBox={props.showCheckBox}
          allowDragAndDrop={allowDragAndDrop}
          rowTemplate={props.rowTemplate}
          disableLabelSelection={props.disableLabelSelection}
          styles={props.styles?.row}
          isRowSelected={(item) => item.id === selectedId}
          onToggle={toggle}
          onCheckboxClick={check}
          onItemClick={select}
          {...rowDragHandlers}
        />
      ) : (
        (props.emptyPlaceholder ?? <Div>No Data</Div>)
      )}
    </Ul>
  )
}
