import { memo, useDeferredValue, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { SkeletonRepeat } from '@/design/components/page-state/Skeleton'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { TreeView } from '@/design/components/tree/TreeView'
import { TreeViewItemRow, TreeViewItemToggle } from '@/design/components/tree/TreeViewItemRow'
import { TreeViewSearchInput } from '@/design/components/tree/TreeViewSearchInput'
import type { TreeRow } from '@/design/components/tree/treeItem'
import { useDebounce } from '@/design/foundation/hooks/useDebounce'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { styled } from '@/design/foundation/styling/styled'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { collectTreeIds } from '@/lib/trees'
import { findKindGlyph } from '@/runtime/devices/DeviceKindIcon'
import { useSteady } from '@/runtime/hooks/useSteady'
import { StaleWarning } from '@/runtime/page/PollDisplay'
import type { DeviceNode } from '@/unit/devices/deviceRecord'
import { DeviceGroupType } from '@/unit/devices/enumerations'
import { getStatusPath } from './EquipmentTable'
import { filterTree } from './treeSearch'

interface DeviceTreeProps {
  nodes: readonly DeviceNode[]
  isLoading: boolean
  /** Then an empty tree is no proof that there are no devices. */
  hasFailed: boolean
  /** Named above the tree. */
  unreadUnits?: readonly string[]
}

/** What the tree knows of a device. Values are left out, so that polls do not redraw it. */
interface TreeDevice extends Pick<DeviceNode, 'id' | 'name' | 'deviceType' | 'groupType'> {
  kindGlyph: string | undefined
  items: TreeDevice[]
}

const SEARCH_DELAY_MS = 500

/** The devices of one kind under a search field. It fills a column. */
export const DeviceTree = memo(function DeviceTree(props: DeviceTreeProps) {
  const { nodes, isLoading, hasFailed, unreadUnits = [] } = props
  const { t } = useTranslation()
  const [typed, setTyped] = useState('')
  // Hundreds of rows may open at once, and the typing must go on meanwhile.
  const search = useDeferredValue(useDebounce(typed, SEARCH_DELAY_MS))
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
      <Scroller>
        <SearchedTree {...{ tree, search, isLoading, hasFailed }} />
      </Scroller>
    </>
  )
})

const SearchedTree = memo(function SearchedTree(props: {
  tree: TreeDevice[]
  search: string
  isLoading: boolean
  hasFailed: boolean
}) {
  const { tree, search, isLoading, hasFailed } = props
  const { t } = useTranslation()
  const navigate = useNavigate()
  const shown = useMemo(() => (search ? filterTree(tree, search) : tree), [tree, search])

  const [open, setOpen] = useState({ shown, ids: [] as string[] })
  if (open.shown !== shown) setOpen({ shown, ids: search ? collectTreeIds(shown) : open.ids })

  function openDevice(device: TreeDevice) {
    if (device.groupType !== DeviceGroupType.GROUP_ONLY) void navigate(getStatusPath(device))
  }

  return (
    <TreeView<TreeDevice>
      testId="equipment-tree"
      data={shown}
      openSections={open.ids}
      onOpenSectionChange={(ids) => setOpen({ shown, ids })}
      onRowSelect={openDevice}
      rowTemplate={(row) => <Branch {...row} />}
      emptyPlaceholder={
        <li>
          {isLoading && <SkeletonRepeat times={8} height={24} m="12px" opacity={0.5} />}
          {!isLoading && (
            <TitledEmptyState
              title={t(hasFailed && !search ? 't66' : 't916')}
              size="small"
              styles={{ root: { py: '32px' } }}
            />
          )}
        </li>
      }
    />
  )
})

/** A row, followed by the rows below it while it is open. */
function Branch({ item, level, options }: TreeRow<TreeDevice>) {
  const { palette, spacing, typography } = useTheme()
  const hasNestedItems = item.items.length > 0
  const isOpen = hasNestedItems && options.openSections.includes(item.id)
  const row = options.getItemRowProps()

  return (
    <div style={{ width: '100%' }}>
      <TreeViewItemRow
        {...row}
        aria-expanded={hasNestedItems ? isOpen : undefined}
        fontWeight={typography.fontWeightBold}
        cursor={item.groupType === DeviceGroupType.GROUP_ONLY ? 'default' : 'pointer'}
        py={0}
        onClick={(event) => row.onClick(event, item)}
        onKeyDown={(event) => row.onKeyDown(event, item)}
      >
        {/* The row hears its clicks, and tells them from its own by this id. */}
        <TreeViewItemToggle
          id={options.getToggleProps().id}
          aria-hidden
          hasNestedItems={hasNestedItems}
          flex="none"
          cursor="pointer"
          ml={`${level * spacing.sm}px`}
        >
          <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
        </TreeViewItemToggle>
        <Icon glyph={item.kindGlyph} color={palette.text.disabled} styles={GLYPH_STYLES} />
        <span style={{ ...singleLineStyles, marginLeft: spacing.xxs }}>
          {item.name || 'Unknown'}
        </span>
      </TreeViewItemRow>
      {isOpen &&
        item.items.map((child) => (
          <Branch key={child.id} item={child} level={level + 1} options={options} />
        ))}
    </div>
  )
}

function toTreeDevice(node: DeviceNode): TreeDevice {
  const { id, name, deviceType, groupType, items = [] } = node
  const kindGlyph = findKindGlyph(node)
  return { id, name, deviceType, groupType, kindGlyph, items: items.map(toTreeDevice) }
}

const GLYPH_STYLES = { root: { flex: 'none' } }

// Contained, so that a poll's new values do not have the browser lay out all these rows again.
const Scroller = styled('div')`
  flex: 1 1 0;
  overflow: auto;
  contain: strict;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
`
