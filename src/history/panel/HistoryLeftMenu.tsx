import { use, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { TreeViewSearchInput } from '@/design/components/tree/TreeViewSearchInput'
import { Button } from '@/design/foundation/buttons/Button'
import { styled } from '@/design/foundation/styling/styled'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { HistoryPointConfig } from '@/unit/history/pointConfig'
import {
  assignNodeTypeNames,
  buildHistoryTreeItems,
  filterHistoryConfigs,
  groupHistoryConfigs,
} from '@/unit/history/pointGroups'
import { checkDatapointLimit } from '@/unit/history/pointSelection'
import type { HistoryView } from '../state/HistoryContext'
import { LeftPanelContext } from '../state/LeftPanelContext'
import { HistoryDateRangeSection } from './HistoryDateRangeSection'
import { HistoryPointTree } from './HistoryPointTree'

interface HistoryLeftMenuProps {
  view: HistoryView
  cfgs: readonly HistoryPointConfig[]
  /** Names the group, when all points form one. */
  deviceName?: string
  /** The range is the file's and cannot be changed, and there is no row to tick all points. */
  isHistoryImport?: boolean
  onDraw: () => void
}

export function HistoryLeftMenu(props: HistoryLeftMenuProps) {
  const { view, cfgs, deviceName, isHistoryImport = false, onDraw } = props
  const { dateRange, filterValue, update } = view
  const { t } = useTranslation()
  const { units } = useUnit()
  const { isSmallScreen, togglePanel } = use(LeftPanelContext)
  const [hasTimeFault, setTimeFault] = useState(false)

  const findTree = useMemo(() => {
    const named = assignNodeTypeNames(cfgs, t)
    return (filter: string) =>
      buildHistoryTreeItems(groupHistoryConfigs(filterHistoryConfigs(named, filter), deviceName))
  }, [cfgs, deviceName, t])
  const tree = useMemo(() => findTree(filterValue), [findTree, filterValue])

  function filter(text: string) {
    update({
      filterValue: text,
      openSections: text.trim() ? findTree(text).map(({ id }) => id) : [],
    })
  }

  function findObstacle() {
    if (!isHistoryImport && dateRange.endDate <= dateRange.startDate) return t('t3862')
    if (hasTimeFault) return `${t('t2045')} / ${t('t2047')}`
    return checkDatapointLimit(view.selectedItemsToDraw, t, units).message
  }
  const obstacle = findObstacle()

  return (
    <Column>
      <HistoryDateRangeSection
        {...{ dateRange, isHistoryImport }}
        setDateRange={(dateRange) => update({ dateRange })}
        onTimeFault={setTimeFault}
      />
      <TreeViewSearchInput
        testId="device-treeViewSearchInput"
        name="treeFilter"
        label={t('t600')}
        autoComplete="off"
        value={filterValue}
        onChange={(event) => filter(event.target.value)}
      />
      <HistoryPointTree {...{ view, tree }} hasSelectAll={!isHistoryImport} />
      <DrawStrip data-testid="history-treeview-draw-button-div">
        <Button
          testId="draw-history"
          variant="primary"
          block
          disabled={Boolean(obstacle)}
          keepsFocus
          toolTip={{ message: obstacle, placement: 'top' }}
          onClick={({ detail: clickCount }) => {
            // A unit runs one query: were the two starts to arrive swapped, the draw would fail.
            if (clickCount > 1) return
            onDraw()
            togglePanel(!isSmallScreen)
          }}
        >
          {t('t879')}
        </Button>
      </DrawStrip>
    </Column>
  )
}

// It scrolls only in a window too low for the tree's least height.
const Column = styled('div')`
  display: flex;
  flex-direction: column;
  height: 100%;
  overflow: hidden auto;
  /* A field that is typed in is brought into view above the strip with the button. */
  scroll-padding-bottom: 80px;
`

const DrawStrip = styled('div')`
  position: sticky;
  bottom: 0;
  z-index: 1;
  display: flex;
  padding: ${({ theme }) => theme.spacing.sm}px;
  border-top: 1px solid ${({ theme }) => theme.palette.divider};
  background: ${({ theme }) => theme.palette.common.white};
`
