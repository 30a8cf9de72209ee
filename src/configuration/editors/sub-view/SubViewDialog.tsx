/*
 * Shows the table behind a row in a modal, with tabs and selectors above the polled rows. The
 * user's choice is the one state here: it goes into useSubView, which answers with the tab,
 * device, page and rows that fit it, and every change of tab or selector goes back into that
 * choice. Rows can open sub-views of their own, so a context counts the depth, which sets the size
 * of each dialog and leaves the pausing of alarm requests to the outermost.
 */
import { createContext, use, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Modal } from '@/design/foundation/modal/Modal'
import { Div } from '@/design/foundation/styling/primitives'
import { Tab } from '@/design/foundation/tabs/Tab'
import { Tabs } from '@/design/foundation/tabs/Tabs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useAlarm } from '@/runtime/alarms/AlarmProvider'
import { PollDisplay } from '@/runtime/page/PollDisplay'
import { ListRefreshInterval } from '@/unit/menus/enumerations'
import type { ConfigurationItem } from '@/unit/menus/listItem'
import { placeRows } from '@/unit/menus/listSearch'
import type { UnitRecord } from '@/unit/site/unitRecord'
import { ConfigurationItemList } from '../../list/ConfigurationItemList'
import { PlaceSelectors, SelectorBar } from '../../list/selectors'
import { RowComponentContext } from '../../rows/RowComponentContext'
import { type SubViewChoice, useSubView } from './useSubView'

interface SubViewDialogProps {
  item: ConfigurationItem
  unit: UnitRecord
  firstTabId?: string
  onTabChange: (tabId: string) => void
  onClose: () => void
}

/** How many sub-views lie under this one. */
const DepthContext = createContext(0)

/** The table behind a row: its tabs, its selectors and its rows. */
export function SubViewDialog(props: SubViewDialogProps) {
  const { item, unit, firstTabId, onTabChange, onClose } = props
  const { t } = useTranslation()
  const { palette } = useTheme()
  // The first tab is only a starting value. When the owner stores a new one after onTabChange,
  // nothing here is reset by it.
  const [choice, setChoice] = useState<SubViewChoice>({ tabId: firstTabId })
  const view = useSubView(item, unit, choice, ListRefreshInterval.DEFAULT)
  const { tabs, tab, list, isStale, getItemIsAuthorized } = view

  // Taken from context, so the list in this dialog draws its rows with whatever component the
  // surroundings provide.
  const Row = use(RowComponentContext)
  const depth = use(DepthContext)
  // Only the outermost dialog pauses. If a nested one did so too, its closing would start the
  // requests again while the outer one is still open.
  useAlarmPause(depth === 0)

  function chooseTab(tabId: string) {
    if (tabId === tab?.id) return
    // Group, subgroup and page are dropped, as they belong to the tab being left. The device is
    // kept, and useSubView looks for it among the new tab's devices.
    setChoice({ tabId, device: choice.device })
    onTabChange(tabId)
  }

  // Each a little smaller, so that the one under it shows.
  const share = `${Math.max(90 - 6 * depth, 60)}%`
  // Depth 0 gives 90%, depth 1 gives 84%, and from depth 5 on it stays at 60%. The maximum width
  // is set as well as the width, so both follow the same share.
  const size = { width: share, maxWidth: share, height: share }
  return (
    <Modal
      isOpen
      onClose={onClose}
      testId="sub-view"
      shouldCloseOnOverlayClick={false}
      fillsPhone
      style={{ content: size }}
      styles={{ contentContainer: { padding: 0, display: 'flex', flexDirection: 'column' } }}
      header={<Modal.Header title={view.device?.name ?? item.name} />}
    >
      {tabs.length > 1 && (
        <Tabs value={tab?.id} onChange={chooseTab} styles={{ root: { flex: 'none' } }}>
          {tabs.map(({ id, label }) => (
            <Tab key={id} value={id} tab={label} />
          ))}
        </Tabs>
      )}
      <Selectors {...{ view, choice }} onChange={(change) => setChoice({ ...choice, ...change })} />
      <Div flex="1 1 0" minHeight={0} bg={palette.common.bg}>
        <DepthContext value={depth + 1}>
          <PollDisplay
            poll={{
              data: list && placeRows(list),
              error: view.hasFailed,
              isRefreshing: view.isRetrying,
              refresh: view.retry,
            }}
            emptyText={t('t3402')}
          >
            {(rows) => (
              <ConfigurationItemList
                // Another page starts at its top, and takes over no edit.
                key={list && JSON.stringify({ ...view.page?.target, unit: list.unit.unit_addr })}
                {...{ Row, rows, isStale, getItemIsAuthorized }}
                isEditable
                onSave={view.save}
                onRead={view.readRows}
                onReset={view.readAgain}
              />
            )}
          </PollDisplay>
        </DepthContext>
      </Div>
    </Modal>
  )
}

/** Ends with the dialog, however that goes: closed, left by the browser's Back, or logged out. */
function useAlarmPause(isPausing: boolean) {
  const { setShouldRequest } = useAlarm()
  useEffect(() => {
    if (!isPausing) return
    setShouldRequest(false)
    return () => setShouldRequest(true)
  }, [isPausing, setShouldRequest])
}

interface SelectorsProps {
  view: ReturnType<typeof useSubView>
  choice: SubViewChoice
  onChange: (change: SubViewChoice) => void
}

function Selectors({ view: { tab, devices, device, page }, choice, onChange }: SelectorsProps) {
  // Those of the former tab would offer groups and pages that this one does not have.
  const ofThisTab = page?.target.menuId === tab?.id ? page : undefined
  // The page may still be the former one while the next is read, hence the fallbacks. A missing
  // multipage becomes NaN, which is not above 0 and so counts as no pages.
  const { groupnames, subgroupnames = [], multipage } = ofThisTab ?? {}
  const hasPlaces = subgroupnames.length > 1 || Number(multipage) > 0
  // With devices to choose from, the bar waits only until one is settled, even if there are no
  // places. Without devices it needs at least two subgroups or a multipage above 0.
  if (devices.length > 0 ? !device : !hasPlaces) return null

  return (
    <SelectorBar>
      <PlaceSelectors
        {...{ devices, subgroupnames, multipage, onChange }}
        choice={{ ...choice, device }}
        combo={tab?.combo}
        groupnames={device && groupnames}
      />
    </SelectorBar>
  )
}
