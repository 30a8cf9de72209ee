import { type DragEvent, useRef } from 'react'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import type { TreeItem } from './treeItem'
import { DropPosition, dropPositionAt, moveTreeItem } from './treeOperations'

interface Gesture<Item> {
  item: Item
  position?: DropPosition
  newTree?: Item[]
  /** Put into the page by hand: templates draw rows that the tree knows nothing about. */
  placeholder: HTMLElement
}

interface DragOwner<Item> {
  data?: readonly Item[] | null
  onDataChange?: (tree: Item[]) => void
  onDragDrop?: () => void
}

/** Reordering by drag and drop: `onDragOver` is for the list, the others for its rows. */
export function useTreeDrag<Item extends TreeItem>({
  data,
  onDataChange,
  onDragDrop,
}: DragOwner<Item>) {
  const { palette } = useTheme()
  const current = useRef<Gesture<Item>>(undefined)

  return {
    onDragStart(event: DragEvent, item: Item) {
      event.dataTransfer.effectAllowed = 'move'
      current.current = { item: { ...item }, placeholder: createLine(palette.secondary.main) }
    },
    onDragOver(event: DragEvent) {
      const gesture = current.current
      if (!gesture || !(event.target instanceof Element)) return
      event.preventDefault()
      // The whole row is measured, not the label or glyph that happens to be under the pointer.
      const row = event.target.closest('[data-component=TreeViewItem], .tree-item-row > *')
      if (!row) return
      const { top, height } = row.getBoundingClientRect()
      const position = dropPositionAt(event.clientY - top, height)
      if (!position) return
      gesture.position = position
      row.parentElement?.[position === DropPosition.BEFORE ? 'before' : 'after'](
        gesture.placeholder,
      )
    },
    onDrop(event: DragEvent, target: Item) {
      const gesture = current.current
      if (!gesture) return
      event.preventDefault()
      gesture.newTree = moveTreeItem(data ?? [], gesture.item, target, gesture.position)
    },
    onDragEnd() {
      const gesture = current.current
      current.current = undefined
      gesture?.placeholder.remove()
      if (gesture?.newTree) onDataChange?.(gesture.newTree)
      onDragDrop?.()
    },
  }
}

function createLine(color: string) {
  const line = Object.assign(document.createElement('div'), {
    id: 'placeholder',
    className: 'placeholder',
  })
  // It takes no room, or the rows would move under the pointer.
  line.style.cssText = `position: relative; z-index: 1; width: 100%; height: 1px; margin-bottom: -1px;
    background: ${color}; pointer-events: none`
  return line
}
