/*
 * Draws the tree of schedules with an indent for each level, a chevron for groups and up to two
 * count badges. `TreeView` supplies the row handlers, the selection and the open sections, and
 * each row draws its own children by rendering itself again one level deeper. Opening and
 * selecting are both controlled from outside: a click is reported through the callbacks, and the
 * new state comes back as props.
 */
import { useTranslation } from 'react-i18next'
import { TreeView } from '@/design/components/tree/TreeView'
import { TreeViewItemRow } from '@/design/components/tree/TreeViewItemRow'
import type { RowOptions } from '@/design/components/tree/treeItem'
import { Badge } from '@/design/foundation/feedback/Badge'
import { Tooltip } from '@/design/foundation/feedback/Tooltip'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { ScheduleTreeNode } from '@/unit/schedules/vocabulary'

/**
 * `selectedId` and `openSections` hold node ids. `onOpenItem` is called for a node without
 * children, and that includes a group whose list is empty or has not arrived yet.
 */
interface SchedulesTreeViewProps {
  tree: ScheduleTreeNode[]
  selectedId: string
  openSections: string[]
  onOpenSectionChange: (ids: string[]) => void
  onOpenItem: (id: string) => void
}

/** A node with children only opens and closes. */
export function SchedulesTreeView(props: SchedulesTreeViewProps) {
  const { tree, selectedId, openSections, onOpenSectionChange, onOpenItem } = props
  return (
    <TreeView<ScheduleTreeNode>
      {...{ openSections, onOpenSectionChange }}
      testId="schedules-treeView"
      data={tree}
      selectedRow={{ id: selectedId }}
      onRowSelect={({ id, items }) => !items?.length && onOpenItem(id)}
      disableLabelSelection
      rowTemplate={(row) => <SchedulesTreeRow {...row} />}
      styles={{ root: { flex: '1 1 0', minHeight: 0, overflow: 'auto' } }}
    />
  )
}

interface SchedulesTreeRowProps {
  item: ScheduleTreeNode
  level: number
  options: RowOptions<ScheduleTreeNode>
}

/** Four levels and two counts have to fit a narrow pane. */
const INDENT = 12
/** Without it, a name that has no glyph would begin left of its parent's. */
const GLYPH_ROOM = 20

/**
 * Indents by level: at level 2 a row with a glyph starts at 24px, and one without starts at 2 * 12
 * + 20 = 44px. The chevron of a leaf is hidden rather than left out, so that it still takes its
 * room and names on one level line up.
 */
function SchedulesTreeRow({ item, level, options }: SchedulesTreeRowProps) {
  const { t } = useTranslation()
  const { palette } = useTheme()
  // A missing list counts as an empty one, so a group that is still loading looks and acts like a
  // leaf until its members come.
  const { id, name, glyph, items = [], totalCase, totalSchedules } = item
  // These two are taken out of the row props because they need the item as well as the event. Left
  // in the spread, they would be called with the event alone.
  const { onClick, onKeyDown, ...rowProps } = options.getItemRowProps()
  const isGroup = items.length > 0
  // Being open has an effect just for groups, since a leaf whose id is in the list has no children
  // to draw.
  const isOpen = options.openSections.includes(id)
  const isSelected = options.isRowSelected(item)

  return (
    <Div testId="schedules-treeViewContentDiv" flex={1} minWidth={0}>
      <TreeViewItemRow
        {...rowProps}
        isRowSelected={isSelected}
        aria-expanded={isGroup ? isOpen : undefined}
        bg={isSelected && palette.action.hover}
        style={{ gap: 6 }}
        onClick={(event) => onClick(event, item)}
        onKeyDown={(event) => onKeyDown(event, item)}
      >
        <Div
          testId={`${id}-tree-item`}
          display="flex"
          flex="none"
          ml={`${level * INDENT + (glyph ? 0 : GLYPH_ROOM)}px`}
          visibility={!isGroup && 'hidden'}
        >
          <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
        </Div>
        {glyph && <Icon glyph={ICON[glyph]} size={24} color={palette.text.disabled} />}
        <Div {...singleLineStyles} flex={1} textAlign="left">
          {name}
        </Div>
        <Count label={t('t956')} value={totalCase} bg="#7C7C7C" color={palette.common.white} />
        <Count label={t('t37')} value={totalSchedules} bg="#BFBEBE" color={palette.text.primary} />
      </TreeViewItemRow>
      {isOpen &&
        items.map((child) => (
          <SchedulesTreeRow key={child.id} item={child} level={level + 1} options={options} />
        ))}
    </Div>
  )
}

/**
 * An undefined value draws nothing, while 0 still gets a badge. The label is in the tooltip and in
 * the accessible name, because the number alone does not say what it counts.
 */
function Count(props: { label: string; value: number | undefined; bg: string; color: string }) {
  const { label, value, bg, color } = props
  if (value === undefined) return null
  return (
    <Tooltip message={label} placement="left" isDisabledOnMobile>
      <Div role="img" aria-label={`${label}: ${value}`} display="flex">
        <Badge isRound text={value} styles={{ root: { bg, color } }} />
      </Div>
    </Tooltip>
  )
}
