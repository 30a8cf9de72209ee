/*
 * Shows the point tree in a side panel, narrows it by a search text and lets its points be
 * dragged. Typed text becomes the filter after a debounce, and the filter is the key of the tree
 * below, so a new search forgets which sections the user had opened. Within one search the open
 * sections follow from what is found until the user toggles one; from then on the user's list
 * counts. Each row hands its element to the caller's `attachDrag` if it stands for a point.
 */
import { type KeyboardEvent, useCallback, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { TreeViewItemRow, TreeViewItemToggle } from '@/design/components/tree/TreeViewItemRow'
import { TreeViewSearchInput } from '@/design/components/tree/TreeViewSearchInput'
import { type VirtualTreeRow, VirtualTreeView } from '@/design/components/tree/VirtualTreeView'
import { Spinner } from '@/design/foundation/feedback/Spinner'
import { useDebounce } from '@/design/foundation/hooks/useDebounce'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { Div, Span } from '@/design/foundation/styling/primitives'
import { SpinnerSize } from '@/design/foundation/theme/spinnerSize'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import type { DroppedPoint } from '@/unit/graphics/points/pointRules'
import type { PointTree } from '../../core/nodes/useParameterTree'
import { UnreadUnitsWarning } from '../frame/UnreadUnitsWarning'
import { filterPointTree, getSectionsToOpen, type PointTreeItem, toPointTree } from './pointTree'
import { SidePanel } from './SidePanel'

/** Makes a row draggable onto the canvas, and gives the call that ends it. Must keep its identity. */
export type AttachDrag = (row: HTMLElement, point: DroppedPoint) => (() => void) | undefined

interface ParameterTreePanelProps {
  tree: PointTree
  closePanel: () => void
  attachDrag: AttachDrag
}

const SEARCH_DELAY_MS = 500
/**
 * In pixels. The virtual list and its rows both take this value, and must agree on it.
 */
const ROW_HEIGHT = 38
const FILLING = { root: { display: 'flex', height: '100%' } } as const
const FOOT = { root: { display: 'flex', flex: 'none', height: ROW_HEIGHT } } as const

/** The points of the site by unit and kind, to be found and dragged onto either canvas. */
export function ParameterTreePanel({ tree, closePanel, attachDrag }: ParameterTreePanelProps) {
  const { parameterTree, isLoading, unreadUnits, refresh } = tree
  const { t } = useTranslation()
  const [typed, setTyped] = useState('')
  const filter = useDebounce(typed, SEARCH_DELAY_MS)
  // Kept until `parameterTree` changes, so that typing does not rebuild the tree or upset the
  // memos that depend on it.
  const items = useMemo(() => toPointTree(parameterTree), [parameterTree])
  // True from a keystroke until the filter has caught up. The spinner then stands in for the tree,
  // whose rows would still answer the former text.
  const isSearching = typed !== filter

  return (
    <SidePanel title={t('t895')} onClose={closePanel} testId="parameter-tree-panel">
      <TreeViewSearchInput
        name="treeFilter"
        label={t('t600')}
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
      />
      <UnreadUnitsWarning units={unreadUnits} onRetry={refresh} />
      <Div flex={1} minHeight={0}>
        {isSearching || (isLoading && items.length === 0) ? (
          <Spinner size={SpinnerSize.xSmall} styles={FILLING} />
        ) : (
          <FoundPoints key={filter} tree={items} {...{ filter, attachDrag }} />
        )}
      </Div>
      {isLoading && !isSearching && items.length > 0 && (
        <Spinner size={SpinnerSize.xxSmall} styles={FOOT} />
      )}
    </SidePanel>
  )
}

function FoundPoints(props: { tree: PointTreeItem[]; filter: string; attachDrag: AttachDrag }) {
  const { tree, filter, attachDrag } = props
  const { t } = useTranslation()
  const found = useMemo(() => filterPointTree(tree, filter), [tree, filter])
  // Until the user chooses, what is found opens also in a unit that answers later.
  const [chosen, choose] = useState<string[]>()
  // An empty `chosen` is a choice too: after the last section is closed, `??` keeps the empty list
  // and nothing springs open again.
  const openSections = useMemo(
    () => chosen ?? getSectionsToOpen(found, filter),
    [chosen, found, filter],
  )
  // The first toggle starts from the computed list. With A and B open by the search, closing A
  // stores just B, so B stays open.
  const toggle = (id: string) =>
    choose(
      openSections.includes(id) ? openSections.filter((it) => it !== id) : [...openSections, id],
    )

  return (
    <VirtualTreeView
      testId="parameterList-treeView"
      data={found}
      openSections={openSections}
      rowHeight={ROW_HEIGHT}
      rowTemplate={(row) => <ParameterTreeRow {...row} {...{ toggle, attachDrag }} />}
      emptyPlaceholder={<TitledEmptyState title={t('t2242')} size="small" />}
    />
  )
}

interface RowProps extends VirtualTreeRow<PointTreeItem> {
  toggle: (id: string) => void
  attachDrag: AttachDrag
}

function ParameterTreeRow({ item, level, isOpen, toggle, attachDrag }: RowProps) {
  const { spacing } = useTheme()
  const { id, name, point } = item
  // A unit without points, or a device whose parameters could not be read, has neither items nor a
  // point. Such a row gets no button role, no click and no drag.
  const hasNestedItems = item.items.length > 0
  // A ref callback that returns its cleanup, which React runs when the row goes or the callback
  // changes. Without the memo each render would detach and attach the drag again.
  const makeDraggable = useCallback(
    (row: HTMLDivElement | null) => (row && point ? attachDrag(row, point) : undefined),
    [point, attachDrag],
  )

  function onKeyDown(event: KeyboardEvent) {
    // Enter and Space toggle in both states, an arrow just where it changes something: ArrowRight
    // opens a closed row, ArrowLeft closes an open one.
    if (!['Enter', ' ', isOpen ? 'ArrowLeft' : 'ArrowRight'].includes(event.key)) return
    // Otherwise Space and the arrows would also scroll the list.
    event.preventDefault()
    toggle(id)
  }

  const asSection = { role: 'button', tabIndex: 0, 'aria-expanded': isOpen, onKeyDown }
  return (
    <TreeViewItemRow
      elRef={makeDraggable}
      testId={point ? 'parameter-tree-point' : 'parameter-tree-section'}
      title={name}
      height={ROW_HEIGHT}
      cursor={point ? 'grab' : hasNestedItems && 'pointer'}
      {...(hasNestedItems && { ...asSection, onClick: () => toggle(id) })}
    >
      <TreeViewItemToggle hasNestedItems={hasNestedItems} ml={`${level * spacing.xs}px`}>
        <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
      </TreeViewItemToggle>
      <Span {...singleLineStyles}>{name}</Span>
    </TreeViewItemRow>
  )
}
