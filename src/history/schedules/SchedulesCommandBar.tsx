/*
 * Draws the bar above a schedule, with tabs for calendar and table, a caption and an export
 * button. The view is owned by the parent: the tabs show it and report a change through
 * onViewChange. Screen size decides the layout, as a small screen gains a back button and moves
 * the caption below the bar. The export dialog is bound to the same rows and columns that the
 * parent displays.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { CommandBar, type CommandItem } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useIsSmallScreen } from '@/design/foundation/layout/useScreenSize'
import { Div } from '@/design/foundation/styling/primitives'
import { Tab } from '@/design/foundation/tabs/Tab'
import { Tabs } from '@/design/foundation/tabs/Tabs'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useModal } from '@/runtime/modals/useModal'
import { useUnit } from '@/runtime/site/UnitProvider'
import type { ScheduleColumnSet } from '@/unit/schedules/scheduleKinds'
import type { ScheduleRow } from '@/unit/schedules/scheduleRows'
import { ScheduleViewType } from '@/unit/schedules/vocabulary'
import { SchedulesExportModal } from './SchedulesExportModal'

interface SchedulesCommandBarProps {
  view: ScheduleViewType
  /**
   * When false, the calendar tab is left out and the table tab stands alone. The parent must then
   * pass the table view, or no tab would match the value.
   */
  hasCalendar: boolean
  /** Absent while they are being read. */
  rows: ScheduleRow[] | undefined
  columns: ScheduleColumnSet
  scheduleName: string
  /** Stands in the bar, or below it on a small screen. */
  caption: ReactNode
  onViewChange: (view: ScheduleViewType) => void
  onBack: () => void
}

export function SchedulesCommandBar(props: SchedulesCommandBarProps) {
  // Absent rows are treated like an empty list, so export is disabled during loading as well as
  // for a schedule without entries.
  const {
    view,
    hasCalendar,
    rows = [],
    columns,
    scheduleName,
    caption,
    onViewChange,
    onBack,
  } = props
  const { t } = useTranslation()
  const { palette } = useTheme()
  const { units } = useUnit()
  const isSmallScreen = useIsSmallScreen()
  // All units count, not just the first: stores A and B give "A-B". The name goes to the export
  // dialog.
  const storeName = units.map((unit) => unit.store_name).join('-')
  const [openExport] = useModal(SchedulesExportModal, { rows, columns, storeName, scheduleName })
  const hasRows = rows.length > 0

  // The chevron points down by itself, and the quarter turn makes it point left. Its text is not
  // displayed because the item is an icon only.
  const back: CommandItem = {
    key: 'back',
    text: t('t116'),
    iconOnly: true,
    iconProps: { glyph: ICON.CHEVRON_DOWN, rotate: 90 },
    tooltipProps: { disableToolTip: true },
    onClick: onBack,
  }
  // Rendered by hand because the bar has to hold tabs here instead of a button. The key of the
  // item becomes part of the test id: schedulesCommandBar-scheduleTabs-tabs.
  const tabs: CommandItem = {
    key: 'scheduleTabs',
    onRender: ({ key }) => (
      <Tabs
        testId={`schedulesCommandBar-${key}-tabs`}
        value={view}
        onChange={onViewChange}
        styles={{ root: { borderBottom: 'none', alignSelf: 'center' } }}
      >
        {hasCalendar && (
          <Tab
            value={ScheduleViewType.CALENDAR_VIEW}
            tab={t('t913')}
            props={{ root: { testId: 'tab-calenderView' } }}
          />
        )}
        <Tab
          value={ScheduleViewType.TABLE_VIEW}
          tab={t('t447')}
          props={{ root: { testId: 'tab-tableView' } }}
        />
      </Tabs>
    ),
  }
  // The tooltip changes along with the disabled state, so that it tells why there is nothing to
  // export.
  const exportItem: CommandItem = {
    key: 'export-schedules',
    text: t('t917'),
    iconOnly: true,
    iconProps: { glyph: ICON.SHARE },
    disabled: !hasRows,
    tooltipProps: { message: t(hasRows ? 't917' : 't3317'), placement: 'left' },
    onClick: openExport,
  }

  // The caption is drawn in exactly one place: among the far items on a large screen, in its own
  // strip on a small one. The left side is wider on a small screen, where it also holds the back
  // button.
  return (
    <>
      <CommandBar
        testId="schedules-commandBar"
        items={isSmallScreen ? [back, tabs] : [tabs]}
        farItems={isSmallScreen ? [exportItem] : [{ onRender: () => caption }, exportItem]}
        styles={{
          leftSide: { width: isSmallScreen ? '65%' : '40%' },
          rightSide: { maxWidth: '60%' },
        }}
      />
      {isSmallScreen && (
        <Div bg={palette.common.white} borderBottom={`1px solid ${palette.divider}`}>
          {caption}
        </Div>
      )}
    </>
  )
}
