import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { TitledEmptyState } from '@/design/components/page-state/TitledEmptyState'
import { type VirtualTreeRow, VirtualTreeView } from '@/design/components/tree/VirtualTreeView'
import { Button } from '@/design/foundation/buttons/Button'
import { Badge } from '@/design/foundation/feedback/Badge'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Icon } from '@/design/foundation/icons/Icon'
import { ControlledCheckbox } from '@/design/foundation/inputs/Checkbox'
import { styled } from '@/design/foundation/styling/styled'
import { collectTreeIds } from '@/lib/trees'
import type { HistoryTreeItem } from '@/unit/history/pointGroups'
import { removeHistorySelection, toggleHistorySelection } from '@/unit/history/pointSelection'
import type { HistoryView } from '../state/HistoryContext'
import { FoldButton, ROW_TEXT } from './panelParts'

interface HistoryPointTreeProps {
  view: HistoryView
  /** What the filter has left. */
  tree: readonly HistoryTreeItem[]
  hasSelectAll: boolean
}

const ROW_HEIGHT = 36

export function HistoryPointTree({ view, tree, hasSelectAll }: HistoryPointTreeProps) {
  const { t } = useTranslation()
  const checked = useMemo(() => new Set(view.checkedItems), [view.checkedItems])
  const allIds = useMemo(() => collectTreeIds(tree), [tree])
  const isAllChecked = allIds.every((id) => checked.has(id))
  const count = tree.flatMap(({ items = [] }) => items).filter(({ id }) => checked.has(id)).length

  return (
    <>
      {hasSelectAll && tree.length > 0 && (
        <SelectAll>
          <Choice>
            <ControlledCheckbox
              checked={isAllChecked}
              onChange={() => view.update({ checkedItems: isAllChecked ? [] : allIds })}
            />
            {t('t3889')}
          </Choice>
          {count > 0 && <Badge text={count} />}
        </SelectAll>
      )}
      <Rows>
        <VirtualTreeView
          // What a filter finds is shown from its top.
          key={view.filterValue}
          testId="treeview-container"
          data={tree}
          openSections={view.openSections}
          rowHeight={ROW_HEIGHT}
          rowTemplate={(row) => <HistoryTreeRow {...row} {...{ view, checked }} />}
          emptyPlaceholder={<TitledEmptyState title={t('t916')} size="small" />}
        />
      </Rows>
    </>
  )
}

interface HistoryTreeRowProps extends VirtualTreeRow<HistoryTreeItem> {
  view: HistoryView
  checked: ReadonlySet<string>
}

function HistoryTreeRow({ item, isOpen, view, checked }: HistoryTreeRowProps) {
  const { t } = useTranslation()
  const { id, title, items } = item
  const { checkedItems, openSections, update } = view
  const pointIds = items?.map((point) => point.id) ?? []
  const count = pointIds.filter((point) => checked.has(point)).length

  const checkbox = (
    <ControlledCheckbox
      testId={`${id}-checkbox`}
      aria-label={title}
      checked={checked.has(id)}
      indeterminate={count > 0 && !(checked.has(id) && count === pointIds.length)}
      onChange={() => update({ checkedItems: toggleHistorySelection(id, checkedItems, pointIds) })}
    />
  )
  const name = (
    <span data-testid={`${id}-title`} title={title} style={ROW_TEXT}>
      {title}
    </span>
  )
  if (!items) {
    return (
      <Row data-testid="history-treeViewContentDiv">
        <Choice style={{ paddingLeft: 36 }}>
          {checkbox}
          {name}
        </Choice>
      </Row>
    )
  }

  const others = openSections.filter((open) => open !== id)
  return (
    <Row data-testid="history-treeViewContentDiv">
      <Choice style={{ flex: 'none' }}>{checkbox}</Choice>
      <FoldButton
        type="button"
        data-testid={`${id}-tree-item`}
        aria-expanded={isOpen}
        onClick={() => update({ openSections: isOpen ? others : [...others, id] })}
      >
        <Icon glyph={ICON.CHEVRON_DOWN} size={16} rotate={isOpen ? 0 : -90} />
        {name}
      </FoldButton>
      {count > 0 && (
        <>
          <Badge text={count} />
          <Button
            testId="deviceMenu-tooltip-button"
            variant="tertiary"
            aria-label={t('t4408', { name: title })}
            iconProps={{ glyph: ICON.CLOSE, size: 16 }}
            flex="none"
            padding="8px"
            onClick={() =>
              update({ checkedItems: removeHistorySelection(id, checkedItems, pointIds) })
            }
          />
        </>
      )}
    </Row>
  )
}

const Rows = styled('div')`
  flex: 1 1 0;
  min-height: ${3 * ROW_HEIGHT}px;
`

const Row = styled('div')`
  display: flex;
  flex: none;
  align-items: center;
  height: ${ROW_HEIGHT}px;

  &:hover {
    background: ${({ theme }) => theme.palette.action.hover};
  }
`

const SelectAll = styled(Row)`
  padding-right: 32px;
  border-bottom: 1px solid ${({ theme }) => theme.palette.divider};
  font-weight: ${({ theme }) => theme.typography.fontWeightBold};
`

const Choice = styled('label')`
  display: flex;
  flex: 1;
  align-items: center;
  align-self: stretch;
  gap: ${({ theme }) => theme.spacing.xs}px;
  min-width: 0;
  padding-left: ${({ theme }) => theme.spacing.sm}px;
  cursor: pointer;
`
