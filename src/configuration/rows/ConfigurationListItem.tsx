import { memo, useRef, useState } from 'react'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import { bodyText } from '@/design/foundation/theme/bodyText'
import { lighten } from '@/design/foundation/theme/colors'
import { isDeepEqual } from '@/lib/equality'
import { useReachedUnit } from '@/runtime/site/useReachedUnit'
import { buildDeviceKey } from '@/unit/devices/deviceIds'
import { isFileListItem } from '@/unit/menus/editTypes'
import type { ItemChange, ReadList } from '@/unit/menus/itemChanges'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { hasNote } from './NoteIcon'
import { RowComponentContext } from './RowComponentContext'
import { RowContent, type RowContentProps } from './RowContent'
import { getRowHeight } from './rowLayout'
import type { ItemRenderer, ReadListItems, SaveListItem, WizardInputs } from './rowTypes'
import { KeepRowContext } from './useKeepRow'

export interface ListItemProps extends WizardInputs {
  item: ConfigurationItem
  /** The page that the row is from, with what that page was read for. */
  list: ReadList
  htmlId: string
  /** Whether the list allows editing. */
  isEditable: boolean
  isAuthorized: boolean
  /** The list is being read again. */
  isUpdating?: boolean
  /** The screen has moved on to another device, group or page, whose rows have not come yet. */
  isStale?: boolean
  isSearchable?: boolean
  /** Whether note icons are shown. */
  showTooltip?: boolean
  itemRenderer?: ItemRenderer
  onSave: SaveListItem
  /** Without it, the rows count as they are shown. */
  onRead?: ReadListItems
  onReset?: () => void
  /** While the row is edited or written, or has a dialog open, it must stay mounted. */
  onEditingChange?: (isEditing: boolean) => void
}

/** One row of a configuration list. Neither `list` nor the callbacks need keep their identity. */
export function ConfigurationListItem(props: ListItemProps) {
  return (
    <RowComponentContext value={ConfigurationListItem}>
      {/* What was typed for one setting must never be saved to another that takes its place. */}
      <Row key={getIdentity(props)} {...props} />
    </RowComponentContext>
  )
}

function getIdentity({ item, list }: ListItemProps): string {
  const { unit, menuId, device, group, subgroup, page, arg1Override } = list
  const context = [unit.unit_addr, menuId, device && buildDeviceKey(device), group, subgroup, page]
  // Files move up when one goes, and differ in nothing but their names.
  const row = [
    item.li,
    item.pnum,
    item.bnum,
    item.ef,
    item.token,
    isFileListItem(item) && item.name,
  ]
  return [...context, arg1Override, ...row].join('/')
}

function Row(props: ListItemProps) {
  const { list, onSave, onRead, onReset, onEditingChange, handleBrowse, ...rest } = props
  const { isUpdating, ...drawn } = rest
  const unit = useReachedUnit(list.unit)
  // Set while drawing, since editors read the list then, too.
  const latest = useRef(props)
  latest.current = unit === list.unit ? props : { ...props, list: { ...list, unit } }

  const [{ keepRow, ...callbacks }] = useState(() => {
    let users = 0
    return {
      getList: () => latest.current.list,
      onSave: (item: ConfigurationItem, change: ItemChange) =>
        latest.current.onSave(item, change, latest.current.list),
      async readAgain() {
        const { onRead, list } = latest.current
        return onRead ? onRead(list) : list.items
      },
      onReset: () => latest.current.onReset?.(),
      handleBrowse: (file: File | undefined, item: ConfigurationItem) =>
        latest.current.handleBrowse?.(file, item),
      keepRow() {
        if (++users === 1) latest.current.onEditingChange?.(true)
        return () => {
          if (--users === 0) latest.current.onEditingChange?.(false)
        }
      },
    }
  })

  return (
    <KeepRowContext value={keepRow}>
      <DrawnRow
        {...drawn}
        {...callbacks}
        menuId={list.menuId}
        isUpdating={Boolean(isUpdating) && hasNote(props.item)}
      />
    </KeepRowContext>
  )
}

/** A poll gives every row a new record; only a row whose record differs is drawn again. */
const DrawnRow = memo(function DrawnRow({
  isStale,
  ...props
}: RowContentProps & { isStale?: boolean }) {
  return (
    <Line testId="configuration-row" inert={isStale}>
      <Content minHeight={getRowHeight(props.item) - 1}>
        <RowContent {...props} />
      </Content>
    </Line>
  )
}, isDeepEqual)

const Line = styled(Div).attrs(({ theme }) => bodyText(theme))`
  padding: 0 ${({ theme }) => theme.spacing.xxs}px 0 ${({ theme }) => theme.spacing.md}px;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  color: ${({ theme }) => theme.palette.text.primary};
  background: ${({ theme }) => theme.palette.common.white};

  /* Leads the eye from a label to its value, which may be far apart. */
  &:hover,
  &:focus-within {
    background: ${({ theme }) => lighten(theme.palette.action.hover, 0.4)};
  }

  &[inert] {
    opacity: 0.5;
    /* A quick unit answers before anything fades. */
    transition: opacity 150ms 150ms;
  }
`

const Content = styled(Div)`
  display: flex;
  align-items: center;
  box-sizing: border-box;
  max-width: 1000px;
  margin: 0 auto;
  padding: 3px 0;
`
