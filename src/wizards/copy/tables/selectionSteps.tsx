/*
 * Builds the wizard steps in which the user ticks parameters, alarms and graph points. The steps
 * differ in their descriptions, and selectionStep turns such a description into a component. There
 * the pages are built into rows, stripped of their head lines, filtered by the search and shown
 * with a tick column in front. useTickColumn does the writing, and both wizard buttons are locked
 * meanwhile.
 */
import { useMemo } from 'react'
import { ICON } from '@/design/foundation/icons/glyphs'
import type { CopyPage } from '@/unit/copy-settings/copyTable'
import {
  buildAlarmSelectionRows,
  buildGraphSelectionRows,
  buildParameterSelectionRows,
  countHeadLines,
  findChooseAllItems,
  type SelectionRow,
  type SelectionStep,
} from '@/unit/copy-settings/selectionRows'
import { CopyWizardStep } from '@/unit/menus/enumerations'
import { useButtonLocks, useRefrigCopy } from '../RefrigCopyProvider'
import { type StepHeading, StepPage, type StepProps } from '../StepPage'
import { PagedTable, type PagedTableIds } from './PagedTable'
import { type StepColumn, toStepTableIds } from './StepTable'
import { filterRows, usePagedList } from './usePagedList'
import { useTickColumn } from './useTickColumn'

interface Selection {
  step: SelectionStep
  heading: StepHeading
  /**
   * `levelWords` is the wizard's alarmListGroup, which SourceAlarmsStep fills from the options of
   * its first page.
   */
  buildRows: (pages: readonly CopyPage[], levelWords: readonly string[]) => SelectionRow[]
  columns: StepColumn<SelectionRow>[]
  placeholder: string
  testIds: PagedTableIds & { notice: string }
}

/**
 * Has no width, so it takes what the other columns leave; steps with further columns add one. As a
 * constant it must stand above the selectionStep calls that use it, whereas selectionStep itself
 * is hoisted and may follow them.
 */
const NAME_COLUMN: StepColumn<SelectionRow> = { title: 't76', draw: ({ name }) => name }

export const ParametersStep = selectionStep({
  step: CopyWizardStep.PARAMETERS,
  heading: {
    testId: 'parameters-flow-page-div',
    glyph: ICON.PARAMETERS,
    title: 't3442',
    subTitle: 't3443',
    helpText: 't3444',
  },
  buildRows: buildParameterSelectionRows,
  columns: [NAME_COLUMN],
  placeholder: 't4816',
  testIds: {
    ...toStepTableIds('paramters-flow-table', 'parameters-flow-table'),
    search: 'configuration-parameterPoint-searchInput',
    pageSelect: 'paramters-flow-table-selectInput',
    notice: 'parameterFlow-content-notification',
  },
})

export const AlarmsStep = selectionStep({
  step: CopyWizardStep.ALARMS,
  heading: {
    testId: 'alarms-flow-page-div',
    glyph: ICON.ALARM_URGENT,
    title: 't27',
    subTitle: 't3445',
  },
  buildRows: buildAlarmSelectionRows,
  columns: [
    { ...NAME_COLUMN, width: [120, 320] },
    { title: 't902', width: [95, 160], draw: ({ settings }) => settings },
    { title: 't599', draw: ({ actionValue }) => actionValue },
  ],
  placeholder: 't3414',
  testIds: {
    ...toStepTableIds('alarms-flow-table'),
    search: 'configuration-alarm-searchInput',
    pageSelect: 'alarms-flow-table-selectInput',
    notice: 'alarms-content-notification',
  },
})

export const GraphStep = selectionStep({
  step: CopyWizardStep.GRAPH,
  heading: { testId: 'graph-flow-page-div', glyph: ICON.GRAPH, title: 't3446', subTitle: 't3447' },
  buildRows: buildGraphSelectionRows,
  columns: [
    { ...NAME_COLUMN, width: [180, 320] },
    { title: 't540', draw: ({ interval }) => interval },
  ],
  placeholder: 't3401',
  testIds: {
    ...toStepTableIds('graph-flow-table'),
    search: 'configuration-graphPoints-searchInput',
    pageSelect: 'graph-flow-table-selectInput',
    notice: 'graphFlow-content-notification',
  },
})

/** Each step is a component of its own, so that no page, search or tick passes on to the next. */
function selectionStep({ step, heading, buildRows, columns, placeholder, testIds }: Selection) {
  return function SelectionStep({ table }: StepProps) {
    const { alarmListGroup } = useRefrigCopy()
    const list = usePagedList(table, step, { failure: { text: 't3403', testId: testIds.notice } })
    const { page, search } = list
    const pages = list.poll.data
    const isSearching = search !== undefined

    // Outside a search the head lines are the first rows, and their count depends on step and
    // page. In a search they are recognised by their missing toggleVal instead. The memo depends
    // on whether there is a search, not on its text, so going from 'a' to 'ab' filters the rows
    // again without rebuilding them.
    const listed = useMemo(() => {
      const rows = pages && buildRows(pages, alarmListGroup)
      return isSearching
        ? rows?.filter(({ li }) => li.toggleVal)
        : rows?.slice(countHeadLines(step, page))
    }, [pages, alarmListGroup, isSearching, page])
    const rows = listed && filterRows(listed, search, ({ name }) => name)

    // The parameters step takes its choose-all items from the first page whichever page is shown;
    // the other steps take them from the shown page.
    const buttonPage =
      step === CopyWizardStep.PARAMETERS ? list.firstPage : pages?.find((one) => one.page === page)
    // The count is that of page '0' even when the items come from another page. While the page has
    // not been read, the lookup runs on an empty list.
    const buttons = findChooseAllItems(buttonPage?.items ?? [], countHeadLines(step, '0') - 1)
    // The ticks work on the filtered rows. Choose-all is withheld once the search has text; an
    // empty search keeps it, although `isSearching` is already true then.
    const { column, isWriting } = useTickColumn(table, step, {
      rows,
      // The unit would also choose what the search hides.
      chooseAll: search ? undefined : { ...buttons, page: buttonPage?.page },
      reread: list.reread,
    })
    useButtonLocks({ isBackLocked: isWriting, isNextLocked: isWriting })

    return (
      <StepPage {...heading}>
        <PagedTable {...{ list, rows, placeholder, testIds }} columns={[column, ...columns]} />
      </StepPage>
    )
  }
}
