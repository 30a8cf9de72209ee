/*
 * Draws the rows of a tree by recursion: TreeViewItems maps a list to TreeViewItem, which draws
 * one row and, while it is open, another TreeViewItems one level deeper. The settings from the top
 * are passed on unchanged, and createRowOptions turns them, for each item, into the state and
 * handlers that the built-in row or a template uses. BuiltInRow puts together the toggle, the
 * check box and the label. No state is kept here, so each action goes up through the callbacks in
 * the props.
 */
import type { DragEvent, ElementType } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { Tooltip } from '../../foundation/feedback/Tooltip'
import { ICON } from '../../foundation/icons/glyphs'
import { Icon } from '../../foundation/icons/Icon'
import { ControlledCheckbox } from '../../foundation/inputs/Checkbox'
import { singleLineStyles } from '../../foundation/inputs/fieldLook'
import { Div, Li, Ul } from '../../foundation/styling/primitives'
import type { PartStyles } from '../../foundation/styling/styleProps'
import { uniqueIds } from '../../foundation/table/records'
import { bodyText } from '../../foundation/theme/bodyText'
import { useTheme } from '../../foundation/theme/ThemeProvider'
import { spacingPx } from '../../foundation/theme/theme'
import { createRowOptions, type RowState } from './rowOptions'
import { TreeViewItemRow, TreeViewItemToggle } from './TreeViewItemRow'
import type { RowTemplate, TreeItem, TreeRow } from './treeItem'

type DragHandler<Item> = (event: DragEvent, item: Item) => void

export interface TreeViewItemProps<Item> extends RowState<Item> {
  as?: ElementType
  allowDragAndDrop?: boolean
  rowTemplate?: RowTemplate<Item>
  styles?: PartStyles<'root' | 'nestedColumn'>
  testId?: string
  onDragStart?: DragHandler<Item>
  onDragEnd?: DragHandler<Item>
  onDrop?: DragHandler<Item>
}

export function TreeViewItem<Item extends TreeItem>(props: TreeViewItemProps<Item>) {
  const { item, rowTemplate, styles } = props
  const theme = useTheme()
  const options = createRowOptions(props)
  const { level, hasNestedItems, isOpen } = options
  const row = { item, level, options }

  // A nested list item lies inside those of its parents, so a drag event would bubble through all
  // of them. Dragging Ice cream would then call the handler for Ice cream, Frozen and Pack in
  // turn; stopping it leaves the innermost item only. The event is stopped even if no handler was
  // given.
  const innermost = (handler?: DragHandler<Item>) => (event: DragEvent) => {
    event.stopPropagation()
    handler?.(event, item)
  }
  // Without allowDragAndDrop this is false or undefined, and spreading that adds no props.
  const dragProps = props.allowDragAndDrop && {
    draggable: true,
    onDragStart: innermost(props.onDragStart),
    onDragEnd: innermost(props.onDragEnd),
    onDrop: innermost(props.onDrop),
  }

  // A rowTemplate replaces the row, its nested list and the content beside it, so the template has
  // to draw nested items itself. Otherwise the nested list gets all the props of this row, with
  // only items and level replaced.
  return (
    <Li
      className="tree-item-row"
      {...theme.typography.button}
      fontWeight={theme.typography.fontWeightRegular}
      color={theme.palette.primary.main}
      position="relative"
      display="flex"
      alignItems="center"
      cursor="pointer"
      {...dragProps}
      {...styles?.root}
      testId={props.testId}
    >
      {rowTemplate ? (
        rowTemplate(row)
      ) : (
        <>
          <Div flex={1} textAlign="left" {...singleLineStyles} {...styles?.nestedColumn}>
            <Div mr={spacingPx(theme).xxs}>
              <BuiltInRow row={row} as={props.as} />
            </Div>
            {isOpen && hasNestedItems && (
              <Ul m={0} p={0}>
                <TreeViewItems<Item> {...props} items={item.items ?? []} level={level + 1} />
              </Ul>
            )}
          </Div>
          {!hasNestedItems && item.content}
        </>
      )}
    </Li>
  )
}

/** The rows of one list of the tree. */
export function TreeViewItems<Item extends TreeItem>({
  items,
  ...settings
}: Omit<TreeViewItemProps<Item>, 'item'> & { items: readonly Item[] }) {
  // React needs different keys within one list, so they are made from all its ids together and
  // matched to the items by index.
  const keys = uniqueIds(items.map(({ id }) => id))
  // For a nested list, settings still holds the item and isOpen of the parent row, so both must be
  // set after the spread. In the other order each child would be drawn as its parent.
  return items.map((item, index) => (
    <TreeViewItem<Item>
      key={keys[index]}
      {...settings}
      item={item}
      isOpen={settings.openSections.includes(item.id)}
    />
  ))
}

function BuiltInRow<Item extends TreeItem>({ row, as }: { row: TreeRow<Item>; as?: ElementType }) {
  const { item, level, options } = row
  const { hasNestedItems, isOpen, showCheckBox } = options
  // The named fields are the ones drawn here or by TreeViewItem. What is left in fields goes to
  // the row element as props, so any further field in the data ends up there.
  const { id, name, items, glyph, rowTemplate, subItem, content, toolTipMessage, ...fields } = item
  const isRowSelected = options.isRowSelected(item)
  const { xxs } = spacingPx(useTheme())

  // The order of the spreads decides who wins: an item's own fields override the row props and
  // aria-expanded, but not the id, which is set last and as text because ids may be numbers. On a
  // leaf aria-expanded is undefined, which leaves the attribute out.
  return (
    <TreeViewItemRow
      {...{ as, isRowSelected, showCheckBox }}
      {...options.getItemRowProps()}
      aria-expanded={hasNestedItems ? isOpen : undefined}
      {...elementFields(fields)}
      id={String(id)}
    >
      {/* The row says whether it is open, and the arrow keys do the toggle's work. */}
      <TreeViewItemToggle
        {...options.getToggleProps()}
        {...{ level, hasNestedItems, isRowSelected }}
        aria-hidden
      >
        <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
      </TreeViewItemToggle>
      {showCheckBox && (
        <Div ml={xxs} display="flex">
          <ControlledCheckbox aria-label={name} {...options.getCheckboxProps()} />
        </Div>
      )}
      {items?.length === 0 && toolTipMessage ? (
        <Tooltip placement="right" message={toolTipMessage}>
          <RowLabel {...row} />
        </Tooltip>
      ) : (
        <RowLabel {...row} />
      )}
    </TreeViewItemRow>
  )
}

function RowLabel<Item extends TreeItem>(row: TreeRow<Item>) {
  const { id, name, glyph, subItem } = row.item
  const theme = useTheme()
  const { palette, typography } = theme
  // An item's own rowTemplate replaces the label alone, so the toggle, the check box and the
  // subItem stay, unlike with the rowTemplate of the whole tree.
  const label = row.item.rowTemplate ? row.item.rowTemplate(row) : name
  return (
    <Div ml={glyph ? 0 : spacingPx(theme).xs} minWidth={0}>
      {glyph ? (
        // Its clicks and keys go up to the row.
        <Button
          testId="no tree"
          variant="tertiary"
          tabIndex={-1}
          iconProps={{ glyph: ICON[glyph] }}
          styles={{
            root: { m: 0, p: 0, display: 'flex', fontWeight: 'inherit' },
            text: { color: palette.primary.main, fontSize: typography.fontSizeBase },
          }}
        >
          {label}
        </Button>
      ) : (
        <Div
          id={`${id}-label`}
          display="inline-block"
          maxWidth="100%"
          verticalAlign="top"
          {...singleLineStyles}
        >
          {label}
        </Div>
      )}
      {subItem && (
        <Div {...bodyText(theme)} color={palette.grey[100]}>
          {subItem}
        </Div>
      )}
    </Div>
  )
}

/** Without the two names that React keeps for itself, and that data may well use. */
function elementFields({ key, ref, ...fields }: Record<string, unknown>): object {
  // In a JSX spread, React would take a data field called key or ref as its own instead of passing
  // it on as a plain prop.
  return fields
}
