/*
 * Draws the devices of one kind as a searchable, collapsible tree whose rows lead to the status
 * views. Polled nodes are first cut down to what a row shows, then filtered by the delayed search
 * text, and the result goes to a virtual list. Which rows are open is kept beside the exact tree
 * it belongs to, so a new search or a changed tree is noticed during rendering.
 */
import { memo, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { SkeletonRepeat } from '@/design/components/page-state/Skeleton'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { createRowOptions, type RowState } from '@/design/components/tree/rowOptions'
import { TreeViewItemRow, TreeViewItemToggle } from '@/design/components/tree/TreeViewItemRow'
import { TreeViewSearchInput } from '@/design/components/tree/TreeViewSearchInput'
import { type VirtualTreeRow, VirtualTreeView } from '@/design/components/tree/VirtualTreeView'
import { useDebounce } from '@/design/foundation/hooks/useDebounce'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { styled } from '@/design/foundation/styling/styled'
import { titleCutText } from '@/design/foundation/text/titleCutText'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { collectTreeIds } from '@/lib/trees'
import { findKindGlyph } from '@/runtime/devices/DeviceKindIcon'
import { useSteady } from '@/runtime/hooks/useSteady'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import { dropSecondClick } from '@/runtime/routing/dropSecondClick'
import type { DeviceNode } from '@/unit/devices/deviceRecord'
import { DeviceGroupType } from '@/unit/devices/enumerations'
import { getStatusPath } from './EquipmentTable'
import { filterTree } from './treeSearch'

interface DeviceTreeProps {
  nodes: readonly DeviceNode[]
  /**
   * Matters only while there is nothing to show: placeholder rows then stand where the empty
   * message would be.
   */
  isLoading: boolean
  /** Then an empty tree is no proof that there are no devices. */
  hasFailed: boolean
  /** Named above the tree. */
  unreadUnits?: readonly string[]
}

/** What the tree knows of a device. Values are left out, so that polls do not redraw it. */
interface TreeDevice extends Pick<DeviceNode, 'id' | 'name' | 'deviceType' | 'groupType'> {
  /**
   * Worked out once from the full node, because the reduced device no longer carries all its
   * fields.
   */
  kindGlyph: string | undefined
  items: TreeDevice[]
}

const SEARCH_DELAY_MS = 500
const ROW_HEIGHT = 38

/** The devices of one kind under a search field. It fills a column. */
export const DeviceTree = memo(function DeviceTree(props: DeviceTreeProps) {
  const { nodes, isLoading, hasFailed, unreadUnits = [] } = props
  const { t } = useTranslation()
  const [typed, setTyped] = useState('')
  // The field follows each keystroke, while the tree waits until typing pauses. Text of spaces
  // alone trims to an empty string and so shows the whole tree.
  const search = useDebounce(typed.trim(), SEARCH_DELAY_MS)
  // toTreeDevice makes new objects whenever nodes change, which would defeat the memo of
  // SearchedTree. Polls that differ only in values give equal trees, and useSteady is there to
  // hold on to the earlier one.
  const tree = useSteady(useMemo(() => nodes.map(toTreeDevice), [nodes]))

  return (
    <>
      <TreeViewSearchInput
        name="treeFilter"
        aria-label={t('t600')}
        placeholder={t('t600')}
        autoComplete="off"
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
      />
      {unreadUnits.length > 0 && (
        <StaleWarning>{t('t4121', { units: unreadUnits.join(', ') })}</StaleWarning>
      )}
      {/* The arrow keys move among the rows inside this mark. */}
      <Rows data-component="TreeView" onMouseOver={titleCutText}>
        <SearchedTree {...{ tree, search, isLoading, hasFailed }} />
      </Rows>
    </>
  )
})

/**
 * Kept apart from the search field so that a keystroke, which changes only the typed text, does
 * not render the list again.
 */
const SearchedTree = memo(function SearchedTree(props: {
  tree: TreeDevice[]
  search: string
  isLoading: boolean
  hasFailed: boolean
}) {
  const { tree, search, isLoading, hasFailed } = props
  const { t } = useTranslation()
  const navigate = useNavigate()
  // Must stay the same object until the tree or the search changes: the check below compares it by
  // identity, and a fresh array at each render would set state without end.
  const shown = useMemo(() => (search ? filterTree(tree, search) : tree), [tree, search])

  const [open, setOpen] = useState({ shown, ids: [] as string[] })
  // Setting state while rendering makes React start this component over before the rows are drawn,
  // so no stale set of open rows appears. A search opens everything it finds, and does so again if
  // the tree changes meanwhile. Once the search is cleared, the rows it opened stay open; without
  // a search, a changed tree keeps the open ids.
  if (open.shown !== shown) setOpen({ shown, ids: search ? collectTreeIds(shown) : open.ids })

  const actions: RowActions = {
    onToggle({ id }, isOpen) {
      // Taking the id out first keeps it from being listed twice when it is opened again.
      const others = open.ids.filter((other) => other !== id)
      setOpen({ shown, ids: isOpen ? [...others, id] : others })
    },
    onItemClick(device) {
      // A pure group has no status view to go to, so a click on its row leads nowhere. DeviceRow
      // gives it the default cursor for the same reason.
      if (device.groupType !== DeviceGroupType.GROUP_ONLY) void navigate(getStatusPath(device))
    },
  }

  return (
    <VirtualTreeView
      // What a search finds is shown from its top.
      key={search}
      testId="equipment-tree"
      data={shown}
      openSections={open.ids}
      rowHeight={ROW_HEIGHT}
      rowTemplate={(row) => <DeviceRow {...row} {...actions} />}
      emptyPlaceholder={
        isLoading ? (
          <SkeletonRepeat times={8} height={24} m="12px" opacity={0.5} />
        ) : (
          <TitledEmptyState
            title={t(hasFailed && !search ? 't66' : 't916')}
            size="small"
            styles={{ root: { height: 'auto', py: '32px' } }}
          />
        )
      }
    />
  )
})

type RowActions = Pick<RowState<TreeDevice>, 'onToggle' | 'onItemClick'>

function DeviceRow(props: VirtualTreeRow<TreeDevice> & RowActions) {
  const { item, level, isOpen } = props
  const { palette, spacing, typography } = useTheme()
  // The defaults are spread first, so whatever the row itself brings wins over them.
  const { hasNestedItems, getItemRowProps, getToggleProps } = createRowOptions({
    ...NOTHING_TO_CHOOSE,
    ...props,
  })

  // The capture handler runs before the click handlers of the row and its toggle, so
  // dropSecondClick gets each click first. A row without children leaves aria-expanded out
  // altogether, as there is nothing to expand.
  return (
    <TreeViewItemRow
      {...getItemRowProps()}
      onClickCapture={dropSecondClick}
      aria-expanded={hasNestedItems ? isOpen : undefined}
      fontWeight={typography.fontWeightBold}
      cursor={item.groupType === DeviceGroupType.GROUP_ONLY ? 'default' : 'pointer'}
      py={0}
    >
      {/* The row hears its clicks, and tells them from its own by this id. */}
      <TreeViewItemToggle
        id={getToggleProps().id}
        aria-hidden
        hasNestedItems={hasNestedItems}
        flex="none"
        cursor="pointer"
        ml={`${level * spacing.sm}px`}
      >
        <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
      </TreeViewItemToggle>
      <Icon glyph={item.kindGlyph} color={palette.text.disabled} styles={GLYPH_STYLES} />
      <span style={{ ...singleLineStyles, marginLeft: spacing.xxs }}>{item.name || 'Unknown'}</span>
    </TreeViewItemRow>
  )
}

/**
 * This and the constants below are read only when a row or the tree renders, by which time the
 * module has run to its end. Being outside the components, they stay the same objects from render
 * to render.
 */
const NOTHING_TO_CHOOSE = {
  openSections: [],
  checkedItems: [],
  isRowSelected: () => false,
  onCheckboxClick() {},
}

/**
 * Recurses through the items; a node without any gets an empty list, so code that walks the tree
 * need not check for a missing one.
 */
function toTreeDevice(node: DeviceNode): TreeDevice {
  const { id, name, deviceType, groupType, items = [] } = node
  const kindGlyph = findKindGlyph(node)
  return { id, name, deviceType, groupType, kindGlyph, items: items.map(toTreeDevice) }
}

const GLYPH_STYLES = { root: { flex: 'none' } }

/**
 * Takes the height that the search field and the warning leave in the parent's flex column. The
 * zero minimum lets it become smaller than its rows, rather than push the column taller.
 */
const Rows = styled('div')`
  flex: 1 1 0;
  min-height: 0;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
`
