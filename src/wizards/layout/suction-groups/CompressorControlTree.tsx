/*
 * Draws the layout's compressor controls as a tree with four columns, in which the user picks the
 * target for cases. The tree data comes from the layout context, while the open and selected items
 * live in the assignment, so the cases table reacts to a click here. Each row turns clicks into
 * calls of setOpen and select, and is redrawn from the state that results. The header and the rows
 * share one grid, which keeps their columns in line.
 */
import { useTranslation } from 'react-i18next'
import { createRowOptions } from '@/design/components/tree/rowOptions'
import { TreeViewItemRow, TreeViewItemToggle } from '@/design/components/tree/TreeViewItemRow'
import { type VirtualTreeRow, VirtualTreeView } from '@/design/components/tree/VirtualTreeView'
import { Badge } from '@/design/foundation/feedback/Badge'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { singleLineStyles } from '@/design/foundation/inputs/fieldLook'
import { Div } from '@/design/foundation/styling/primitives'
import { styled } from '@/design/foundation/styling/styled'
import type { LayoutTreeNode } from '@/unit/layout/layoutRow'
import { countPackCases } from '@/unit/layout/layoutTree'
import { FillingFrame } from '../cells/FillingFrame'
import { useRefriglayout } from '../RefrigLayoutProvider'
import type { CaseAssignment } from './useCaseAssignment'

/**
 * The virtual tree places rows by this height, and each row is drawn with it. If the two differed,
 * rows would overlap or leave gaps. Header reads it while the module loads, so it must be declared
 * above that.
 */
const ROW_HEIGHT = 42

export function CompressorControlTree({ assignment }: { assignment: CaseAssignment }) {
  const { t } = useTranslation()
  const { compressorControlData } = useRefriglayout()
  return (
    <FillingFrame minWidth={500}>
      <Div display="flex" flexDirection="column" height="100%">
        <Header style={COLUMNS}>
          {['t76', 't57', 't355', 't4792'].map((title) => (
            <span key={title}>{t(title)}</span>
          ))}
        </Header>
        <div data-component="TreeView" style={{ flex: '1 1 0', minHeight: 0 }}>
          <VirtualTreeView
            testId="suctionGroup-compressor-treeviewtable"
            data={compressorControlData}
            openSections={assignment.openIds}
            rowHeight={ROW_HEIGHT}
            rowTemplate={(row) => <CompressorControlTreeRow {...row} assignment={assignment} />}
          />
        </div>
      </Div>
    </FillingFrame>
  )
}

type RowProps = VirtualTreeRow<LayoutTreeNode> & { assignment: CaseAssignment }

/**
 * Takes the assignment out of the props, so that only the tree's own row fields go on to
 * createRowOptions.
 */
function CompressorControlTreeRow({ assignment, ...row }: RowProps) {
  const { item, level, isOpen } = row
  // One item at most is selected. Before the first click selectedId is undefined, which matches no
  // row.
  const isRowSelected = item.id === assignment.selectedId
  const { hasNestedItems, getItemRowProps, getToggleProps } = createRowOptions({
    ...row,
    openSections: assignment.openIds,
    checkedItems: [],
    // Toggling and selecting are separate: opening a branch leaves the target as it was, and
    // choosing a target does not open it.
    isRowSelected: () => isRowSelected,
    onToggle: ({ id }, opens) => assignment.setOpen(id, opens),
    onItemClick: ({ id }) => assignment.select(id),
    // The tree has no boxes: cases are ticked in the table beside it, so nothing is passed as
    // checked and this does nothing.
    onCheckboxClick() {},
  })

  // A row without nested items gets no aria-expanded at all, since false would announce a closed
  // branch. Each level moves the toggle 16 px to the right, so level 2 starts at 32 px. Only rows
  // at level 0 carry the badge with the count of cases.
  return (
    <TreeViewItemRow
      {...getItemRowProps()}
      isRowSelected={isRowSelected}
      aria-expanded={hasNestedItems ? isOpen : undefined}
      style={{ ...COLUMNS, height: ROW_HEIGHT, cursor: 'pointer' }}
    >
      <Div testId="parent-device-div" display="flex" alignItems="center">
        <TreeViewItemToggle
          {...getToggleProps()}
          {...{ hasNestedItems, isRowSelected }}
          style={{ marginLeft: 16 * level }}
          aria-hidden
        >
          <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
        </TreeViewItemToggle>
        <Div testId="device-icon" display="flex" flex="none" mx="4px">
          <Icon glyph={item.icon} />
        </Div>
        <Div testId="device-name" {...singleLineStyles}>
          {item.name}
        </Div>
      </Div>
      <span>{item.address}</span>
      <span style={singleLineStyles}>{item.model}</span>
      <div>{level === 0 && <Badge text={countPackCases(item.items)} size="sm" />}</div>
    </TreeViewItemRow>
  )
}

/**
 * The name column gets three of six parts: 600 px of room gives 300 px for it and 100 px for each
 * of the others. The minimum of 0 lets long texts shrink instead of widening their column, which
 * would push a row out of line with the header.
 */
const COLUMNS = {
  display: 'grid',
  gridTemplateColumns: 'minmax(0, 3fr) repeat(3, minmax(0, 1fr))',
} as const

const Header = styled('div')`
  align-items: center;
  box-sizing: border-box;
  min-height: ${ROW_HEIGHT}px;
  padding: 0 ${({ theme }) => theme.spacing.xs}px;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  color: ${({ theme }) => theme.palette.text.secondary};
  font-size: ${({ theme }) => theme.typography.fontSizeSmall};
  text-transform: uppercase;
`
