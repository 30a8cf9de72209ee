import { use } from 'react'
import { useTranslation } from 'react-i18next'
import { EmptyPage } from '@/design/components/page-state/EmptyPage'
import { SpinnerProgress } from '@/design/components/progress/SpinnerProgress'
import { CommandBar, type CommandItem } from '@/design/foundation/buttons/CommandBar'
import { ICON } from '@/design/foundation/icons/glyphs'
import { styled } from '@/design/foundation/styling/styled'
import { Heading4 } from '@/design/foundation/text/Headings'
import { useModal } from '@/runtime/modals/useModal'
import { PanelToggleButton } from '../panel/PanelToggleButton'
import { type HistoryView, useHistoryContext } from '../state/HistoryContext'
import { LeftPanelContext } from '../state/LeftPanelContext'
import { HistoryCharts } from './HistoryCharts'
import { HistoryConfigModal } from './HistoryConfigModal'

interface HistoryChartAreaProps {
  view: HistoryView
  /** While a draw runs. */
  loadProgress?: number
  isHistoryImport?: boolean
  /** Whether the panel has any to select. */
  hasPoints?: boolean
  /** After the command bar's own, on the left and on the right. */
  barItems?: CommandItem[]
  farItems?: CommandItem[]
  /** With it, the empty page offers to choose a file. */
  onFileChosen?: (file?: File) => void
}

export function HistoryChartArea(props: HistoryChartAreaProps) {
  const { view, loadProgress, onFileChosen } = props
  const { t } = useTranslation()
  const { formats } = useHistoryContext()
  const { drawing } = view
  if (loadProgress !== undefined) return <HistoryLoadProgress value={loadProgress} />

  return (
    <Area>
      <HistoryCommandBar {...props} />
      <Content>
        {drawing ? (
          <HistoryCharts key={drawing.id} {...{ drawing, formats }} />
        ) : (
          <EmptyPage
            glyph={ICON.GRAPH}
            title={t('t153')}
            description={t('t3126')}
            showImportButton={Boolean(onFileChosen)}
            handleBrowse={onFileChosen}
          />
        )}
      </Content>
    </Area>
  )
}

function HistoryCommandBar(props: HistoryChartAreaProps) {
  const { view, isHistoryImport, hasPoints = true, barItems = [], farItems = [] } = props
  const { t } = useTranslation()
  const { formats, setFormats } = useHistoryContext()
  const { isOpen } = use(LeftPanelContext)
  const [openSettings] = useModal(HistoryConfigModal, { formats, onFormatChange: setFormats })

  const toggle: CommandItem = {
    key: 'panel',
    // Without a chart the page asks to select points, and they are behind this button.
    onRender: () => !isOpen && <PanelToggleButton isNamed={hasPoints && !view.drawing} />,
  }
  const clear: CommandItem = {
    key: 'clear',
    testId: 'clear-history',
    text: t('t4407'),
    iconOnly: true,
    iconProps: { glyph: ICON.CLOSE },
    tooltipProps: { placement: 'right' },
    onClick: () => view.update({ drawing: undefined }),
  }
  const settings: CommandItem = {
    key: 'settings',
    text: t('t830'),
    iconOnly: true,
    iconProps: { glyph: ICON.COG },
    tooltipProps: { placement: 'left' },
    onClick: openSettings,
  }
  return (
    <CommandBar
      testId={isHistoryImport ? 'historyImport-commandBar' : 'history-commandBar'}
      items={[toggle, clear, ...barItems]}
      farItems={[settings, ...farItems]}
      styles={{ leftSide: { flex: '1 1 100%' } }}
    />
  )
}

function HistoryLoadProgress({ value }: { value: number }) {
  const { t } = useTranslation()
  return (
    <Centred>
      <Heading4 testId="progressIndicator-historyInfo-header">{t('t439')}</Heading4>
      <SpinnerProgress radius={90} value={value} />
    </Centred>
  )
}

const Area = styled('div')`
  display: flex;
  flex-direction: column;
  height: 100%;
`

const Centred = styled(Area)`
  align-items: center;
  justify-content: center;
  gap: ${({ theme }) => theme.spacing.md}px;
`

const Content = styled('div')`
  position: relative;
  flex: 1 1 0;
  min-height: 0;
`
