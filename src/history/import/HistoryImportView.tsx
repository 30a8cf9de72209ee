/*
 * Shows a loaded .hst file as a chart, with a panel of its points at the side. The file and its
 * reader come in from useHistoryImport, while selection, filter and drawing live in the history
 * context's `imported` view, which the panel and the chart area share. Opening a file draws
 * nothing yet: the user picks points, and the panel's draw command then builds the chart from the
 * bytes in memory.
 */
import { use, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useFilePicker } from '@/design/components/forms/useFilePicker'
import type { CommandItem } from '@/design/foundation/buttons/CommandBar'
import { Alert } from '@/design/foundation/feedback/Alert'
import { ICON } from '@/design/foundation/icons/glyphs'
import { useIsExtraSmall } from '@/design/foundation/layout/useScreenSize'
import { styled } from '@/design/foundation/styling/styled'
import { describeFailure, useNotices } from '@/runtime/hooks/useNotices'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { HistoryFileExtension, stripDateText } from '@/unit/history/exportFileName'
import type { HistoryPointConfig } from '@/unit/history/pointConfig'
import { toHistoryQueryPoints } from '@/unit/history/pointSelection'
import { HistoryChartArea } from '../charts/HistoryChartArea'
import { HistoryLayout } from '../page/HistoryLayout'
import { HistoryLeftMenu } from '../panel/HistoryLeftMenu'
import { createDrawing } from '../state/drawing'
import { useHistoryContext } from '../state/HistoryContext'
import { LeftPanelContext } from '../state/LeftPanelContext'
import type { HistoryImport } from './useHistoryImport'

/**
 * One array for every render, so that the panel does not get a new list each time while no file is
 * loaded.
 */
const NO_POINTS: HistoryPointConfig[] = []

/** Charts a .hst file. It asks no unit anything. */
export function HistoryImportView({ file, handleFile }: HistoryImport) {
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const { showError } = useNotices()
  const { formats, imported } = useHistoryContext()
  const { update } = imported
  // Runs on leaving, so that the filter, the open sections and the ticks do not carry over to the
  // next visit. The call names neither the chart nor the points chosen for drawing.
  useEffect(() => () => update({ filterValue: '', openSections: [], checkedItems: [] }), [update])

  function handleImportDraw() {
    if (!file) return
    const { historyConfigs, dateRange, rawData } = file
    const points = toHistoryQueryPoints(imported.selectedItemsToDraw, historyConfigs, url)
    try {
      update({ drawing: createDrawing({ points, dateRange, rawData }, formats) })
    } catch (error) {
      // The old chart goes, or it would stand beside the error as if it belonged to the new
      // choice.
      update({ drawing: undefined })
      showError(describeFailure(error, t), { title: 't17' })
    }
  }

  const cfgs = file?.historyConfigs ?? NO_POINTS
  const panel = (
    <HistoryLeftMenu view={imported} cfgs={cfgs} isHistoryImport onDraw={handleImportDraw} />
  )
  return (
    <HistoryLayout testId="history-import-page" panel={panel}>
      <HistoryImportChartArea {...{ file, handleFile }} />
    </HistoryLayout>
  )
}

function HistoryImportChartArea({ file, handleFile }: HistoryImport) {
  const { t } = useTranslation()
  const { imported } = useHistoryContext()
  const { togglePanel } = use(LeftPanelContext)
  const isPhone = useIsExtraSmall()
  const picker = useFilePicker({
    accept: HistoryFileExtension.HST,
    onPick: ([chosen]) => void open(chosen),
  })

  // With the panel shut, as on a phone, hardly anything would show that the file has come.
  async function open(chosen?: File) {
    // Nothing happens when no file was picked. A refused file leaves the panel as it is, and
    // useHistoryImport shows the error.
    if (chosen && (await handleFile(chosen))) togglePanel(true)
  }

  const info: CommandItem = {
    key: 'info',
    // Without a chart a phone has no room for it beside the name of the panel's button.
    onRender: () => file && (imported.drawing || !isPhone) && <FileName name={file.name} />,
  }
  const openButton: CommandItem = {
    key: 'open-hst',
    testId: 'history-import-button',
    text: t('t3027'),
    iconOnly: true,
    iconProps: { glyph: ICON.IMPORT, size: 24 },
    tooltipProps: { placement: 'left' },
    onClick: picker.open,
  }
  // The button's picker and the chart area's own file choice both end in `open`, so either way the
  // panel comes out once the file is read.
  return (
    <>
      {picker.input}
      <HistoryChartArea
        view={imported}
        isHistoryImport
        hasPoints={Boolean(file)}
        barItems={[info]}
        farItems={[openButton]}
        onFileChosen={(chosen) => void open(chosen)}
      />
    </>
  )
}

const root = {
  width: 'auto',
  minWidth: 0,
  minHeight: 0,
  m: 'auto',
  padding: '4px 12px',
} as const

function FileName({ name }: { name: string }) {
  const { t } = useTranslation()
  // The shown name goes through stripDateText and may be cut off at the edge, so the tooltip keeps
  // the whole.
  const message = <OneLine title={name}>{`${t('t3877')} '${stripDateText(name)}'`}</OneLine>
  return (
    <Alert type="info" showIcon={false} testId="info-Alert" message={message} props={{ root }} />
  )
}

const OneLine = styled('div')`
  overflow: hidden;
  text-overflow: ellipsis;
  white-space: nowrap;
`
